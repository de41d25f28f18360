// What command recognition costs an ordinary dictation, and how a large project is indexed.
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { parseAction } from '../../src/main/assistant/commands/recognise/decide.ts';
import { looksLikeCommand } from '../../src/main/assistant/commands/recognise/model-plan.ts';
import { matchPhrases } from '../../src/main/assistant/commands/shortcuts/match.ts';
import { migrateShortcuts } from '../../src/main/assistant/commands/shortcuts/migrate.ts';
import { BUILD_BUDGET_MS, buildNameIndex } from '../../src/main/dictation/quillet/project/name-index.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const FILES = 20_000;
const SENTENCE = 'We looked at the numbers this morning, and the second quarter is better than we thought. ';
const DICTATIONS = {
  'a short message': 'Thanks, that works for me.',
  'a sentence in Arabic': 'هبعتلك التقرير بكرة الصبح، وبعدين نتكلم في الاجتماع.',
  '50 words': SENTENCE.repeat(3),
  '300 words': SENTENCE.repeat(19),
};
const BROWSER = { process: 'chrome', title: 'Inbox', surface: 'browser' };
const STORED = Array.from({ length: 20 }, (_, index) => ({
  phrases: [`open project number ${index}${index % 2 ? ' {text}' : ''}`],
  steps: [{ kind: 'keys', combo: 'f5' }],
  enabled: true,
}));

function recognise(text: string): unknown {
  return (
    matchPhrases(text, migrateShortcuts(STORED, []).commands) ??
    parseAction(text, BROWSER) ??
    looksLikeCommand(text)
  );
}

async function indexing(folders: number): Promise<Figure[]> {
  const root = fs.mkdtempSync(path.join(os.tmpdir(), 'dorvane-bench-'));
  fs.writeFileSync(
    path.join(root, '.gitignore'),
    Array.from({ length: 40 }, (_, index) => `*.ext${index}`).join('\n'),
  );
  for (let file = 0; file < FILES; file++) {
    const folder = path.join(root, 'src', `part${file % folders}`);
    if (file < folders) fs.mkdirSync(folder, { recursive: true });
    fs.writeFileSync(path.join(folder, `UserCardView${file}.tsx`), '');
  }
  let ms = NaN;
  const hold = await longestHold(async () => {
    const index = await buildNameIndex(root);
    if (index.entries.length === FILES) ms = index.ms;
  });
  fs.rmSync(root, { recursive: true });
  const name = `20,000 files in ${folders} folder(s)`;
  return [
    { name: `index ${name}`, value: ms, unit: 'ms', goal: BUILD_BUDGET_MS },
    { name: `longest hold, ${name}`, value: hold, unit: 'ms', goal: 50 },
  ];
}

export default async function commands(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [name, text] of Object.entries(DICTATIONS)) {
    figures.push({
      name: `recognise ${name}, 20 shortcuts`,
      value: median(await timeRuns(200, () => recognise(text))),
      unit: 'ms',
      goal: 1,
    });
  }
  return [...figures, ...(await indexing(2000)), ...(await indexing(1))];
}
