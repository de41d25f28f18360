// Who saves a video twice within one run has mended it. The second file takes the place of the first, which would
// otherwise lie beside it under the plainer name. One that plays something else, or was touched since, stays.
import { rm } from 'node:fs/promises';
import { sum } from '../../../../shared/basics/numbers.ts';
import type { EdlRange } from '../../../../shared/video/footage/edl.ts';
import { logger } from '../../../core/log/logger.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';

const log = logger('video export');

interface Save {
  runId: string;
  file: string;
  bytes: number;
  mtimeMs: number;
  pieces: readonly EdlRange[];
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

export interface NewSave {
  file: string;
  /** What tells its video from others, and two versions apart that are both wanted. */
  of: readonly unknown[];
  /** What it plays of a recording. */
  pieces?: readonly EdlRange[];
  /** The endings of the files that belong to it. */
  beside?: readonly string[];
}

/** Gives the path that the file has then. */
export async function inPlaceOfFirst(
  runId: string | undefined,
  { file, of, pieces = [], beside = [] }: NewSave,
): Promise<string> {
  if (!runId) return file;
  const key = JSON.stringify(of);
  const first = saves.get(key);
  let place = file;
  if (first?.runId === runId && isUntouched(first) && playsTheSame(first.pieces, pieces))
    try {
      await renameInTime(file, first.file);
      place = first.file;
      for (const ending of beside) await rm(place.replace(/\.\w+$/, ending), { force: true });
    } catch (error) {
      log.warn(`the first save of a video stays beside the second: ${String(error)}`);
    }
  const facts = statOrNull(place);
  if (facts) saves.set(key, { runId, file: place, bytes: facts.size, mtimeMs: facts.mtimeMs, pieces });
  return place;
}

/** Files that their own run has made another video of. */
const steps = new Set<string>();

export function noteSteps(runId: string | undefined, sources: readonly string[]): void {
  for (const save of saves.values())
    if (save.runId === runId && sources.includes(save.file)) steps.add(save.file);
}

/** Only what a run comes to is worth a card of its own. */
export const isStep = (file: string) => steps.has(file);

/** The user has opened it, and may have sent it: a later version goes beside it. */
export function keepSave(file: string): void {
  for (const [key, save] of saves) if (save.file === file) saves.delete(key);
}
