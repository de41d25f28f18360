// Brings the index up to date with a folder: only what is new or has changed is read and measured.
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { type Features, FEATURES_VERSION } from '../analysis/features.ts';
import { readTags } from '../tags/read-tags.ts';
import type { SoundTags } from '../tags/sound-tags.ts';
import { expand, wordsOf } from '../words/search-words.ts';
import { parseUcsName, resolveUcs, type UcsName } from '../words/ucs.ts';
import { CATALOG_ROOT, soundId, type SoundEntry } from './entry.ts';
import {
  allEntries,
  dropEntries,
  entryById,
  noteScanned,
  rootAt,
  samePath,
  saveEntries,
  setEntry,
  setScanning,
} from './library.ts';
import { extensionOf, type Walked, walk } from './walk.ts';

const log = logger('sound');

/** Others are found by their tags and words alone. */
const DECODABLE_EXTS = wordSet('wav mp3 flac ogg opus m4a aac webm');
const DEFAULT_MAX_FILES = 50_000;
/** As many as there are measuring windows. */
const CONCURRENCY = 2;
const SAVE_EVERY = 50;
const MAX_WORDS = 120;
/** How many files are asked for their size and time at once. */
const STATS_AT_ONCE = 64;

export interface ScanCounts {
  added: number;
  updated: number;
  removed: number;
  failed: number;
}

export interface ScanOptions {
  /** Rejects with the reason, which is shown with the sound. */
  measure: (file: string) => Promise<Features>;
  maxFiles?: number;
  signal?: AbortSignal;
  onProgress?: (done: number, total: number) => void;
}

interface FoundFile {
  id: string;
  file: string;
  bytes: number;
  mtimeMs: number;
}

async function examine(file: string) {
  return { id: soundId(file), file, facts: await stat(file).catch(() => null) };
}

async function isUpToDate({ id, bytes, mtimeMs }: FoundFile): Promise<boolean> {
  const known = await entryById(id);
  if (known?.bytes !== bytes || known.mtimeMs !== mtimeMs) return false;
  return known.features ? known.features.v === FEATURES_VERSION : known.error !== undefined;
}

interface Compared {
  changed: FoundFile[];
  /** The ids of all files, also of those that could not be examined. */
  seen: ReadonlySet<string>;
}

async function findChanged(files: readonly string[], signal?: AbortSignal): Promise<Compared> {
  const changed: FoundFile[] = [];
  const seen = new Set<string>();
  const pause = pacer();
  for (let at = 0; at < files.length && !signal?.aborted; at += STATS_AT_ONCE) {
    const found = await Promise.all(files.slice(at, at + STATS_AT_ONCE).map(examine));
    for (const { id, facts, file } of found) {
      seen.add(id);
      const examined = facts && { id, file, bytes: facts.size, mtimeMs: facts.mtimeMs };
      if (examined && !(await isUpToDate(examined))) changed.push(examined);
    }
    await pause();
  }
  return { changed, seen };
}

/** The words that a sound can be found by. */
function entryWords(file: string, scanned: string, tags: SoundTags, named: UcsName, ucs: string | null) {
  const folders = isInside(scanned, file) ? path.relative(scanned, path.dirname(file)).split(path.sep) : [];
  const sources = [
    path.parse(file).name,
    ...folders.slice(-3),
    tags.title,
    tags.description,
    tags.genre,
    tags.comment,
    tags.artist,
    ...tags.extraWords,
    named.fxName,
    ucs?.replace('/', ' '),
  ];
  return expand(sources.flatMap((source) => wordsOf(source ?? ''))).slice(0, MAX_WORDS);
}

/** The entry as far as it can be told without hearing the sound. */
async function describe({ id, file, bytes, mtimeMs }: FoundFile, scanned: string): Promise<SoundEntry> {
  const known = await entryById(id);
  const tags = readTags(file);
  const named = parseUcsName(file);
  const ucs = named.category ?? resolveUcs(tags.ucs ?? '');
  const keepsRoot = known && known.root !== CATALOG_ROOT;
  return {
    id,
    path: file,
    name: path.basename(file),
    root: keepsRoot ? known.root : scanned,
    bytes,
    mtimeMs,
    words: entryWords(file, scanned, tags, named, ucs),
    ucs,
    description: tags.description ?? tags.comment ?? tags.title,
    taggedBpm: tags.bpm,
    taggedKey: tags.key,
    features: null,
    ...(known?.credit && { credit: known.credit }),
  };
}

async function measured(entry: SoundEntry, measure: ScanOptions['measure']): Promise<SoundEntry> {
  if (!DECODABLE_EXTS.has(extensionOf(entry.path))) return { ...entry, error: "can't be measured here" };
  try {
    return { ...entry, features: await measure(entry.path) };
  } catch (error) {
    return { ...entry, error: errorMessage(error) || "couldn't be measured" };
  }
}

/** Takes out what is gone. What lies in a folder that would not be listed may well be there. */
async function prune(scanned: string, { unlisted }: Walked, { seen }: Compared): Promise<number> {
  const pause = pacer();
  const gone: string[] = [];
  for (const { id, path: file, root } of await allEntries()) {
    await pause();
    if (seen.has(id) || root === CATALOG_ROOT) continue;
    if (unlisted.some((folder) => isInside(folder, file))) continue;
    if (samePath(root, scanned) || (isInside(scanned, file) && !statOrNull(file))) gone.push(id);
  }
  return dropEntries(gone);
}

async function scan(scanned: string, options: ScanOptions): Promise<ScanCounts> {
  const { measure, maxFiles = DEFAULT_MAX_FILES, signal, onProgress } = options;
  const counts: ScanCounts = { added: 0, updated: 0, removed: 0, failed: 0 };
  setScanning({ root: scanned, done: 0, total: 0 });
  const walked = await walk(scanned, Math.max(1, maxFiles), signal);
  const total = walked.files.length;
  const compared = await findChanged(walked.files, signal);
  const { changed } = compared;
  const report = (done: number) => {
    setScanning({ root: scanned, done, total });
    onProgress?.(done, total);
  };
  let done = total - changed.length;
  report(done);

  const waiting = changed.values();
  let stored = 0;
  const work = async () => {
    for (const found of waiting) {
      if (signal?.aborted) return;
      const known = await entryById(found.id);
      const entry = await measured(await describe(found, scanned), measure);
      // What a stop has cut short says nothing of the file, whose folder may have been removed meanwhile.
      if (signal?.aborted) return;
      await setEntry(entry);
      counts[known ? 'updated' : 'added']++;
      if (entry.error) counts.failed++;
      if (++stored % SAVE_EVERY === 0)
        saveEntries().catch((error: unknown) => log.warn(`could not save the index: ${errorMessage(error)}`));
      report(++done);
    }
  };
  await Promise.all(Array.from({ length: CONCURRENCY }, work));

  if (walked.isComplete && !signal?.aborted) {
    counts.removed = await prune(scanned, walked, compared);
    if (!walked.unlisted.includes(scanned)) noteScanned(scanned);
  }
  if (stored > 0) await saveEntries();
  return counts;
}

export async function scanRoot(folder: string, options: ScanOptions): Promise<ScanCounts> {
  const full = path.resolve(folder);
  try {
    return await scan(rootAt(full)?.path ?? full, options);
  } finally {
    setScanning(null);
  }
}
