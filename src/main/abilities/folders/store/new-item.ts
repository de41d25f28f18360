// Taking a file into a folder: its original is kept, and its text becomes an item.
import { existsSync } from 'node:fs';
import { copyFile, mkdir, rename, stat } from 'node:fs/promises';
import { basename, dirname, extname, join } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { SaidError, sentenceOf } from '../../../../shared/basics/failures.ts';
import type { FolderOrigin } from '../../../../shared/folders/folder.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { movePath } from '../../../core/files/move-path.ts';
import { hashFile } from '../../files/chunk-index/build.ts';
import { forgetIndex } from '../../files/chunk-index/cache.ts';
import { nameFrom, uniquePath } from '../../files/free-name.ts';
import type { ConvertedFile } from '../convert/converted-file.ts';
import { convertFile } from '../convert/convert-file.ts';
import type { Folder } from './folders.ts';
import { renderEntry, summaryOf } from './item-file.ts';
import { LEADS_OUT, leavesDirectory, MAX_TITLE_CHARS, type FolderEntry } from './manifest.ts';
import { INDEX_FILE, inSub, ORIGINALS, parentOf } from './names.ts';
import { replaceFile } from './replace-file.ts';

const SUMMARISED_CHARS = 20_000;

export interface AddOutcome {
  entry: FolderEntry;
  /** The same content was there already, and nothing was added. */
  duplicate: boolean;
}

/** A relative path that is free on the disk and among the items. An item never takes an index's name. */
function freePath(folder: Folder, wanted: string): string {
  if (leavesDirectory(folder.path)(parentOf(wanted))) throw new SaidError(LEADS_OUT);
  const taken = new Set(folder.entries.flatMap(({ md, original = md }) => [md, original]).map(lower));
  const isTaken = (path: string) =>
    basename(path).toLowerCase() === INDEX_FILE.toLowerCase() ||
    taken.has(lower(path)) ||
    existsSync(join(folder.path, path));
  return uniquePath(wanted, isTaken);
}

const lower = (text: string) => text.toLowerCase();

export function freeItemFile(folder: Folder, sub: string, base: string): string {
  return freePath(folder, inSub(sub, `${base}.md`));
}

/** Nobody has changed the item's Markdown file since it was written or read. */
export async function isUntouched(folder: Folder, { md, mdHash }: FolderEntry): Promise<boolean> {
  return (await hashFile(join(folder.path, md)).catch(() => '')) === mdHash;
}

/** Where the user has changed an item, their words make room for a new text. They are taken in as a note of their own. */
export async function keepEdited(folder: Folder, entry: FolderEntry): Promise<void> {
  const { md, sub } = entry;
  const path = join(folder.path, md);
  if (!existsSync(path) || (await isUntouched(folder, entry))) return;
  const base = `${basename(md, extname(md))} (edited)`;
  await rename(path, join(folder.path, freeItemFile(folder, sub, base)));
}

/** The item that holds the same content, as it lies there now: its files can have been changed or deleted by hand. */
export async function findSame(
  folder: Folder,
  sub: string,
  sha256: string,
): Promise<FolderEntry | undefined> {
  for (const entry of folder.entries) {
    if (entry.sub !== sub || entry.sha256 !== sha256) continue;
    const { original } = entry;
    const isSame =
      original === undefined
        ? await isUntouched(folder, entry)
        : (await hashFile(join(folder.path, original)).catch(() => '')) === sha256;
    if (isSame) return entry;
  }
  return undefined;
}

export function findEntry(folder: Pick<Folder, 'entries'>, id: string): FolderEntry | undefined {
  return folder.entries.find((entry) => lower(entry.id) === lower(id.trim()));
}

function nextId(folder: Folder): string {
  const taken = new Set(folder.entries.map(({ id }) => id));
  let number = folder.nextId;
  while (taken.has(`S${number}`)) number++;
  folder.nextId = number + 1;
  return `S${number}`;
}

type EntryFacts = Pick<FolderEntry, 'title' | 'kind' | 'origin' | 'source' | 'sub' | 'md' | 'sha256'>;

