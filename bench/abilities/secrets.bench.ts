// The secret scan on a megabyte of prose, and of the texts most likely to make its patterns backtrack.
import { detectAndSanitizeSecrets } from '../../src/main/abilities/credentials/secrets/detector.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const megabyteOf = (piece: string) => piece.repeat(Math.ceil(2 ** 20 / piece.length));

const TEXTS = {
  'prose with a password every 2 kB': megabyteOf(
    `${'We should buy three new computers. '.repeat(57)}password: Tr0ub4dor `,
  ),
  'private keys that never end': megabyteOf('-----BEGIN PRIVATE KEY-----\n'),
  'a label and white space': `card number${megabyteOf(' ')}`,
  'labels without values': megabyteOf('phone number pin is card no '),
};

const benchmark: Benchmark = async () => {
  const figures: Figure[] = [];
  for (const [name, text] of Object.entries(TEXTS)) {
    const value = median(await timeRuns(9, () => detectAndSanitizeSecrets(text)));
    figures.push({ name: `Scanning 1 MB: ${name}`, value, unit: 'ms', goal: 50 });
  }
  return figures;
};

export default benchmark;
