// Answers the studio's pages when they ask for a granted file, whole or by one range of bytes.
import { type FileHandle, open } from 'node:fs/promises';
import path from 'node:path';
import { grantedFile } from './grants.ts';

const TYPES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.bmp': 'image/bmp',
  '.svg': 'image/svg+xml',
  '.mp4': 'video/mp4',
  '.m4v': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.mkv': 'video/x-matroska',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.opus': 'audio/ogg',
  '.flac': 'audio/flac',
};

/** On every answer, refusals included. "no-store" keeps the session from holding media in memory. */
const SHARED_HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': 'Content-Length, Content-Range, Accept-Ranges',
  'Cache-Control': 'no-store',
};

const CHUNK_BYTES = 256 * 1024;

const ONE_RANGE = /^bytes=(\d*)-(\d*)$/;

interface ByteRange {
  start: number;
  end: number;
}

/** Undefined for the whole file, null for a range that the file cannot meet. */
function rangeOf(header: string | null, size: number): ByteRange | null | undefined {
  const [, first, last] = ONE_RANGE.exec(header ?? '') ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start >= size || start > end ? null : { start, end };
}

function answer(status: number, headers: Record<string, string>, body: BodyInit | null): Response {
  return new Response(body, { status, headers: { ...SHARED_HEADERS, ...headers } });
}

const notFound = () => answer(404, {}, 'not found');

/** The file closes with the stream, also when the page leaves before its end. */
function streamOf(file: FileHandle, range: ByteRange): ReadableStream<Uint8Array> {
  const chunks = file.createReadStream({ ...range, highWaterMark: CHUNK_BYTES })[Symbol.asyncIterator]();
  return new ReadableStream({
    async pull(controller) {
      const { done, value } = await chunks.next();
      if (done) controller.close();
      else controller.enqueue(value);
    },
    async cancel() {
      await chunks.return?.();
    },
  });
}

async function answerWith(file: FileHandle, type: string, wanted: string | null): Promise<Response> {
  const facts = await file.stat();
  if (!facts.isFile()) return notFound();
  const { size } = facts;
  const range = rangeOf(wanted, size);
  if (range === null) return answer(416, { 'Content-Range': `bytes */${size}` }, null);

  const { start, end } = range ?? { start: 0, end: size - 1 };
  const length = end - start + 1;
  const headers = { 'Content-Type': type, 'Content-Length': String(length), 'Accept-Ranges': 'bytes' };
  const body = length > 0 ? streamOf(file, { start, end }) : null;
  if (!range) return answer(200, headers, body);
  return answer(206, { ...headers, 'Content-Range': `bytes ${start}-${end}/${size}` }, body);
}

export async function answerMedia(request: Request): Promise<Response> {
  const { host, pathname } = new URL(request.url);
  const granted = host === 'file' ? grantedFile(pathname.replace(/^\/+/, '')) : undefined;
  const file = granted && (await open(granted).catch(() => undefined));
  if (!file) return notFound();
  const type = TYPES[path.extname(granted).toLowerCase()] ?? 'application/octet-stream';
  let answered: Response | undefined;
  try {
    return (answered = await answerWith(file, type, request.headers.get('range')));
  } finally {
    if (!answered?.body || answered.status === 404) await file.close();
  }
}
