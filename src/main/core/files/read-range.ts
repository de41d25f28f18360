// Part of a file, for callers that never need the whole.
import { type FileHandle, open } from 'node:fs/promises';

/** Fewer bytes when the file ends first. */
export async function readAt(file: FileHandle, start: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, start);
  return buffer.subarray(0, bytesRead);
}

/** As `readAt`, for a file that is not open. */
export async function readRange(path: string, start: number, length: number): Promise<Buffer> {
  const file = await open(path);
  try {
    return await readAt(file, start, length);
  } finally {
    await file.close();
  }
}
