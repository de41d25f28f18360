// The ledgers on disk: a folder with one TASK.md for each. Old ones go whenever the ledgers are listed.
import fs from 'node:fs';
import path from 'node:path';
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import { bestEffort, orElse } from '../../../shared/basics/attempt.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { readWhole, writeFileAtomic } from '../../core/store/atomic-file.ts';
import { sha256Hex } from '../../core/store/digest.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { dateIsSure } from '../../core/store/sure-date.ts';
import { isCarryable } from './ledger/record.ts';
import { parseTaskMd } from './task-md/parse.ts';
import { renderTaskMd } from './task-md/render.ts';

const log = logger('agent');

const TASK_FILE = 'TASK.md';
const MAX_AGE_MS = 14 * DAY_MS;
const DONE_KEEP_MS = 2 * DAY_MS;
const HASH_DIGITS = 16;
const LEFT_BY_A_WRITE = /\.tmp(?:-|$)/;

export interface TaskFiles {
  /** False when nothing was written. */
  write(file: string, text: string): boolean;
  /** Throws while the file cannot be read. */
  read(file: string): string | null;
}

export interface LongTaskStore {
  readonly root: string;
  /** Null for an id that names no folder. */
  fileFor(id: string): string | null;
  /** The hash of what was written; null when nothing was, as under incognito. */
  save(ledger: LongTask): string | null;
  /** These two throw while the file cannot be read: without its ledger a run would do things twice. */
  readText(id: string): string | null;
  load(id: string): LongTask | null;
  remove(id: string): void;
  /** Those worth keeping, the most recently updated first. Deletes the rest. */
  list(now?: number): LongTask[];
  /** Sub-jobs are never among them. */
  carryable(now?: number): LongTask[];
  childrenOf(parentId: string, now?: number): LongTask[];
}

/** False when the work threw. */
function succeeds(work: () => void): boolean {
  try {
    work();
    return true;
  } catch {
    return false;
  }
}

function discard(place: string): void {
  bestEffort(() => fs.rmSync(place, { recursive: true, force: true }));
}

const plainTaskFiles: TaskFiles = {
  write(file, text) {
    const temporary = `${file}.tmp-${process.pid}`;
    const written = succeeds(() => writeFileAtomic(file, text, { temporary }));
    if (!written) discard(temporary);
    return written;
  },
  read: (file) => readWhole(file)?.toString() ?? null,
};

export function hashOf(text: string): string {
  return sha256Hex(text).slice(0, HASH_DIGITS);
}

/** The folder's ledger, if it is worth keeping. */
function keptIn(folder: string, access: TaskFiles, now: number): LongTask | null {
  const names = orElse(() => fs.readdirSync(folder), null);
  if (!names) return null;
  const modifiedAt = orElse(() => fs.statSync(folder).mtimeMs, 0);
  for (const name of names) if (LEFT_BY_A_WRITE.test(name)) discard(path.join(folder, name));

  const stored = orElse(() => ({ text: access.read(path.join(folder, TASK_FILE)) ?? '' }), null);
  // A ledger that cannot be read now is not an old one.
  if (!stored) return null;
  const ledger = parseTaskMd(stored.text);
  const keptFor = ledger && isCarryable(ledger) ? MAX_AGE_MS : DONE_KEEP_MS;
  if (now - (ledger?.updatedAt ?? modifiedAt) <= keptFor || !dateIsSure()) return ledger;
  discard(folder);
  return null;
}

export function createLongTaskStore(root: string, access: TaskFiles = plainTaskFiles): LongTaskStore {
  const store: LongTaskStore = {
    root,
    fileFor(id) {
      const safeId = id.replace(/[^\w-]/g, '');
      return safeId ? path.join(root, safeId, TASK_FILE) : null;
    },
    save(ledger) {
      const file = store.fileFor(ledger.id);
      if (!file || isIncognito()) return null;
      try {
        const text = renderTaskMd(ledger);
        fs.mkdirSync(path.dirname(file), { recursive: true });
        return access.write(file, text) ? hashOf(text) : null;
      } catch (error) {
        log.warn(`could not save TASK.md for ${ledger.id}:`, error);
        return null;
      }
    },
    readText(id) {
      const file = store.fileFor(id);
      return file && access.read(file);
    },
    load: (id) => parseTaskMd(store.readText(id) ?? ''),
    remove(id) {
      const file = store.fileFor(id);
      if (file) discard(path.dirname(file));
    },
    list: (now = Date.now()) =>
      orElse(() => fs.readdirSync(root).sort(), [])
        .flatMap((name) => keptIn(path.join(root, name), access, now) ?? [])
        .sort((first, second) => second.updatedAt - first.updatedAt),
    carryable: (now) => store.list(now).filter((ledger) => !ledger.parent && isCarryable(ledger)),
    childrenOf: (parentId, now) => store.list(now).filter(({ parent }) => parent === parentId),
  };
  return store;
}
