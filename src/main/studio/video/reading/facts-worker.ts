// Where sources are read: here when they are short, in a worker when they would hold up the main process.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { WorkerError } from '../../../core/workers/client.ts';
import { IdleWorker } from '../../../core/workers/idle-worker.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { TableToRead } from './read-table.ts';
import type { ReadText, TextToRead } from './read-text.ts';
import type { VideoFactsApi } from './video-facts.worker.ts';

/** Read in a few milliseconds. */
const SHORT_TEXT = 20_000;
const TIMEOUT_MS = 2 * MINUTE_MS;

const worker = new IdleWorker<VideoFactsApi>('video-facts', {
  startMs: TIMEOUT_MS,
  answerMs: TIMEOUT_MS,
  idleMs: 0,
});

/** Every request that is still waiting fails. */
export const stopFactsWorker = worker.stop;

async function ask<Operation extends keyof VideoFactsApi>(
  operation: Operation,
  input: Parameters<VideoFactsApi[Operation]>[0],
): Promise<Awaited<ReturnType<VideoFactsApi[Operation]>>> {
  try {
    return await worker.ask(operation, input);
  } catch (error) {
    // A reader's own words are for the user; those about the worker are not.
    if (error instanceof WorkerError && error.reason !== 'failed')
      throw new Error('the source took too long to read', { cause: error });
    throw error;
  }
}

export async function readTextAside(input: TextToRead): Promise<ReadText> {
  if (input.text.length > SHORT_TEXT) return ask('readText', input);
  const { readText } = await import('./read-text.ts');
  return readText(input);
}

export function readTableAside(input: TableToRead): Promise<Fact[]> {
  return ask('readTable', input);
}
