// Turns Node's request into the one that routes see.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { promisify } from 'node:util';
import { brotliDecompress, gunzip } from 'node:zlib';
import { asString, isRecord, parseJson } from '../../src/shared/basics/records.ts';
import { type ApiRequest, Refused } from './route.ts';

/** Room for an hour of speech or a conversation full of screenshots. */
const MAX_BODY_BYTES = 128 * 1024 * 1024;

const DECODERS = new Map([
  ['br', promisify(brotliDecompress)],
  ['gzip', promisify(gunzip)],
]);

async function readBody(incoming: IncomingMessage, maxBytes = MAX_BODY_BYTES): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of incoming.iterator({ destroyOnReturn: false })) {
    size += chunk.length;
    if (size > maxBytes) throw new Refused(413, 'That request is too large.');
    chunks.push(chunk);
  }
  const body = Buffer.concat(chunks);
  const decode = DECODERS.get(incoming.headers['content-encoding'] ?? '');
  if (!decode) return body;
  return decode(body, { maxOutputLength: maxBytes }).catch(() => {
    throw new Refused(400, 'That request could not be decompressed.');
  });
}

export function toApiRequest(incoming: IncomingMessage, outgoing: ServerResponse, url: URL): ApiRequest {
  const caller = new AbortController();
  outgoing.once('close', () => outgoing.writableFinished || caller.abort());
  const header = (name: string) => asString(incoming.headers[name]);
  return {
    url,
    header,
    token: /^Bearer (\S+)$/i.exec(header('authorization'))?.[1] ?? '',
    signal: caller.signal,
    bytes: () => readBody(incoming),
    async json(maxBytes) {
      const body = parseJson((await readBody(incoming, maxBytes)).toString());
      if (!isRecord(body)) throw new Refused(400, 'That request is not a JSON object.');
      return body;
    },
  };
}
