// Copies a file aside, into a folder for the day, before the agent overwrites it.
import { constants, copyFile, mkdir, readdir, rm } from 'node:fs/promises';
import { dirname, join, parse } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { clockFields, DAY_MS, localDayKey } from '../../../../shared/basics/time.ts';
import { backupFolder, MAX_KEPT_BYTES } from '../../../core/files/backup-folder.ts';
import { flushFile } from '../../../core/files/write-whole.ts';
import { createUnderFreeName, shortEnough } from '../free-name.ts';
import { measure } from '../operation.ts';
import { type FileStamp, sameStamp, stampOf } from '../../../core/store/file-stamp.ts';
import { dateIsSure } from '../../../core/store/sure-date.ts';

const KEEP_DAYS = 14;
const REASON_CHARS = 120;
const DAY_FOLDER = /^\d{4}-\d{2}-\d{2}$/;

/** Null when there was nothing to copy. */
export type BackupOutcome = { path: string } | { skipped: string } | null;

function backupPathFor(path: string, when: Date, root = backupFolder()): string {
  const { name, ext } = parse(path);
  return join(root, localDayKey(when), `${shortEnough(name) || 'file'}.${clockFields(when).join('')}${ext}`);
}

async function prune(root: string, now: Date): Promise<void> {
  if (!dateIsSure()) return;
  const oldestKept = now.getTime() - KEEP_DAYS * DAY_MS;
  for (const name of await readdir(root)) {
    const isOld = DAY_FOLDER.test(name) && new Date(`${name}T00:00`).getTime() < oldestKept;
    if (isOld) await rm(join(root, name), { recursive: true, force: true });
  }
}

/** A file as a run has written it, and the copy of what was there before. */
interface Written {
  runId: string;
  copy: BackupOutcome;
  stamp: FileStamp | undefined;
}

const WRITTEN_KEPT = 100;
const written = new Map<string, Written>();

/** For after a write: until somebody else changes the file, the run's next one to it needs no other copy. */
export function noteWritten(path: string, copy: BackupOutcome, runId = ''): void {
  if (runId && copy && 'path' in copy)
    setKeepingLast(written, path, { runId, copy, stamp: stampOf(path) }, WRITTEN_KEPT);
}

/** Never stops the write that asked for it: the outcome says when no copy was kept, and why. */
export async function backupBeforeOverwrite(
  path: string,
  { runId = '', when = new Date() }: { runId?: string; when?: Date } = {},
): Promise<BackupOutcome> {
  const before = written.get(path);
  if (before && before.runId === runId && sameStamp(before.stamp, stampOf(path))) return before.copy;
  const stats = await measure(path);
  if (!stats?.isFile()) return null;
  if (stats.size > MAX_KEPT_BYTES) return { skipped: 'it is over 200 MB' };
  try {
    const wanted = backupPathFor(path, when);
    await mkdir(dirname(wanted), { recursive: true });
    const copy = await createUnderFreeName(wanted, (free) => copyFile(path, free, constants.COPYFILE_EXCL));
    await flushFile(copy);
    prune(backupFolder(), when).catch(() => {});
    return { path: copy };
  } catch (error) {
    return { skipped: plainTrouble(errorMessage(error)).slice(0, REASON_CHARS) };
  }
}

/** Follows the writer's own sentence. */
export function backupLine(outcome: BackupOutcome): string {
  if (!outcome) return '';
  return 'path' in outcome
    ? ` The previous version was copied to ${outcome.path} first, so it can be put back.`
    : ` No copy of the previous version was kept (${outcome.skipped}).`;
}
