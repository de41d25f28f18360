// Reading 1 MB of mail that was written to hold the program up.
import { htmlToText } from '../../src/main/abilities/connections/services/texts.ts';
import { withoutQuotedHistory } from '../../src/main/abilities/services/formats/mail.ts';
import { parseFrom } from '../../src/main/abilities/services/formats/mailing-lists.ts';
import { type Figure, timeRuns } from '../measure.ts';

const LENGTH = 1_000_000;

/** Each is repeated to the full length. They begin what a pattern looks for, and never end it. */
const READERS: readonly [name: string, read: (text: string) => unknown, pieces: readonly string[]][] = [
  [
    'withoutQuotedHistory',
    withoutQuotedHistory,
    ['\n', ' ', '\r', '-', '\nOn a day', '\nOn a wrote: ', '\nفي كتب', '\nFrom: abc\n', '\n>', 'a'],
  ],
  ['htmlToText', htmlToText, ['<', '<script', '<style>', '&', '<br', '</p ', '\n', ' ', 'a']],
  ['parseFrom', parseFrom, ['<', 'a', '@', '"', ' ', 'a@', '<a@b']],
];

export default async function measure(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [name, read, pieces] of READERS) {
    let slowest = 0;
    for (const piece of pieces) {
      const text = piece.repeat(Math.ceil(LENGTH / piece.length));
      slowest = Math.max(slowest, Math.min(...(await timeRuns(3, async () => read(text)))));
    }
    figures.push({
      name: `${name}, the worst of ${pieces.length} texts of 1 MB`,
      value: slowest,
      unit: 'ms',
      goal: 50,
    });
  }
  return figures;
}
