// Listing and searching the notes of a vault, and adding to one. It gives way between files, since a vault holds thousands.
import type { Dirent } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { searchFor, searchForm, type Search } from '../../../../shared/language/search.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { NOTE_EXTENSION, relativeName } from './paths.ts';

/** The most text that is written at once. */
export const MAX_NOTE_CHARS = 200_000;
const MAX_SEARCHED_BYTES = 4 * MAX_NOTE_CHARS;
const MAX_FILES_SCANNED = 5000;
const MAX_LINE_LENGTH = 200;
/** Files that are read side by side. */
const READ_AHEAD = 32;

const collator = lazy(() => new Intl.Collator());

export interface VaultNoteMatch {
  /** Relative to the vault, with slashes. */
  note: string;
  /** The first line that holds one of the words. Empty for a match by name. */
  line: string;
}

/** The paths of the notes below a folder, in order. Hidden entries and links are passed over. */
export async function walkNotes(vault: string, start = vault): Promise<string[]> {
  const notes: string[] = [];
  const folders = [start];
  const pace = pacer();
  for (let folder = folders.pop(); folder && notes.length < MAX_FILES_SCANNED; folder = folders.pop()) {
    const entries = await readEntries(folder).catch((): Dirent[] => []);
    for (const entry of entries) {
      if (entry.name.startsWith('.')) continue;
      if (entry.isDirectory()) folders.push(join(folder, entry.name));
      else if (entry.isFile() && NOTE_EXTENSION.test(entry.name)) notes.push(join(folder, entry.name));
    }
    await pace();
  }
  return notes.sort(collator().compare);
}

async function readNote(path: string): Promise<string | null> {
  try {
    return (await stat(path)).size > MAX_SEARCHED_BYTES ? null : await readFile(path, 'utf8');
  } catch {
    return null;
  }
}

function matchingLine(text: string, wanted: Search): string {
  const isMatch = (line: string) => wanted.countIn(searchForm(line)) > 0;
  return (text.split(/\r?\n/).find(isMatch) ?? '').trim().slice(0, MAX_LINE_LENGTH);
}

/** Notes whose name or text holds every word of the query, those by name first. */
export async function searchNotes(vault: string, query: string, limit = 20): Promise<VaultNoteMatch[]> {
  const wanted = searchFor(query);
  if (wanted.words.length === 0) return [];
  const byName: VaultNoteMatch[] = [];
  const byText: VaultNoteMatch[] = [];
  const pace = pacer();
  const paths = await walkNotes(vault);
  for (let at = 0; at < paths.length; at += READ_AHEAD) {
    const batch = paths.slice(at, at + READ_AHEAD).map((path) => {
      const note = relativeName(vault, path);
      const isNamed = wanted.isIn(searchForm(note));
      return { note, isNamed, reading: isNamed ? null : readNote(path) };
    });
    for (const { note, isNamed, reading } of batch) {
      const text = await reading;
      if (isNamed) byName.push({ note, line: '' });
      else if (text && wanted.isIn(searchForm(text))) {
        byText.push({ note, line: matchingLine(text, wanted) });
        if (byName.length + byText.length >= 3 * limit) return [...byName, ...byText].slice(0, limit);
      }
      await pace();
    }
  }
  return [...byName, ...byText].slice(0, limit);
}

/** The text with more at its end, in its own kind of line ends. */
export function appended(existing: string, addition: string): string {
  const lineEnd = existing.includes('\r\n') ? '\r\n' : '\n';
  const gap = existing === '' || existing.endsWith('\n') ? '' : lineEnd;
  return existing + gap + addition.replace(/\r?\n/g, () => lineEnd);
}
