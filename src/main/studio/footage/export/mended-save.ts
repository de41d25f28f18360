// Who saves an edit twice within one run has mended it. The second file takes the place of the first, which would
// otherwise lie beside it under the plainer name. One that plays something else, or was touched since, stays.
import { rm } from 'node:fs/promises';
import { sum } from '../../../../shared/basics/numbers.ts';
import type { EDL, EdlRange } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { logger } from '../../../core/log/logger.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';

const log = logger('footage');

interface Save {
  runId: string;
  file: string;
  bytes: number;
  mtimeMs: number;
  pieces: EdlRange[];
}

/** The last of each kind. */
const saves = new Map<string, Save>();

const lengthOf = (pieces: readonly EdlRange[]) => sum(pieces.map(({ inMs, outMs }) => outMs - inMs));

/** Two parts of a recording are two videos, also when they overlap a little. */
function playsTheSame(one: readonly EdlRange[], other: readonly EdlRange[]): boolean {
  const shared = one.flatMap((piece) =>
    other.map(({ inMs, outMs }) => Math.max(0, Math.min(piece.outMs, outMs) - Math.max(piece.inMs, inMs))),
  );
  return sum(shared) >= Math.min(lengthOf(one), lengthOf(other)) / 2;
}

function isUntouched({ file, bytes, mtimeMs }: Save): boolean {
  const facts = statOrNull(file);
  return facts?.size === bytes && facts.mtimeMs === mtimeMs;
}

export interface SavedEdit {
  edl: EDL;
  file: string;
  /** What else tells two versions apart, such as captions that are left out. */
  version: unknown;
  /** The endings of the files that belong to it. */
  beside: readonly string[];
}

/** Gives the path that the file has then. */
export async function inPlaceOfFirst(
  runId: string | undefined,
  { edl, file, version, beside }: SavedEdit,
): Promise<string> {
  if (!runId) return file;
  const key = JSON.stringify([edl.sources.map(({ path }) => path), edl.name, edl.output.format, version]);
  const first = saves.get(key);
  const pieces = playedPieces(edl);
  let place = file;
  if (first?.runId === runId && isUntouched(first) && playsTheSame(first.pieces, pieces))
    try {
      await renameInTime(file, first.file);
      place = first.file;
      for (const ending of beside) await rm(place.replace(/\.\w+$/, ending), { force: true });
    } catch (error) {
      log.warn(`the first save of an edit stays beside the second: ${String(error)}`);
    }
  const facts = statOrNull(place);
  if (facts) saves.set(key, { runId, file: place, bytes: facts.size, mtimeMs: facts.mtimeMs, pieces });
  return place;
}
