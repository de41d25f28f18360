// Finding files under a folder by their names, or by what they say.
import type { Dirent, Stats } from 'node:fs';
import { basename, join } from 'node:path';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { canExtract } from '../../documents/extract.ts';
import { storedText } from '../../documents/materialise.ts';
import { looksBinary, SNIFF_BYTES } from '../chunk-index/binary.ts';
import { indexCacheDir } from '../chunk-index/cache.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { measure, onVetted, turnedOff } from '../operation.ts';
import { entryFilter, isPrivate, refuse, type FileOpOptions } from '../../../core/files/guard.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { entryMark } from './list.ts';

const BY_NAME = { depth: 6, skipped: /^(?:\$|node_modules$)/ };
const BY_CONTENT = { depth: 5, skipped: /^(?:\$|node_modules$|\.git$)/ };
const MAX_FILES_READ = 4000;
const MAX_BYTES_READ = 4 * 1024 * 1024;
const QUOTED_CHARS = 160;
const LONGEST_SEARCH_MS = 40 * SECOND_MS;
const UNREAD_NAMED = 5;

/** Programs keep their own files there. Whoever wants those names the folder. */
const OF_PROGRAMS = /^(?:appdata$|\.)/i;

/** The user's own files come first. */
function usersFirst(entries: readonly Dirent[]): Dirent[] {
  return entries.toSorted(
    (first, second) => Number(OF_PROGRAMS.test(first.name)) - Number(OF_PROGRAMS.test(second.name)),
  );
}

/** Dorvane's own folder is no place for the user's files, unless it is what they search. */
function isOwnFolder(path: string, searched: string): boolean {
  return isInside(dataPath(), path) && !isInside(dataPath(), searched);
}

/** Depth first. Links are named but not entered, and a folder that cannot be read is passed over. */
async function* walk(
  folder: string,
  rules: { depth: number; skipped: RegExp },
  options?: FileOpOptions,
): AsyncGenerator<{ path: string; entry: Dirent }> {
  const isAllowed = entryFilter(folder, options);
  for (const entry of usersFirst(await readEntries(folder).catch(() => []))) {
    const path = join(folder, entry.name);
    if (rules.skipped.test(entry.name) || isOwnFolder(path, folder) || !isAllowed(entry)) continue;
    yield { path, entry };
    if (entry.isDirectory() && rules.depth > 0)
      yield* walk(path, { ...rules, depth: rules.depth - 1 }, options);
  }
}

const INSIDE_SHOWN = 8;

/** What lies in a folder that was found is as likely wanted, whatever its files are called. */
async function insideOf(folder: string, options?: FileOpOptions): Promise<string> {
  const entries = (await readEntries(folder).catch(() => [])).filter(entryFilter(folder, options));
  if (entries.length === 0) return '';
  const names = entries.slice(0, INSIDE_SHOWN).map(({ name }) => name);
  const more = entries.length - names.length;
  return `  (in it: ${names.join(', ')}${more > 0 ? ` and ${more} more` : ''})`;
}

export function searchFiles(
  written: string,
  query: string,
  limit = 40,
  options?: FileOpOptions,
): Promise<ToolResult> {
  return onVetted(written, options, async (folder) => {
    // Asked for plain text, models write "*.pdf" all the same.
    const wanted = searchFor(query.replaceAll('*', ' '));
    if (wanted.words.length === 0) return failed('nothing to search for');
    const hits: string[] = [];
    for await (const { path, entry } of walk(folder, BY_NAME, options)) {
      if (!wanted.isIn(searchForm(entry.name))) continue;
      const inside = entry.isDirectory() ? await insideOf(path, options) : '';
      if (hits.push(`${entryMark(entry.isDirectory())}${path}${inside}`) >= limit) break;
    }
    if (hits.length === 0) return succeeded(`nothing under ${folder} matches "${query}"`);
    return succeeded([`${counted(hits.length, 'match', 'matches')} under ${folder}:`, ...hits].join('\n'));
  });
}

/** A page is text as it stands, though it can be converted. */
const PAGE = /\.x?html?$/i;

type Searched = { hit?: string } | 'unread' | 'binary' | 'withheld';

async function searchOneFile(
  path: string,
  stats: Stats,
  wanted: string,
  options?: FileOpOptions,
): Promise<Searched> {
  const converted = storedText(path, stats, options?.cacheDir ?? indexCacheDir());
  if (!converted && canExtract(path) && !PAGE.test(path)) return 'unread';
  const file = converted ?? path;
  if (looksBinary(await readRange(file, 0, SNIFF_BYTES))) return 'binary';
  const lines = (await readRange(file, 0, MAX_BYTES_READ)).toString().split(/\r?\n/);
  const index = lines.findIndex((line) => searchForm(line).includes(wanted));
  if (index < 0) return {};
  // Its line is shown, which is asked about or refused where the file is read.
  if (refuse(path, options) || isPrivate(path)) return 'withheld';
  const place = converted ? path : `${path}:${index + 1}`;
  return { hit: `${place}: ${lines[index]?.trim().slice(0, QUOTED_CHARS)}` };
}

/** Files whose text contains a phrase. Word files, PDFs and the like are searched where their text is stored from a reading. */
export async function searchContent(
  written: string,
  query: string,
  limit = 20,
  options?: FileOpOptions,
): Promise<ToolResult> {
  async function search(folder: string): Promise<ToolResult> {
    const wanted = searchForm(query);
    if (!wanted) return failed('nothing to search for');
    const hits: string[] = [];
    const unread: string[] = [];
    const count = { read: 0, binary: 0, withheld: 0 };
    const end = performance.now() + LONGEST_SEARCH_MS;
    let isWhole = true;
    for await (const { path } of walk(folder, BY_CONTENT, options)) {
      const stats = await measure(path);
      if (!stats?.isFile() || stats.size === 0) continue;
      isWhole = hits.length < limit && count.read < MAX_FILES_READ && performance.now() < end;
      if (!isWhole) break;
      const found = await searchOneFile(path, stats, wanted, options).catch(() => 'withheld' as const);
      if (found === 'unread') unread.push(basename(path));
      else count[typeof found === 'string' ? found : 'read']++;
      if (typeof found === 'object' && found.hit) hits.push(found.hit);
    }
    const named = unread.slice(0, UNREAD_NAMED).join(', ') + (unread.length > UNREAD_NAMED ? ', …' : '');
    const missing = [
      unread.length > 0 &&
        `${counted(unread.length, 'document')} that nobody has read here yet (${named}): files.find searches one`,
      count.binary > 0 && `${counted(count.binary, 'file')} without text`,
      count.withheld > 0 && `${counted(count.withheld, 'file')} that cannot be shown`,
      !isWhole && 'whatever comes after these: name a nearer folder, or a higher "limit"',
    ].filter(Boolean);
    const heading =
      hits.length === 0
        ? `nothing under ${folder} contains "${query}" (${counted(count.read, 'file')} read)`
        : `${counted(hits.length, 'file')} of ${count.read} under ${folder} with "${query}":`;
    const rest = missing.length > 0 ? [`Not searched: ${missing.join('; ')}.`] : [];
    return succeeded([heading, ...hits, ...rest].join('\n'));
  }
  return turnedOff('searching files by their contents', options) ?? onVetted(written, options, search);
}
