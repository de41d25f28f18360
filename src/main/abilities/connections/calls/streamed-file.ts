// A request that carries a file: read, encoded and sent piece by piece, so that a large one holds nothing up.
import { randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';

const PIECE_BYTES = 192 * 1024;
/** Base64 writes three bytes at a time. */
const GROUP_BYTES = 3;

async function* inBase64(path: string): AsyncGenerator<string> {
  let rest: Buffer = Buffer.alloc(0);
  for await (const read of createReadStream(path, { highWaterMark: PIECE_BYTES })) {
    const bytes = Buffer.concat([rest, Buffer.from(read)]);
    const whole = bytes.length - (bytes.length % GROUP_BYTES);
    rest = bytes.subarray(whole);
    yield bytes.toString('base64', 0, whole);
  }
  yield rest.toString('base64');
}

/** `request` as JSON, with the file's bytes in Base64 as its variable `data`. */
export function requestWithFile(request: { variables?: UnknownRecord }, path: string) {
  const place = randomUUID();
  const json = JSON.stringify({ ...request, variables: { ...request.variables, data: place } });
  const [before = '', after = ''] = json.split(place);
  async function* pieces() {
    yield before;
    yield* inBase64(path);
    yield after;
  }
  const waiting = pieces();
  const encoder = new TextEncoder();
  const body = new ReadableStream<Uint8Array<ArrayBuffer>>({
    async pull(controller) {
      const { value, done } = await waiting.next();
      if (done) controller.close();
      else controller.enqueue(encoder.encode(value));
    },
    cancel: () => void waiting.return(undefined),
  });
  return {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body,
    // A body that is still being read can only be sent before the answer comes.
    duplex: 'half' as const,
  };
}
