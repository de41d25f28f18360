// Copies of the whole memory, taken before every edit, so that each one can be undone.
import fs from 'node:fs';
import path from 'node:path';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { MEMORY_CATEGORIES } from '../../../../shared/memory/categories.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { writeKept } from '../../../core/store/kept-file.ts';
import { dateIsSure } from '../../../core/store/sure-date.ts';
import { refuseInIncognito } from '../read-only.ts';
import { ensureIndex, INDEX_FILE, timeStamp } from './files.ts';
import { fileNameFor } from './records.ts';

const BACKUPS_KEPT = 10;
const BACKUP_DAYS = 30;

const CATEGORY_FILES = MEMORY_CATEGORIES.map(fileNameFor);

const backupsPath = (dir: string) => path.join(dir, 'backups');

/** Oldest first. */
export function listBackups(dir: string): string[] {
  const folder = backupsPath(dir);
  return fs.existsSync(folder) ? fs.readdirSync(folder).toSorted() : [];
}

function makeFolder(dir: string, now: Date): string {
  const stamp = timeStamp(now);
  fs.mkdirSync(backupsPath(dir), { recursive: true });
  for (let number = 1; ; number++) {
    const folder = path.join(backupsPath(dir), number === 1 ? stamp : `${stamp}-${number}`);
    if (fs.existsSync(folder)) continue;
    fs.mkdirSync(folder);
    return folder;
  }
}

function prune(dir: string, newest: string, now: Date): void {
  const others = listBackups(dir).filter((name) => name !== path.basename(newest));
  const surplus = others.length - (BACKUPS_KEPT - 1);
  for (const [at, name] of others.entries()) {
    const folder = path.join(backupsPath(dir), name);
    try {
      const age = now.getTime() - fs.statSync(folder).mtimeMs;
      if (at < surplus || (age > BACKUP_DAYS * DAY_MS && dateIsSure()))
        fs.rmSync(folder, { recursive: true, force: true });
    } catch {
      // It goes with the next backup.
    }
  }
}

/** The new backup's folder. */
export function backupMemory(dir: string, now = new Date()): string {
  refuseInIncognito();
  const folder = makeFolder(dir, now);
  for (const name of [...CATEGORY_FILES, INDEX_FILE]) {
    const file = path.join(dir, name);
    if (fs.existsSync(file)) fs.copyFileSync(file, path.join(folder, name));
  }
  prune(dir, folder, now);
  return folder;
}

/** Puts back the named backup, or the newest. The present state is backed up first, so this too can be undone. */
export function restoreMemoryBackup(dir: string, name?: string, now = new Date()): string | null {
  refuseInIncognito();
  const backups = listBackups(dir);
  const chosen = name === undefined ? backups.at(-1) : backups.find((backup) => backup === name);
  if (chosen === undefined) return null;
  const folder = path.join(backupsPath(dir), chosen);
  const contents = CATEGORY_FILES.map((file) => {
    const copy = path.join(folder, file);
    return { file: path.join(dir, file), content: fs.existsSync(copy) ? fs.readFileSync(copy) : null };
  });
  backupMemory(dir, now);
  for (const { file, content } of contents) {
    if (content) writeKept(file, content);
    else removePatiently(file);
  }
  removePatiently(path.join(dir, INDEX_FILE));
  ensureIndex(dir);
  return folder;
}
