// What a video or a sound file says of itself. Nothing is decoded.
import type { Input } from 'mediabunny';
import { openMedia } from '../../../shared/media/open-media.ts';

/** Null for a file that cannot be read. */
export async function readMedia<T>(path: string, read: (file: Input) => Promise<T>): Promise<T | null> {
  try {
    using file = await openMedia(({ FilePathSource }) => new FilePathSource(path));
    return await read(file);
  } catch {
    return null;
  }
}

/** How long it plays, or null where that cannot be told. One that was written as it came is read to its end for that. */
export async function mediaSeconds(path: string): Promise<number | null> {
  const seconds = await readMedia(
    path,
    async (file) => (await file.getDurationFromMetadata()) ?? file.computeDuration(),
  );
  return seconds || null;
}
