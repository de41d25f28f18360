// Measuring long sounds, and a library of tens of thousands.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { analyzePcm, DSP_RATE } from '../../src/main/studio/sound/analysis/analyze-pcm.ts';
import { computeFeatures } from '../../src/main/studio/sound/analysis/features.ts';
import { readIndex, writeIndex } from '../../src/main/studio/sound/library/index-file.ts';
import { addRoot, allEntries } from '../../src/main/studio/sound/library/library.ts';
import { scanRoot } from '../../src/main/studio/sound/library/scan.ts';
import { rankEntries } from '../../src/main/studio/sound/ranking/rank-entries.ts';
import { spot } from '../../src/main/studio/sound/spotting/spot.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { soundFeatures } from '../../test/support/sound/entries.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const SECONDS = 600;
const SOUNDS = 50_000;
const IN_FOLDER = 500;
const NAMES = [
  'Heavy Door Slam',
  'UI Click Small',
  'Whoosh Fast By',
  'Rain On Roof',
  'Slow Riser',
  'Calm Piano',
];

async function measuring(): Promise<Figure[]> {
  const noise = () => Float32Array.from({ length: SECONDS * DSP_RATE }, () => Math.random() - 0.5);
  const channels = [noise(), noise()];
  const frames = analyzePcm(channels, DSP_RATE);
  const analysing = median(await timeRuns(3, () => analyzePcm(channels, DSP_RATE)));
  const judging = median(await timeRuns(9, () => computeFeatures(frames, SECONDS)));
  return [
    { name: 'analysing ten minutes of stereo', value: analysing, unit: 'ms', goal: 2000 },
    { name: 'judging them', value: judging, unit: 'ms', goal: 50 },
  ];
}

/** How long some work takes, and how long it holds the event loop. */
async function figures(
  name: string,
  goal: number | undefined,
  work: () => Promise<unknown>,
): Promise<Figure[]> {
  const value = median(await timeRuns(3, work));
  return [
    { name, value, unit: 'ms', goal },
    { name: 'the same, event loop held', value: await longestHold(work), unit: 'ms', goal: 50 },
  ];
}

async function library(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  try {
    const root = path.join(host.app.paths.videos, 'SFX');
    for (let sound = 0; sound < SOUNDS; sound++) {
      const folder = path.join(root, String(Math.floor(sound / IN_FOLDER)));
      if (sound % IN_FOLDER === 0) mkdirSync(folder, { recursive: true });
      writeFileSync(path.join(folder, `${NAMES[sound % NAMES.length]} ${sound}.wav`), '');
    }
    await addRoot(root);
    const energy = Array.from({ length: 30 }, (_, second) => -20 - (second % 7));
    const measure = async () => soundFeatures({ energy });
    const began = performance.now();
    await scanRoot(root, { measure });
    const scanning = performance.now() - began;

    const entries = await allEntries();
    const file = path.join(host.app.paths.temp, 'index.json');
    const overlays = Array.from({ length: 10 }, (_, at) => ({ t: at * 6, end: at * 6 + 2, kind: 'stat' }));
    const timeline = { durationSec: 60, cuts: [], words: [], speech: [], overlays };
    return [
      { name: `a first scan of ${SOUNDS} sounds, without measuring them`, value: scanning, unit: 'ms' },
      ...(await figures('a scan that finds nothing changed', 3000, () => scanRoot(root, { measure }))),
      ...(await figures('a search', 150, () => rankEntries(entries, { words: ['heavy', 'door', 'slam'] }))),
      ...(await figures('spotting ten graphics', undefined, () => spot(timeline, entries))),
      ...(await figures('saving the index', undefined, () =>
        writeIndex(file, entries, { isUnusable: false }),
      )),
      ...(await figures('loading it', undefined, () => readIndex(file))),
    ];
  } finally {
    remove();
  }
}

const benchmark: Benchmark = async () => [...(await measuring()), ...(await library())];
export default benchmark;
