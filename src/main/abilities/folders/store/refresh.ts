// Bringing a folder up to date with its directory: what was changed, deleted or put there in the meantime.
import { readFile, stat } from 'node:fs/promises';
import type { Dirent, Stats } from 'node:fs';
import { basename, extname, join } from 'node:path';
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { SYSTEM_TROUBLES } from '../../../../shared/basics/plain-trouble.ts';
import type { RefreshCounts } from '../../../../shared/folders/folder.ts';
import { entryFilter } from '../../../core/files/guard.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { logger } from '../../../core/log/logger.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { hashFile } from '../../files/chunk-index/build.ts';
import { forgetIndex } from '../../files/chunk-index/cache.ts';
import { canConvert } from '../convert/convert-file.ts';
import { notifyChange } from './changes.ts';
import { getFolder, inFolderQueue, saveFolder, type Folder } from './folders.ts';
import { frontMatterEnd, partsOf, summaryOf } from './item-file.ts';
import { writeManifest, type FolderEntry } from './manifest.ts';
import { INDEX_FILE, inSub, ORIGINALS, parentOf } from './names.ts';
import { convertOriginal, importFile, keepEdited, newEntry } from './new-item.ts';

const log = logger('folders');

const MAX_DEPTH = 6;
const IS_MARKDOWN = /\.(?:md|markdown)$/i;
/**
 * Why a file could not be read that is tried again: another program may have held it. One without readable text stays so
 * until it changes.
 */
const SYSTEM_SAYS: ReadonlySet<unknown> = new Set(Object.values(SYSTEM_TROUBLES));

/** "noted" is unchanged too, but for what is remembered of its file. */
type Outcome = 'reread' | 'unchanged' | 'noted' | 'removed' | 'failed';

/** Null for what is gone. Throws for what only cannot be looked at now. */
async function facts(path: string): Promise<Stats | null> {
  try {
    return await stat(path);
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return null;
    throw error;
  }
}

interface OnDisk {
  original: Stats | null;
  item: Stats | null;
}

function isSame(entry: FolderEntry, { size, mtimeMs }: Stats): boolean {
  return entry.size === size && Math.round(entry.mtimeMs) === Math.round(mtimeMs);
}

function noteText(entry: FolderEntry, text: string, hash: string): void {
  entry.parts = partsOf(text);
  entry.mdHash = hash;
  entry.chars = text.length - frontMatterEnd(text);
  entry.summary = summaryOf(text);
  entry.updated = Date.now();
}

async function refreshEntry(
  folder: Folder,
  entry: FolderEntry,
  { original, item }: OnDisk,
): Promise<Outcome> {
  const path = join(folder.path, entry.md);
  if (entry.away !== undefined && original) {
    const isTaken = folder.entries.some((other) => other.original === entry.away);
    if (!isTaken) entry.original = entry.away;
    delete entry.away;
  }
  if (entry.original !== undefined && !original && item) {
    entry.away = entry.original;
    delete entry.original;
    // The item does not hold what the original held, so the same file is welcome again.
    Object.assign(entry, { sha256: '', size: item.size, mtimeMs: item.mtimeMs });
    return 'noted';
  }
  const watched = entry.original === undefined ? item : original;
  if (!watched) {
    await forgetIndex(path);
    return 'removed';
  }
  const isDone = !SYSTEM_SAYS.has(entry.error) && (item !== null || entry.error !== undefined);
  if (isSame(entry, watched) && isDone) return 'unchanged';

  const hash = await hashFile(entry.original === undefined ? path : join(folder.path, entry.original));
  const seen = { size: watched.size, mtimeMs: watched.mtimeMs };
  if (entry.original !== undefined) {
    Object.assign(entry, seen);
    if (hash === entry.sha256 && item && !entry.error) return 'noted';
    await keepEdited(folder, entry);
    entry.sha256 = hash;
    await convertOriginal(folder, entry, entry.original);
    return entry.error ? 'failed' : 'reread';
  }
  const text = hash === entry.mdHash ? null : await readFile(path, 'utf8');
  Object.assign(entry, seen);
  if (text === null) return 'noted';
  noteText(entry, text, hash);
  entry.sha256 = entry.origin === 'note' ? hash : '';
  await forgetIndex(path);
  return 'reread';
}

