// Markdown as the requests that write it into a Google Doc, without holding the event loop.
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { WorkerClient } from '../../core/workers/client.ts';
import type { GoogleDocApi } from './google-doc.worker.ts';

/**
 * `separate` is for writing after text that is there already. Each batch is the JSON of the `requests` of one call:
 * parse it when its turn comes. `title` is what the text would be called; empty when it does not say.
 */
export async function convertForDoc(markdown: string, index: number, separate: boolean) {
  const worker = new WorkerClient<GoogleDocApi>('google-doc');
  try {
    return await worker.request('convert', { markdown, index, separate }, MINUTE_MS);
  } finally {
    worker.stop();
  }
}
