// A folder's documents as numbered sources with numbered pages, so that a statement can cite "[S1 p4]".
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { entryFilter, isPrivate, refuse } from '../../../core/files/guard.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { canExtract, extractText } from '../extract.ts';
import { oldFormat } from '../formats/old-formats.ts';

const MAX_SOURCES = 200;
const MAX_DEPTH = 4;
const MAX_CHARS_PER_SOURCE = 4_000_000;
const MAX_BYTES_PER_CHAR = 3;
const PAGE_CHARS = 3000;
const PLAIN = wordSet('.txt .md .markdown .csv .json .log .xml .yml .yaml .tsv');

/** Earlier versions left the text of what they read there. */
const SOURCES_FOLDER = '_dorvane-sources';

export interface CorpusSource {
  /** "S1", "S2" and so on. */
  id: string;
  path: string;
  name: string;
  kind: string;
  pages: string[];
  /** They are the document's own pages, not pieces of a long text. */
  paged?: boolean;
  chars: number;
  /** Why it has no text. */
  empty?: string;
}

interface SkippedFile {
  name: string;
  why: string;
}

export interface Corpus {
  folder: string;
  sources: CorpusSource[];
  skipped: SkippedFile[];
}

export interface SourceNumbers {
  /** By path. */
  known: ReadonlyMap<string, string>;
  /** That of the first file that has none. */
  next: number;
}

/** Whole paragraphs, so a long one is a page by itself. */
function splitIntoPages(text: string): string[] {
  if (text.length <= PAGE_CHARS) return [text];
  const pages = [''];
  for (const paragraph of text.split(/(?:\r?\n){2,}/)) {
    const open = pages.pop() ?? '';
    if (open && open.length + paragraph.length > PAGE_CHARS) pages.push(open, paragraph);
    else pages.push(open ? `${open}\n\n${paragraph}` : paragraph);
  }
  return pages;
}

/** Files that are off limits are not even named. Folders that are too deep to look into are added to `unread`. */
async function filesIn(folder: string, levelsLeft: number, unread: string[]): Promise<string[]> {
  const entries = (await readEntries(folder)).filter(entryFilter(folder));
  const files: string[][] = [];
  for (const entry of entries.sort((first, second) => first.name.localeCompare(second.name))) {
    const path = join(folder, entry.name);
    if (entry.name.startsWith('.') || entry.name === SOURCES_FOLDER) continue;
    if (!entry.isDirectory()) files.push(entry.name.startsWith('~$') ? [] : [path]);
    else if (levelsLeft > 0) files.push(await filesIn(path, levelsLeft - 1, unread));
    else unread.push(path);
  }
  return files.flat();
}

/** Throws why the file is skipped. */
async function readSource(path: string): Promise<Omit<CorpusSource, 'id' | 'path' | 'name'>> {
  const extension = extname(path).toLowerCase();
  if (!canExtract(path) && !PLAIN.has(extension))
    throw new Error(oldFormat(path) || `${extension || 'no extension'} is not a document`);
  const stats = await stat(path);
  if (!stats.isFile()) throw new Error('not an ordinary file');
  if (isPrivate(path)) throw new Error('it may hold passwords; files.read asks the person about it first');
  if (PLAIN.has(extension)) {
    const bytes = await readRange(path, 0, Math.min(stats.size, MAX_CHARS_PER_SOURCE * MAX_BYTES_PER_CHAR));
    const text = decodeText(bytes).slice(0, MAX_CHARS_PER_SOURCE);
    return { kind: extension.slice(1), pages: splitIntoPages(text), chars: text.length };
  }
  const extracted = await extractText(path);
  if (!extracted) throw new Error('not a format this can read');
  const { kind, text, empty } = extracted;
  const pages = extracted.pages?.length ? extracted.pages : splitIntoPages(text);
  return {
    kind,
    pages: pages.map((page) => page.slice(0, MAX_CHARS_PER_SOURCE)),
    ...(extracted.pages?.length && { paged: true }),
    chars: text.length,
    ...(empty && { empty: fillPlaceholders(empty) }),
  };
}

/** Fails only when the folder is off limits or cannot be listed. */
export async function buildCorpus(
  folder: string,
  {
    recursive,
    numbers: { known, next } = { known: new Map(), next: 1 },
  }: { recursive?: unknown; numbers?: SourceNumbers } = {},
): Promise<Corpus> {
  const refusal = refuse(folder);
  if (refusal) throw new Error(refusal);
  const isDeep = recursive === true;
  const unread: string[] = [];
  const files = await filesIn(folder, isDeep ? MAX_DEPTH : 0, unread);
  const sources: CorpusSource[] = [];
  let free = next;
  const skipped: SkippedFile[] = [];
  if (unread.length > 0) {
    skipped.push({
      name: `${counted(unread.length, 'folder')} inside`,
      why: isDeep
        ? `more than ${MAX_DEPTH} levels down`
        : 'not looked into; "recursive": true reads them too',
    });
  }
  for (const path of files.slice(0, MAX_SOURCES)) {
    const name = basename(path);
    try {
      const source = await readSource(path);
      sources.push({ id: known.get(path) ?? `S${free++}`, path, name, ...source });
    } catch (error) {
      skipped.push({ name, why: errorMessage(error) });
    }
  }
  if (files.length > MAX_SOURCES) {
    skipped.push({
      name: `${files.length - MAX_SOURCES} more files`,
      why: `only the first ${MAX_SOURCES} were read`,
    });
  }
  return { folder, sources, skipped };
}
