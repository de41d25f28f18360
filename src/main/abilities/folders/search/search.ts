// Answers a question from the folders with cited snippets, and says how well they cover it.
import type { FolderSearchResult, FolderSnippet } from '../../../../shared/folders/folder.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { groundingOf, notSupportedNote, partialNote } from '../../../agent/memory/facts/policy.ts';
import type { PagedDocument } from '../../documents/corpus/corpus-from-pages.ts';
import { readChunkText } from '../../files/chunk-index/file-index.ts';
import { searchFiles, type FileHit } from '../../files/chunk-index/query.ts';
import { questionTerms } from '../../files/chunk-index/words.ts';
import { getFolder, listFolders, type Folder } from '../store/folders.ts';
import type { FolderEntry } from '../store/manifest.ts';
import { isWithinSub, safeSub } from '../store/names.ts';
import { currentParts, entryPath, readParts } from '../store/read-part.ts';
import { bestWindow, clean, segmentsOf } from './windows.ts';

const USUAL_LIMIT = 6;
const MAX_LIMIT = 12;
const TITLE_BOOST = 3;
const SAME_TEXT_CHARS = 80;
const SHOWN_WHEN_UNSUPPORTED = 2;

interface Item {
  folder: Folder;
  entry: FolderEntry;
  path: string;
}

export interface SearchOptions {
  /** The ids of the folders to search; without it, all of them. */
  folders?: readonly string[];
  limit?: number;
  /** Only items in or below this sub-folder. */
  sub?: string;
}

const readable = (folder: Folder): Item[] =>
  folder.entries
    .filter(({ error }) => !error)
    .map((entry) => ({ folder, entry, path: entryPath(folder.path, entry) }));

async function snippetOf({ folder, entry, path }: Item, hit: FileHit, terms: readonly string[]) {
  const text = await readChunkText(path, hit.chunk).catch(() => '');
  const parts = await currentParts(folder.path, entry).catch(() => entry.parts);
  const windows = segmentsOf(text, hit.chunk.firstLine, parts)
    .map(({ part, text: own }) => ({ part, window: bestWindow(own, terms) }))
    .map(({ part, window }) => ({ part, text: clean(window.text), score: window.score }))
    .filter((window) => window.text);
  const best = windows.reduce<(typeof windows)[number] | undefined>(
    (kept, window) => (kept && kept.score >= window.score ? kept : window),
    undefined,
  );
  if (!best) return null;
  const { label = said('part {n}', { n: best.part }), via } = parts[best.part - 1] ?? {};
  const hay = searchForm(`${best.text}\n${entry.title}`);
  const words = new Set(questionTerms(hay));
  return {
    folder: folder.id,
    folderName: folder.name,
    id: entry.id,
    title: entry.title,
    part: best.part,
    label,
    cite: `[${entry.id} p${best.part}]`,
    text: best.text,
    score: hit.score,
    matched: terms.filter((term) => words.has(term) || hay.includes(term)),
    ...(via && { via }),
    path,
  } satisfies FolderSnippet;
}

function isRepeated(snippet: FolderSnippet, earlier: readonly FolderSnippet[]): boolean {
  const beginning = (text: string) => text.slice(0, SAME_TEXT_CHARS);
  return earlier.some(
    ({ folder, id, part, text }) =>
      folder === snippet.folder &&
      id === snippet.id &&
      part === snippet.part &&
      beginning(text) === beginning(snippet.text),
  );
}

export async function searchKnowledge(
  query: string,
  { folders: wanted, limit = USUAL_LIMIT, sub = '' }: SearchOptions = {},
): Promise<FolderSearchResult> {
  const most = clamp(limit || USUAL_LIMIT, 1, MAX_LIMIT);
  const ids = wanted ?? (await listFolders()).map(({ id }) => id);
  const folders = await Promise.all(ids.map(getFolder));
  const within = searchForm(safeSub(sub));
  const items = new Map(
    folders
      .flatMap(readable)
      // The user's own directories can have names that a safe name is shorter than.
      .filter(({ entry }) => !within || isWithinSub(searchForm(safeSub(entry.sub)), within))
      .map((item) => [item.path, item]),
  );
  const terms = questionTerms(query);
  const snippets: FolderSnippet[] = [];
  if (items.size > 0 && query.trim()) {
    const boost = (path: string) => {
      const title = searchForm(items.get(path)?.entry.title ?? '');
      return TITLE_BOOST * terms.filter((term) => title.includes(term)).length;
    };
    const { hits } = await searchFiles([...items.keys()], query, { limit: 2 * most, boost });
    for (const hit of hits) {
      const item = items.get(hit.path);
      const snippet = item && (await snippetOf(item, hit, terms));
      if (snippet && !isRepeated(snippet, snippets)) snippets.push(snippet);
      if (snippets.length === most) break;
    }
  }
  // To name the folder in a question about it asks for nothing.
  const [only] = folders;
  const ignored = only && folders.length === 1 ? questionTerms(`${only.name} ${only.id}`) : [];
  return {
    snippets,
    grounding: groundingOf(terms, snippets, ignored),
    folders: folders.map(({ name }) => name),
    files: items.size,
  };
}

/** For the agent. `scope` says what was searched, such as "the folders". */
export function describeSearch(
  { snippets, grounding, files }: FolderSearchResult,
  query: string,
  scope: string,
): string {
  if (files === 0)
    return `${scope} has no readable files yet. Add files to it first (folders.add), or ask the person for them.`;
  const isUnsupported = grounding.level === 'none';
  const shown = isUnsupported ? snippets.slice(0, SHOWN_WHEN_UNSUPPORTED) : snippets;
  const opening = isUnsupported
    ? [
        notSupportedNote(scope, grounding.missing),
        ...(shown.length > 0 ? ['', 'The nearest things it does hold, for context only:'] : []),
      ]
    : [
        `${counted(snippets.length, 'snippet')} from ${scope} for "${query}". Quote and cite them as written; a figure or clause that is not in a snippet is not in the documents.`,
      ];
  const found = shown.flatMap(({ cite, folderName, title, label, via, text }) => {
    return [
      '',
      // Each folder counts its own files.
      `${cite.replace('[', `[${folderName}, `)} ${title}, ${fillPlaceholders(label)}${via === 'ocr' ? ' (read from a scan)' : ''}:`,
      text,
    ];
  });
  // Documents may say the rest in other words than the question, so whether they answer it is the reader's to tell.
  const closing = grounding.level === 'partial' ? ['', partialNote(grounding.missing)] : [];
  return [...opening, ...found, ...closing].join('\n');
}

/** The whole text of a folder's readable items, to hold a draft to. */
export async function folderPages(id: string): Promise<PagedDocument[]> {
  const pages: PagedDocument[] = [];
  for (const { folder, entry, path } of readable(await getFolder(id))) {
    const parts = await readParts(folder.path, entry).catch(() => null);
    if (parts)
      pages.push({ id: entry.id, title: entry.title, path, pages: parts.map(({ text }) => clean(text)) });
  }
  return pages;
}
