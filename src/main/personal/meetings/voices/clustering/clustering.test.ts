import { describe, expect, it, test } from 'vitest';
import { diarisationError } from '../../../../../../test/support/meetings/diarisation-error.ts';
import { hungarian } from '../../../../../../test/support/meetings/hungarian.ts';
import { FRAMES_PER_WINDOW, LOCAL_SPEAKERS } from '../analysis/windows.ts';
import type { AnalysedWindow, SpeakerRun } from '../records.ts';
import { agglomerate } from './agglomerate.ts';
import { clusterVoices } from './cluster-voices.ts';
import { cosine } from './vectors.ts';

const FRAMES_PER_SEC = 16_000 / 270;

function random(seed: number): () => number {
  let state = seed;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}

/** A vector at this angle to the first axis. */
const at = (degrees: number) =>
  Float32Array.of(Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180), 0);

test.each([
  ['joins a pair that is just alike enough', [0, 90, 60], [0, 1, 1]],
  ['keeps apart what is not', [0, 61, 122], [0, 1, 2]],
  ['numbers clusters by their first member', [0, 90, 10], [0, 1, 0]],
])('clustering %s', (_, degrees, labels) => expect(agglomerate(degrees.map(at), 0.4999)).toEqual(labels));

/** Average linkage as it is written in textbooks. */
function plainly(vectors: Float32Array[], weights: number[], threshold: number): number[] {
  const clusters = vectors.map((_, index) => [index]);
  const total = [...weights];
  const alike = vectors.map((one) => vectors.map((other) => cosine(one, other)));
  for (;;) {
    let best = { one: -1, other: -1, similarity: -Infinity };
    for (const [one, row] of alike.entries())
      for (const [other, similarity] of row.entries())
        if (one < other && clusters[one]!.length && clusters[other]!.length && similarity > best.similarity)
          best = { one, other, similarity };
    const { one, other, similarity } = best;
    if (one < 0 || similarity < threshold) break;
    for (const row of alike.keys())
      alike[one]![row] = alike[row]![one] =
        (alike[one]![row]! * total[one]! + alike[other]![row]! * total[other]!) /
        (total[one]! + total[other]!);
    total[one]! += total[other]!;
    clusters[one]!.push(...clusters[other]!.splice(0));
  }
  const living = clusters.filter((cluster) => cluster.length > 0);
  return vectors.map((_, index) => living.findIndex((cluster) => cluster.includes(index)));
}

it('clusters as the plain method does', () => {
  const next = random(5);
  for (let round = 0; round < 20; round++) {
    const vectors = Array.from({ length: 40 }, () => Float32Array.from({ length: 6 }, () => next() - 0.4));
    const weights = vectors.map(() => 1 + next());
    expect(agglomerate(vectors, 0.5, weights)).toEqual(plainly(vectors, weights, 0.5));
  }
});

