// Writes what a stranger's server sends to a file, up to a limit: the body may have no end.
import { createWriteStream } from 'node:fs';
import { pipeline } from 'node:stream/promises';

export const MAX_SOUND_BYTES = 40 * 1024 * 1024;

export class TooLarge extends Error {}

/** Gives the number of bytes. Whoever calls it removes the file when it fails. */
export async function saveBody(
  response: Response,
  file: string,
  { maxBytes = MAX_SOUND_BYTES, signal }: { maxBytes?: number; signal?: AbortSignal } = {},
): Promise<number> {
  const { body, headers } = response;
  if (!body) return 0;
  if (Number(headers.get('content-length')) > maxBytes) {
    await body.cancel();
    throw new TooLarge();
  }
  let bytes = 0;
  async function* counted(chunks: AsyncIterable<Uint8Array>): AsyncIterable<Uint8Array> {
    for await (const chunk of chunks) {
      bytes += chunk.length;
      if (bytes > maxBytes) throw new TooLarge();
      yield chunk;
    }
  }
  await pipeline(counted(body), createWriteStream(file), { signal });
  return bytes;
}
