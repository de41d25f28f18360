// Files as each run last read or wrote them, so that it writes over nothing that somebody has saved since.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { type FileStamp, stampOf } from '../../../core/store/file-stamp.ts';

const FILES_KEPT = 1000;

/** Undefined stands for a file that was not there. */
const known = new Map<string, FileStamp | undefined>();

const keyOf = (path: string, runId: string) => `${runId}\n${path}`;

/** Call before a file is read, and after it was written. */
export function noteKnown(path: string, runId = '', stamp = stampOf(path)): void {
  setKeepingLast(known, keyOf(path, runId), stamp, FILES_KEPT);
}

/** For a file that is to be written without a look into it. What somebody saves while a card waits counts, too. */
export function noteBeforeChange(path: string, runId = ''): void {
  if (!runId || !known.has(keyOf(path, runId))) noteKnown(path, runId);
}

/** Throws when somebody else has saved the file since. One that is gone can be written again. */
export function refuseIfSaved(path: string, runId = ''): void {
  const key = keyOf(path, runId);
  const [before, now] = [known.get(key), stampOf(path)];
  if (!known.has(key) || !now || (before?.mtimeMs === now.mtimeMs && before.size === now.size)) return;
  throw new Error(
    `${path} was saved by someone else meanwhile, so nothing was written. Read it again with files.read, and make the change in what it says now`,
  );
}
