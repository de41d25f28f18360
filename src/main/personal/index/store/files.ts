// The files of the index, in the folder that it is given.
import { copyFileSync, existsSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';

export const DB_FILE = 'graph.db';
/** A compact copy, as sealed as the original. */
export const BACKUP_FILE = 'graph.bak.db';

/** A database, and what SQLite keeps beside it. */
export const PARTS = ['', '-wal', '-shm'] as const;

function move(from: string, to: string): void {
  try {
    renameSync(from, to);
  } catch {
    copyFileSync(from, to);
    rmSync(from, { force: true });
  }
}

/** Keeps a file that cannot be used, and gives its new place. Nothing ever deletes it. */
export function moveAside(dir: string, why: 'orphan' | 'corrupt'): string {
  const stamp = new Date().toISOString().replaceAll(/[:.]/g, '-');
  const target = join(dir, `graph.${why}-${stamp}.db`);
  for (const part of PARTS) {
    const from = join(dir, DB_FILE) + part;
    if (existsSync(from)) move(from, target + part);
  }
  return target;
}
