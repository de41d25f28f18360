// Checking and timing a storyboard, and reading what it is made from.
import { closeSync, ftruncateSync, openSync, rmSync, writeSync } from 'node:fs';
import path from 'node:path';
import type { Fact } from '../../src/shared/video/fact.ts';
import { factsFromTable } from '../../src/main/studio/video/facts/from-table.ts';
import { renumber } from '../../src/main/studio/video/facts/fact-lists.ts';
import type { Ask } from '../../src/main/studio/video/model/ask.ts';
import { prepare } from '../../src/main/studio/video/plan/prepare.ts';
import { stopVideo } from '../../src/main/studio/video/register.ts';
import { readText } from '../../src/main/studio/video/reading/read-text.ts';
import { buildFacts } from '../../src/main/studio/video/sources/build-facts.ts';
import { clipFacts } from '../../src/main/abilities/files/browsing/clip-facts.ts';
import { validateSchema } from '../../src/main/studio/video/storyboard/schema.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const SCENES = 40;
const FACTS = 500;
const CLIP_BYTES = 2 * 1024 ** 3;
const TABLE_ROWS = 100_000;
const TEXT_WORDS = 200_000;
/** How much longer the long input is than the short one that it is compared with. */
const GROWTH = 8;

async function planFigure(): Promise<Figure> {
  const fact = (at: number): Fact => ({
    id: '',
    entity: `Region ${at % 50}`,
    kind: 'num',
    text: `Region ${at % 50} sold ${at * 37} boxes in May ${2000 + (at % 25)}`,
  });
  const facts = Array.from({ length: FACTS }, (_, at) => fact(at));
  const shapes = [
    (n: number) => ({ t: 'stat', slots: { value: n * 37, label: 'boxes sold in one month of May' } }),
    (n: number) => ({
      t: 'bar_chart',
      slots: {
        title: 'Boxes by region',
        bars: [1, 2, 3, 4].map((k) => ({ label: `R${k}`, value: (n + k) * 37 })),
      },
    }),
    (n: number) => ({
      t: 'spotlight',
      slots: { name: `Region ${n}`, strength: 'Sells the most boxes in May' },
    }),
    (n: number) => ({
      t: 'index_list',
      slots: {
        title: 'What helped',
        items: ['Shorter routes', `${n * 37} boxes`, 'Fewer stops'].map((text) => ({ text })),
      },
    }),
  ];
  const scenes = Array.from({ length: SCENES }, (_, at) => ({
    ...shapes[at % shapes.length]?.(at + 1),
    src: [`f${at + 2}`],
  }));
  const { storyboard } = validateSchema({ meta: { title: 'Boxes', target_sec: 140 }, scenes });
  // Each run gets facts of its own: what was read out of them is remembered.
  const times = await timeRuns(15, () => prepare(storyboard, renumber(facts), { projectId: 'v1' }));
  return {
    name: `prepare ${SCENES} scenes against ${FACTS} facts`,
    value: median(times),
    unit: 'ms',
    goal: 20,
  };
}

/** An index that follows the footage, as cameras write it. */
function writeClip(file: string): void {
  const header = Buffer.alloc(16 + 8 + 112);
  header.writeUInt32BE(header.length);
  header.write('moov', 4, 'latin1');
  header.writeUInt32BE(header.length - 8, 8);
  header.write('mvhd', 12, 'latin1');
  header.writeUInt32BE(1000, 28);
  header.writeUInt32BE(60_000, 32);
  const footage = Buffer.from('\0\0\0\u0001mdat\0\0\0\0\0\0\0\0', 'latin1');
  footage.writeBigUInt64BE(BigInt(CLIP_BYTES), 8);
  const clip = openSync(file, 'w');
  writeSync(clip, footage, 0, footage.length, 0);
  ftruncateSync(clip, CLIP_BYTES);
  writeSync(clip, header, 0, header.length, CLIP_BYTES);
  closeSync(clip);
}

async function clipFigure(folder: string): Promise<Figure> {
  const file = path.join(folder, 'clip.mp4');
  writeClip(file);
  if ((await clipFacts(file)).seconds !== 60) throw new Error('The length of the clip was misread.');
  const times = await timeRuns(15, () => clipFacts(file));
  rmSync(file);
  return { name: 'the length of a clip of 2 GB', value: median(times), unit: 'ms', goal: 20 };
}

/** The time for the long input, and how it grows from a short one. */
async function growth(name: string, size: number, work: (size: number) => () => unknown): Promise<Figure[]> {
  const short = median(await timeRuns(5, work(size / GROWTH)));
  const long = median(await timeRuns(5, work(size)));
  return [
    { name, value: long, unit: 'ms' },
    {
      name: `${name}, against an eighth of it (8 is linear, 64 quadratic)`,
      value: long / short,
      unit: 'times',
      goal: 16,
    },
  ];
}

const sentence = (at: number) =>
  `In region ${at} Acme Foods sold ${at * 37} boxes in May ${2000 + (at % 25)}.`;
const SENTENCE_WORDS = 11;

function longText(words: number): string {
  return Array.from({ length: words / SENTENCE_WORDS }, (_, at) => sentence(at)).join('\n');
}

const benchmark: Benchmark = async () => {
  const { host, remove } = installFakeHost();
  const ask: Ask = async () => ({ ok: true, text: 'f1|Acme|num|It sold 37 boxes', usage: null, ms: 0 });
  const text = longText(TEXT_WORDS);
  try {
    // Measured first: the garbage that the others leave would be collected meanwhile, and hold the loop too.
    const held = await longestHold(() => buildFacts({ kind: 'text', text }, { ask }));
    return [
      await planFigure(),
      await clipFigure(host.app.paths.temp),
      ...(await growth('facts of a 100,000-row table, in the worker', TABLE_ROWS, (size) => {
        const rows = Array.from({ length: size }, (_, at) => [
          `Row ${at}`,
          at * 3,
          `$${at}.50`,
          `${at % 100}%`,
        ]);
        return () => factsFromTable([['Name', 'Count', 'Price', 'Share'], ...rows]);
      })),
      ...(await growth('thinning out a 200,000-word text, in the worker', TEXT_WORDS, (size) => {
        const part = longText(size);
        return () => readText({ text: part });
      })),
      {
        name: 'event loop held by a 200,000-word text, longest',
        value: held,
        unit: 'ms',
        goal: 50,
      },
    ];
  } finally {
    stopVideo();
    remove();
  }
};

export default benchmark;