describe('voices', () => {
  const run = (
    speaker: number,
    from: number,
    to: number,
    voice: Float32Array | null,
    ms?: number,
  ): SpeakerRun => ({
    speaker,
    from: Math.round(from * FRAMES_PER_SEC),
    to: Math.round(to * FRAMES_PER_SEC),
    embedding: voice,
    embeddedMs: voice ? (ms ?? (to - from) * 1000) : 0,
  });
  function windowAt(startMs: number, runs: SpeakerRun[]): AnalysedWindow {
    const activity = new Uint8Array(FRAMES_PER_WINDOW * LOCAL_SPEAKERS);
    for (const { speaker, from, to } of runs)
      for (let frame = from; frame < to; frame++) activity[frame * LOCAL_SPEAKERS + speaker] = 1;
    return { channel: 'system', startMs, validFrames: FRAMES_PER_WINDOW, activity, runs };
  }
  const turnsOf = (windows: AnalysedWindow[]) =>
    clusterVoices(windows).turns.map(({ voice, start, end }) => [
      voice,
      Math.round(start / 100) / 10,
      Math.round(end / 100) / 10,
    ]);

  it('need two seconds of speech, unless nobody has them', () => {
    const spoke = (one: number, other: number) => [
      windowAt(0, [run(0, 0, one, at(0)), run(1, 5, 5 + other, at(90))]),
    ];
    expect(turnsOf(spoke(2.5, 1.8))).toEqual([
      ['system-1', 0, 2.5],
      ['system-1', 5, 6.8],
    ]);
    expect(clusterVoices(spoke(1.5, 1.8)).voices[0]?.centroid[1]).toBeCloseTo(1);
    expect(clusterVoices([windowAt(0, [run(0, 0, 0.9, at(0))])])).toEqual({ voices: [], turns: [] });
  });

  it('take in short runs, and those without a voice next to their speaker', () => {
    const windows = [
      windowAt(0, [
        run(0, 0, 3, at(0)),
        run(0, 3.5, 3.7, null),
        run(1, 4, 7, at(90)),
        run(1, 8, 8.6, at(10)),
        run(2, 9, 9.2, null),
      ]),
    ];
    expect(turnsOf(windows)).toEqual([
      ['system-1', 0, 3],
      ['system-1', 3.5, 3.7],
      ['system-2', 4, 7],
      ['system-1', 8, 8.6],
    ]);
  });

  it('are two where two speakers overlap', () => {
    const runs = [run(0, 0, 3, at(0)), run(1, 4, 7, at(90)), run(0, 8, 9.5, at(20)), run(1, 8, 9.5, at(30))];
    expect(turnsOf([windowAt(0, runs)]).slice(2)).toEqual([
      ['system-1', 8, 9.5],
      ['system-2', 8, 9.5],
    ]);
  });

  it('are numbered by who speaks first, and voted on where windows overlap', () => {
    const windows = [
      windowAt(2500, [run(1, 0, 1.5, at(0)), run(0, 3, 7, at(90))]),
      windowAt(0, [run(0, 0, 4, at(0)), run(1, 5.5, 9.5, at(90))]),
      windowAt(5000, [run(2, 0.5, 4.5, at(90))]),
    ];
    expect(turnsOf(windows)).toEqual([
      ['system-1', 0, 4],
      ['system-2', 5.5, 9.5],
    ]);
  });
});

describe('assignment', () => {
  test.each([
    [
      [
        [1, 2],
        [2, 4],
      ],
      [1, 0],
    ],
    [
      [
        [1, 2],
        [2, 1],
        [1, 1],
      ],
      [0, 1, -1],
    ],
    [
      [
        [1, Infinity],
        [2, Infinity],
      ],
      [0, -1],
    ],
    [[], []],
  ])('of %j', (costs, columns) => expect(hungarian(costs)).toEqual(columns));

  function least(costs: number[][], row = 0, taken: number[] = []): number {
    if (row === costs.length) return 0;
    return Math.min(
      ...costs[row]!.map((cost, column) =>
        taken.includes(column) ? Infinity : cost + least(costs, row + 1, [...taken, column]),
      ),
    );
  }

  it('costs as little as any', () => {
    const next = random(3);
    for (let round = 0; round < 50; round++) {
      const rows = 1 + Math.floor(next() * 5);
      const costs = Array.from({ length: rows }, () =>
        Array.from({ length: rows + 1 }, () => Math.floor(next() * 20) - 8),
      );
      const columns = hungarian(costs);
      expect(new Set(columns).size).toBe(rows);
      expect(columns.reduce((total, column, row) => total + costs[row]![column]!, 0)).toBe(least(costs));
    }
  });
});

describe('diarisation error', () => {
  const talk = (speaker: string, start: number, end: number) => ({ speaker, start, end });
  const reality = [talk('Ana', 0, 5000), talk('Ben', 5000, 10_000)];
  test.each([
    ['the same under other names', [talk('1', 0, 5000), talk('2', 5000, 10_000)], [0, 0, 0, 0]],
    ['nothing', [], [1, 9000, 0, 0]],
    ['an end within the collar', [talk('1', 0, 5000), talk('2', 5000, 10_200)], [0, 0, 0, 0]],
    ['an end outside of it', [talk('1', 0, 5000), talk('2', 5000, 9700)], [50 / 9000, 50, 0, 0]],
    ['one speaker', [talk('1', 0, 10_000)], [0.5, 0, 0, 4500]],
  ])('of %s', (_, said, [der, missed, falseAlarm, confusion]) => {
    expect(diarisationError(reality, said)).toMatchObject({
      der: expect.closeTo(der!, 5),
      missedMs: missed,
      falseAlarmMs: falseAlarm,
      confusionMs: confusion,
    });
  });
});
