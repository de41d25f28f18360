// The sounds that the user has, and the folders that they lie in.
import path from 'node:path';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { asNumber, asString, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { CATALOG_ROOT, soundId, type SoundEntry } from './entry.ts';
import { type IndexReading, readIndex, writeIndex } from './index-file.ts';

export interface SoundRoot {
  path: string;
  /** Counted when it is asked for. */
  files: number;
  measured: number;
  addedAt: number;
  /** Null until it was scanned as a whole. */
  scannedAt: number | null;
}

export interface ScanProgress {
  root: string;
  done: number;
  total: number;
}

export interface LibraryState {
  roots: SoundRoot[];
  files: number;
  measured: number;
  scanning: ScanProgress | null;
}

interface Store {
  dir: string;
  index: Promise<IndexReading>;
  roots: SoundRoot[];
  scanning: ScanProgress | null;
  inTurn: ReturnType<typeof oneAtATime>;
  /** A save that has not begun yet, and so will hold every change up to now. */
  nextSave: Promise<void> | undefined;
}

let current: Store | undefined;

export const soundFolder = (): string => dataPath('sound');

function readRoots(file: string): SoundRoot[] {
  const stored = readStoredJson(file, (value) => Array.isArray(value)) ?? [];
  return stored.filter(isRecord).flatMap(({ path: folder, addedAt, scannedAt }) => {
    if (!asString(folder)) return [];
    const times = { addedAt: asNumber(addedAt), scannedAt: isFiniteNumber(scannedAt) ? scannedAt : null };
    return [{ path: asString(folder), files: 0, measured: 0, ...times }];
  });
}

function store(): Store {
  const dir = soundFolder();
  if (current?.dir === dir) return current;
  const index = readIndex(path.join(dir, 'index.json'));
  // The next use reads it again.
  index.catch(() => current?.index === index && (current = undefined));
  return (current = {
    dir,
    index,
    roots: readRoots(path.join(dir, 'roots.json')),
    scanning: null,
    inTurn: oneAtATime(),
    nextSave: undefined,
  });
}

const entriesOf = async () => (await store().index).entries;

export function samePath(first: string, second: string): boolean {
  return isWindows() ? first.toLowerCase() === second.toLowerCase() : first === second;
}

/** Saves that are asked for during another become one. */
export function saveEntries(): Promise<void> {
  const own = store();
  return (own.nextSave ??= own.inTurn(async () => {
    const index = await own.index;
    own.nextSave = undefined;
    await writeIndex(path.join(own.dir, 'index.json'), [...index.entries.values()], index);
    index.isUnusable = false;
  }));
}

function saveRoots(): void {
  const { dir, roots } = store();
  const stored = roots.map((root) => ({ ...root, files: 0, measured: 0 }));
  writeStoredJson(path.join(dir, 'roots.json'), stored, { indent: 1 });
}

export async function allEntries(): Promise<SoundEntry[]> {
  return [...(await entriesOf()).values()];
}

/** Those that a run may use. Folders are judged in place of files, because there may be tens of thousands of these. */
export async function entriesWithin(mayRead?: (folder: string) => boolean): Promise<SoundEntry[]> {
  const entries = await allEntries();
  if (!mayRead) return entries;
  const judged = new Map<string, boolean>();
  return entries.filter(({ path: file, root }) => {
    if (root === CATALOG_ROOT) return true;
    const folder = path.dirname(file);
    const allowed = judged.get(folder) ?? mayRead(folder);
    judged.set(folder, allowed);
    return allowed;
  });
}

export async function entryById(id: string): Promise<SoundEntry | null> {
  return (await entriesOf()).get(id) ?? null;
}

/** In memory. Whoever changes many entries saves them at the end. */
export async function setEntry(entry: SoundEntry): Promise<void> {
  (await entriesOf()).set(entry.id, entry);
}

export async function upsertEntry(entry: SoundEntry): Promise<void> {
  await setEntry(entry);
  await saveEntries();
}

/** Gives how many there were. */
export async function dropEntries(ids: readonly string[]): Promise<number> {
  const entries = await entriesOf();
  const dropped = ids.filter((id) => entries.delete(id)).length;
  if (dropped > 0) await saveEntries();
  return dropped;
}

export const dropFiles = (files: readonly string[]) => dropEntries(files.map(soundId));

export async function listRoots(): Promise<SoundRoot[]> {
  const counts = new Map<string, { files: number; measured: number }>();
  const keyOf = (root: string) => (isWindows() ? root.toLowerCase() : root);
  for (const { root, features } of (await entriesOf()).values()) {
    const { files, measured } = counts.get(keyOf(root)) ?? { files: 0, measured: 0 };
    counts.set(keyOf(root), { files: files + 1, measured: measured + (features ? 1 : 0) });
  }
  return store().roots.map((root) => ({ ...root, ...counts.get(keyOf(root.path)) }));
}

/** The registered folder at a path. */
export function rootAt(folder: string): SoundRoot | undefined {
  return store().roots.find((root) => samePath(root.path, folder));
}

/** What is no folder changes nothing. */
export async function addRoot(folder: string): Promise<SoundRoot[]> {
  const full = path.resolve(folder);
  if (folder && isFolder(full) && !rootAt(full)) {
    store().roots.push({ path: full, files: 0, measured: 0, addedAt: Date.now(), scannedAt: null });
    saveRoots();
  }
  return listRoots();
}

/** Never touches the files themselves. */
export async function removeRoot(folder: string): Promise<SoundRoot[]> {
  const own = store();
  const full = path.resolve(folder);
  if (rootAt(full)) {
    own.roots = own.roots.filter((root) => !samePath(root.path, full));
    saveRoots();
    const entries = await allEntries();
    await dropEntries(entries.filter(({ root }) => samePath(root, full)).map(({ id }) => id));
  }
  return listRoots();
}

export function noteScanned(folder: string): void {
  const root = rootAt(folder);
  if (!root) return;
  root.scannedAt = Date.now();
  saveRoots();
}

export function setScanning(progress: ScanProgress | null): void {
  store().scanning = progress;
}

export async function libraryState(): Promise<LibraryState> {
  const entries = await allEntries();
  const { scanning } = store();
  return {
    roots: await listRoots(),
    files: entries.length,
    measured: entries.filter(({ features }) => features).length,
    scanning: scanning && { ...scanning },
  };
}