/** The caller enters it in the folder once its file is written. */
export function newEntry(folder: Folder, facts: EntryFacts & Partial<FolderEntry>): FolderEntry {
  const now = Date.now();
  return {
    id: nextId(folder),
    mdHash: '',
    size: 0,
    mtimeMs: 0,
    parts: [],
    chars: 0,
    notes: [],
    summary: '',
    added: now,
    updated: now,
    ...facts,
    title: cutText(facts.title, MAX_TITLE_CHARS),
  };
}

export async function writeConverted(
  dir: string,
  entry: FolderEntry,
  converted: ConvertedFile,
): Promise<void> {
  entry.notes = converted.notes;
  entry.kind = entry.origin === 'agent' ? 'written by Dorvane' : converted.kind;
  const { pieces, parts, chars } = renderEntry(entry, converted);
  const path = join(dir, entry.md);
  entry.mdHash = await replaceFile(path, pieces);
  await forgetIndex(path);
  entry.parts = parts;
  entry.chars = chars;
  entry.summary = summaryOf(beginningOf(pieces));
  entry.updated = Date.now();
  delete entry.error;
  if (entry.original === undefined) await noteSize(entry, path);
}

/** Enough of a text to find two telling lines in. */
function beginningOf(pieces: readonly string[]): string {
  let text = '';
  for (const piece of pieces) {
    if (text.length > SUMMARISED_CHARS) break;
    text += piece;
  }
  return text;
}

export async function noteSize(entry: FolderEntry, path: string): Promise<void> {
  const { size, mtimeMs } = await stat(path);
  Object.assign(entry, { size, mtimeMs });
}

export interface FileToImport {
  path: string;
  sub: string;
  origin: FolderOrigin;
  source: string;
  /** The file itself becomes the original, in place of a copy. */
  move?: boolean;
  /** A safe name for it, in place of its own. */
  base?: string;
}

const baseOf = ({ path, base }: FileToImport) => base ?? (nameFrom(basename(path, extname(path))) || 'File');

/** Keeps a copy among the originals, and gives its relative path. */
export async function keepOriginal(folder: Folder, file: FileToImport): Promise<string> {
  const { path, sub, move } = file;
  const original = freePath(folder, inSub(inSub(sub, ORIGINALS), baseOf(file) + lower(extname(path))));
  const kept = join(folder.path, original);
  await mkdir(dirname(kept), { recursive: true });
  await (move ? movePath(path, kept) : copyFile(path, kept));
  return original;
}

/**
 * Converts an item's original and writes its file. What cannot be converted stays, with the reason.
 * `takeTitle` names the item by what the document calls itself.
 */
export async function convertOriginal(
  folder: Folder,
  entry: FolderEntry,
  original: string,
  { takeTitle = false } = {},
): Promise<void> {
  try {
    const converted = await convertFile(join(folder.path, original));
    if (takeTitle && converted.title) entry.title = cutText(converted.title, MAX_TITLE_CHARS);
    await writeConverted(folder.path, entry, converted);
  } catch (error) {
    entry.error = sentenceOf(error) || said('it could not be read');
  }
}

/** Enters the item in the folder. The caller saves it. */
export async function importFile(folder: Folder, file: FileToImport): Promise<AddOutcome> {
  const { path, sub, origin, source, move } = file;
  if (!(await stat(path)).isFile())
    throw new SaidError(said('{name} is not a file', { name: basename(path) }));
  const sha256 = await hashFile(path);
  const same = await findSame(folder, sub, sha256);
  if (same) {
    // A download lies in a scratch folder. Anything else is the user's, and never deleted for good.
    if (move && origin !== 'link') await platform().shell.trash(path);
    return { entry: same, duplicate: true };
  }
  const original = await keepOriginal(folder, file);
  const base = baseOf(file);
  const entry = newEntry(folder, {
    title: base,
    kind: lower(extname(path)).slice(1) || 'file',
    origin,
    source,
    sub,
    md: freeItemFile(folder, sub, base),
    original,
    sha256,
  });
  await noteSize(entry, join(folder.path, original));
  await convertOriginal(folder, entry, original, { takeTitle: origin !== 'file' });
  folder.entries.push(entry);
  return { entry, duplicate: false };
}
