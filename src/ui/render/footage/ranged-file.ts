// Reads a granted file in pieces.
import { isAbortError } from '../../../shared/basics/errors.ts';
import type { ByteReader } from '../mp4/read-box.ts';

export async function remoteFileSize(url: string): Promise<number> {
  const answer = await fetch(url, { headers: { Range: 'bytes=0-0' } });
  await answer.body?.cancel();
  const whole = Number(/\/(\d+)$/.exec(answer.headers.get('Content-Range') ?? '')?.[1]);
  if (whole > 0) return whole;
  const length = answer.status === 200 ? Number(answer.headers.get('Content-Length')) : 0;
  if (length > 1) return length;
  throw new Error("the file can't be read in pieces");
}

export function rangedReader(url: string, limitMs: number): ByteReader {
  return async (offset, length) => {
    const range = `bytes=${offset}-${offset + length - 1}`;
    try {
      const answer = await fetch(url, { headers: { Range: range }, signal: AbortSignal.timeout(limitMs) });
      if (answer.status !== 206 && answer.status !== 200) throw new Error(`read failed (${answer.status})`);
      const bytes = new Uint8Array(await answer.arrayBuffer());
      // Whoever ignores the range sends the whole file.
      const isWhole = answer.status === 200 && bytes.length > length;
      return isWhole ? bytes.slice(offset, offset + length) : bytes;
    } catch (error) {
      const isLate = isAbortError(error) || (error instanceof DOMException && error.name === 'TimeoutError');
      if (isLate)
        throw new Error(`reading the video file took longer than ${limitMs / 1000} s`, { cause: error });
      throw error;
    }
  };
}