/** Files that are no item yet. What is off limits to the agent is passed over, and so are links. */
async function strays(folder: Folder): Promise<string[]> {
  const known = new Set(
    folder.entries.flatMap(({ md, original = md }) => [md.toLowerCase(), original.toLowerCase()]),
  );
  const isStray = (path: string, name: string) =>
    name !== INDEX_FILE && !known.has(path.toLowerCase()) && (IS_MARKDOWN.test(name) || canConvert(name));

  async function walk(sub: string, depth: number): Promise<string[]> {
    const dir = join(folder.path, sub);
    const mayRead = entryFilter(dir);
    const isShown = ({ name }: Dirent) => !name.startsWith('.') && !name.startsWith('~$');
    const found: string[] = [];
    for (const entry of await readEntries(dir)) {
      if (!isShown(entry) || !mayRead(entry)) continue;
      const path = inSub(sub, entry.name);
      if (entry.isFile() && isStray(path, entry.name)) found.push(path);
      else if (entry.isDirectory() && entry.name.toLowerCase() !== ORIGINALS && depth < MAX_DEPTH)
        found.push(...(await walk(path, depth + 1)));
    }
    return found;
  }
  return walk('', 0);
}

async function takeNote(folder: Folder, md: string): Promise<void> {
  const path = join(folder.path, md);
  const text = await readFile(path, 'utf8');
  const { size, mtimeMs } = await stat(path);
  const sha256 = sha256Hex(text);
  const entry = newEntry(folder, {
    title: basename(md, extname(md)),
    kind: 'note',
    origin: 'note',
    source: 'written in the folder',
    sub: parentOf(md),
    md,
    sha256,
    size,
    mtimeMs,
  });
  noteText(entry, text, sha256);
  entry.chars = text.length;
  folder.entries.push(entry);
}

async function takeStray(folder: Folder, stray: string): Promise<void> {
  if (IS_MARKDOWN.test(stray)) return takeNote(folder, stray);
  const path = join(folder.path, stray);
  await importFile(folder, { path, sub: parentOf(stray), origin: 'dropped', source: path, move: true });
}

async function lookAt(
  folder: Folder,
  entry: FolderEntry,
  onDisk: PromiseSettledResult<OnDisk> | undefined,
): Promise<Outcome> {
  try {
    if (onDisk?.status !== 'fulfilled') throw onDisk?.reason;
    return await refreshEntry(folder, entry, onDisk.value);
  } catch (error) {
    log.warn(`${entry.id} could not be looked at: ${errorMessage(error)}`);
    return 'failed';
  }
}

/** Whether something is to be remembered although nothing changed. */
async function refreshEntries(folder: Folder, counts: RefreshCounts): Promise<boolean> {
  const onDisk = await Promise.allSettled(
    folder.entries.map(async ({ md, away, original = away }): Promise<OnDisk> => ({
      original: original === undefined ? null : await facts(join(folder.path, original)),
      item: await facts(join(folder.path, md)),
    })),
  );
  const kept: FolderEntry[] = [];
  let isNoted = false;
  for (const [index, entry] of folder.entries.entries()) {
    const outcome = await lookAt(folder, entry, onDisk[index]);
    counts[outcome === 'noted' ? 'unchanged' : outcome]++;
    isNoted ||= outcome === 'noted';
    if (outcome !== 'removed') kept.push(entry);
  }
  folder.entries = kept;
  return isNoted;
}

/** Reads again only what has changed: a file whose size and time are as before is not even hashed. */
export async function refreshFolder(name: string): Promise<RefreshCounts> {
  const counts: RefreshCounts = { added: 0, reread: 0, unchanged: 0, removed: 0, failed: 0 };
  await inFolderQueue(name, async () => {
    const folder = await getFolder(name);
    const isNoted = await refreshEntries(folder, counts);
    for (const stray of await strays(folder)) {
      try {
        await takeStray(folder, stray);
        counts.added++;
      } catch (error) {
        log.warn(`a file in a folder was not taken in: ${errorMessage(error)}`);
        counts.failed++;
      }
    }
    if (counts.added + counts.reread + counts.removed + counts.failed > 0) await saveFolder(folder);
    else if (isNoted) writeManifest(folder.path, folder);
  });
  if (counts.added + counts.reread + counts.removed > 0) notifyChange(name);
  return counts;
}
