// When a photo or a clip was taken, as the camera wrote it into the file. The file's own date is often that of a copy.
import { stat } from 'node:fs/promises';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { clipFacts } from './clip-facts.ts';

/** Cameras write it at the beginning, before the picture. */
const SEARCHED_BYTES = 128 * 1024;
const PHOTO = /\.(?:jpe?g|heic|heif|tiff?|png|webp|dng)$/i;
const CLIP = /\.(?:mp4|m4v|mov|3gp)$/i;
/** What the camera wrote begins with these, in either order of bytes. */
const HEADERS = ['II*\0', 'MM\0*'];
const CAMERA_PART = 0x8769;
const TAKEN_AT = 0x9003;
const ENTRY_BYTES = 12;

/** The place of an entry's value, counted from the header. Null where the part has no such entry. */
function valueOf(block: DataView, part: number, wanted: number, isLittle: boolean): number | null {
  const count = block.getUint16(part, isLittle);
  for (let at = part + 2; at < part + 2 + count * ENTRY_BYTES; at += ENTRY_BYTES)
    if (block.getUint16(at, isLittle) === wanted) return block.getUint32(at + 8, isLittle);
  return null;
}

function takenAt(bytes: Buffer): string | null {
  const starts = HEADERS.map((header) => bytes.indexOf(header, 0, 'latin1')).filter((at) => at >= 0);
  for (const start of starts) {
    const block = new DataView(bytes.buffer, bytes.byteOffset + start, bytes.length - start);
    const isLittle = bytes[start] === 0x49;
    const found = orElse(() => {
      const camera = valueOf(block, block.getUint32(4, isLittle), CAMERA_PART, isLittle);
      return camera === null ? null : valueOf(block, camera, TAKEN_AT, isLittle);
    }, null);
    const text = found === null ? '' : bytes.toString('latin1', start + found, start + found + 16);
    const [, year, month, day, time] = /^([12]\d{3}):(\d\d):(\d\d) (\d\d:\d\d)$/.exec(text) ?? [];
    if (year) return `${year}-${month}-${day} ${time}`;
  }
  return null;
}

/** Reading a file that is only in the cloud would fetch the whole of it. */
const isHere = async (path: string) => Boolean((await stat(path).catch(() => null))?.blocks);

/** Such as "2026-08-14 10:02". Null for what is no photo, or does not say. */
export async function photoDate(path: string): Promise<string | null> {
  if (!PHOTO.test(path) || !(await isHere(path))) return null;
  return readRange(path, 0, SEARCHED_BYTES).then(takenAt, () => null);
}

/** The same for clips too. */
export async function mediaDate(path: string): Promise<string | null> {
  if (!CLIP.test(path)) return photoDate(path);
  return (await isHere(path)) ? ((await clipFacts(path)).taken ?? null) : null;
}
