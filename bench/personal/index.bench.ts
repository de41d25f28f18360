// The personal index of a busy year: 100,000 dictations, of which every tenth is about the same project.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildIndex } from '../../src/main/abilities/files/chunk-index/build.ts';
import { upsertTranscript } from '../../src/main/core/store/data/history.ts';
import type { GraphBatch } from '../../src/main/personal/index/graph/vocabulary.ts';
import { graph } from '../../src/main/personal/index/process/graph.ts';
import { stopIndex } from '../../src/main/personal/index/register.ts';
import { retrieve } from '../../src/main/personal/index/retrieval/retrieve.ts';
import { GraphService } from '../../src/main/personal/index/store/graph-service.ts';
import { ingest } from '../../src/main/personal/index/store/ingest.ts';
import { rebuildStep, requestRebuild } from '../../src/main/personal/index/store/upkeep.ts';
import { startGraphSync } from '../../src/main/personal/index/sync/sync.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { putFile } from '../../test/support/agent/files.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { indexKeys } from '../../test/support/index/index-keys.ts';
import { batches, entry, longMeeting, NODES, sentence } from '../fixtures/records.ts';
import { longestHold, median, timeRuns, type Figure } from '../measure.ts';

const QUESTIONS = 40;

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
