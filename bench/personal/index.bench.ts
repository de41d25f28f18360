// The personal index of a busy year: 100,000 dictations, of which every tenth is about the same project.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildIndex } from '../../src/main/abilities/files/chunk-index/build.ts';
import { upsertTranscript } from '../../src/main/core/store/data/history.ts';
import { dictationBatch } from '../../src/main/personal/index/feeders/dictations.ts';
import type { GraphBatch } from '../../src/main/personal/index/graph/vocabulary.ts';
import { graph } from '../../src/main/personal/index/process/graph.ts';
import { joinBatches } from '../../src/main/personal/index/process/ingest-queue.ts';
import { stopIndex } from '../../src/main/personal/index/register.ts';
import { retrieve } from '../../src/main/personal/index/retrieval/retrieve.ts';
import { GraphService } from '../../src/main/personal/index/store/graph-service.ts';
import { ingest } from '../../src/main/personal/index/store/ingest.ts';
import { rebuildStep, requestRebuild } from '../../src/main/personal/index/store/upkeep.ts';
import { startGraphSync } from '../../src/main/personal/index/sync/sync.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import { transcript } from '../../test/support/dictation/transcripts.ts';
import { putFile } from '../../test/support/agent/files.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { indexKeys } from '../../test/support/index/index-keys.ts';
import { lineAt, participant, wrapOf } from '../../test/support/meetings/wraps.ts';
import { longestHold, median, timeRuns, type Figure } from '../measure.ts';

const NODES = 100_000;
const BATCH = 500;
const VOCABULARY = 20_000;
const WORDS = 25;
const QUESTIONS = 40;

/** The same words in every run, some of them far more frequent than others. */
function sentence(seed: number): string {
  let state = seed * 7919 + 17;
  const next = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
  const word = () => `w${Math.floor(VOCABULARY * next() ** 3).toString(36)}x`;
  return Array.from({ length: WORDS }, word).join(' ');
}

function entry(number: number) {
  const about = number % 10 < 3 ? 'the harbour project' : '';
  const text = `${sentence(number)} ${about}`;
  const timestamp = new Date(Date.now() - (NODES - number) * 5 * MINUTE_MS).toISOString();
  return transcript(`d${number}`, { timestamp, rawText: text, correctedText: `${text}.` });
}

function batches(count: number): GraphBatch[] {
  return Array.from({ length: count / BATCH }, (_, at) =>
    joinBatches(
      Array.from({ length: BATCH }, (__, index) => dictationBatch(entry(at * BATCH + index), null)),
    ),
  );
}

async function measureStore(): Promise<Figure[]> {
  const dir = mkdtempSync(join(tmpdir(), 'dorvane-index-'));
  const service = new GraphService({ dir, keys: indexKeys() });
  try {
    const all = batches(NODES);
    const storeAll = (some: readonly GraphBatch[]) => {
      const start = performance.now();
      for (const batch of some) ingest(service, batch);
      return performance.now() - start;
    };
    const storing = storeAll(all);
    const unchanged = storeAll(all);
    const ask = (question: (round: number) => string) => {
      let round = 0;
      return timeRuns(QUESTIONS, () => retrieve(service, { question: question(round++) }));
    };
    const usual = await ask((round) => `what did I say about ${sentence(round * 997).slice(0, 30)}`);
    const common = await ask(() => 'harbour project');
    requestRebuild(service);
    const steps: number[] = [];
    for (let done = false; !done;) {
      const start = performance.now();
      done = rebuildStep(service);
      steps.push(performance.now() - start);
    }
    const perSecond = (ms: number) => (ms * 5000) / NODES;
    return [
      { name: 'storing 5,000 dictations', value: perSecond(storing), unit: 'ms', goal: 1000 },
      {
        name: 'the same again, unchanged',
        value: perSecond(unchanged),
        unit: 'ms',
        goal: perSecond(storing) / 3,
      },
      { name: 'evidence for a question, median', value: median(usual), unit: 'ms', goal: 30 },
      {
        name: 'evidence when every word is common, longest',
        value: Math.max(...common),
        unit: 'ms',
        goal: 150,
      },
      { name: 'a step of a rebuild, longest', value: Math.max(...steps), unit: 'ms', goal: 250 },
    ];
  } finally {
    service.close();
    rmSync(dir, { recursive: true });
  }
}

/** An hour of talk. */
function longMeeting(number: number) {
  const segments = Array.from({ length: 900 }, (_, at) =>
    lineAt(at * 4000, at * 4000 + 3500, sentence(number * 1000 + at), {
      personId: `p${at % 4}`,
      speaker: `Guest ${at % 4}`,
    }),
  );
  const participants = [0, 1, 2, 3].map((guest) => participant(`Guest ${guest}`, { personId: `p${guest}` }));
  return wrapOf({ meetingId: `mtg_${number}`, durationSec: 3600, segments, participants });
}

/** What the first minutes after an update cost whoever is using the program. */
async function measureBackfill(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  const print = console.log;
  try {
    for (let number = 0; number < 1500; number++) upsertTranscript(entry(number));
    for (let number = 0; number < 60; number++) saveWrap(longMeeting(number));
    for (let number = 0; number < 200; number++)
      await buildIndex(
        putFile(
          `f${number}.txt`,
          Array.from({ length: 400 }, (_, at) => sentence(number * 400 + at)).join('\n'),
        ),
      );
    const { promise, resolve } = Promise.withResolvers<void>();
    console.log = (...line: unknown[]) => line.join(' ').includes('backfill done') && resolve();
    const hold = await longestHold(async () => {
      startGraphSync(0);
      await promise;
    });
    if (!(await graph.stats())?.rows.document) throw new Error('The files were not indexed.');
    return [
      { name: 'the first filling, longest hold of the main process', value: hold, unit: 'ms', goal: 50 },
    ];
  } finally {
    await stopIndex();
    console.log = print;
    remove();
  }
}

export default async function measure(): Promise<Figure[]> {
  return [...(await measureStore()), ...(await measureBackfill())];
}
