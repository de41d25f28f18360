// Feedback and reviews as files in the records folder:
//
//   feedback/<id>.json, feedback/<shotId>.jpg, reviews/<id>.json, reviews/<photoId>.<jpg|png|webp>
import fs from 'node:fs';
import path from 'node:path';
import { writeFileAtomic } from '../../src/main/core/store/atomic-file.ts';
import { writeStoredJson } from '../../src/main/core/store/stored-json.ts';

/** Ids name files, so nothing else may pass for one. */
export const RECORD_ID = /^[\w-]{8,64}$/;

/** Each signature is tested against the first bytes, read as Latin-1. */
const PICTURE_FORMATS = [
  { type: 'image/jpeg', extension: 'jpg', signature: /^\xFF\xD8\xFF/ },
  { type: 'image/png', extension: 'png', signature: /^\x89PNG/ },
  { type: 'image/webp', extension: 'webp', signature: /^RIFF.{4}WEBP/s },
] as const;

const SIGNATURE_BYTES = 12;

type Shelf = 'feedback' | 'reviews';

function recordPath(recordsFolder: string, shelf: Shelf, id: string, extension: string): string {
  if (!RECORD_ID.test(id)) throw new Error('That is not the id of a record.');
  return path.join(recordsFolder, shelf, `${id}.${extension}`);
}

export function formatOf(bytes: Buffer) {
  return PICTURE_FORMATS.find(({ signature }) =>
    signature.test(bytes.toString('latin1', 0, SIGNATURE_BYTES)),
  );
}

export function keepPicture(
  recordsFolder: string,
  shelf: Shelf,
  id: string,
  extension: string,
  bytes: Buffer,
): void {
  writeFileAtomic(recordPath(recordsFolder, shelf, id, extension), bytes);
}

export function hasReviewPhoto(recordsFolder: string, id: string): boolean {
  return (
    RECORD_ID.test(id) &&
    PICTURE_FORMATS.some(({ extension }) =>
      fs.existsSync(recordPath(recordsFolder, 'reviews', id, extension)),
    )
  );
}

export function keepReport(recordsFolder: string, id: string, report: object): void {
  writeStoredJson(recordPath(recordsFolder, 'feedback', id, 'json'), report, { indent: 2, hasNoCopy: true });
}

export function keepReview(recordsFolder: string, id: string, review: object): void {
  writeStoredJson(recordPath(recordsFolder, 'reviews', id, 'json'), review, { indent: 2, hasNoCopy: true });
}
