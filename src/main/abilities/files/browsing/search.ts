// Finding files under a folder by their names. Nothing yet searches them by what they say.
import type { Dirent } from 'node:fs';
import { join } from 'node:path';
import { searchForm } from '../../../../shared/language/arabic.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { looksBinary, SNIFF_BYTES } from '../chunk-index/binary.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { measure, onVetted, turnedOff } from '../operation.ts';
import { entryFilter, type FileOpOptions } from '../../../core/files/guard.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { readEntries } from '../../../core/files/read-entries.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { entryMark } from './list.ts';

const BY_NAME = { depth: 6, skipped: /^(?:\$|node_modules$)/ };
const BY_CONTENT = { depth: 5, skipped: /^(?:\$|node_modules$|\.git$)/ };
const MAX_FILES_READ = 4000;
const MAX_BYTES_READ = 4 * 1024 * 1024;
const QUOTED_CHARS = 160;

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
    const wanted = searchForm(query.trim()).split('*').filter(Boolean);
    if (wanted.length === 0) return failed('nothing to search for');
    const hits: string[] = [];
    for await (const { path, entry } of walk(folder, BY_NAME, options)) {
      const name = searchForm(entry.name);
      if (!wanted.every((piece) => name.includes(piece))) continue;
      const inside = entry.isDirectory() ? await insideOf(path, options) : '';
      if (hits.push(`${entryMark(entry.isDirectory())}${path}${inside}`) >= limit) break;
    }
    if (hits.length === 0) return succeeded(`nothing under ${folder} matches "${query}"`);
    return succeeded([`${counted(hits.length, 'match', 'matches')} under ${folder}:`, ...hits].join('\n'));
  });
}

async function searchOneFile(
  path: string,
  size: number,
  wanted: string,
): Promise<{ binary?: true; hit?: string }> {
  if (looksBinary(await readRange(path, 0, SNIFF_BYTES))) return { binary: true };
  const lines = (await readRange(path, 0, Math.min(size, MAX_BYTES_READ))).toString().split(/\r?\n/);
  const index = lines.findIndex((line) => searchForm(line).includes(wanted));
  return index < 0 ? {} : { hit: `${path}:${index + 1}: ${lines[index]?.trim().slice(0, QUOTED_CHARS)}` };
}

/** @public Nothing calls it yet */
export async function searchContent(
  written: string,
  query: string,
  limit = 20,
  options?: FileOpOptions,
): Promise<ToolResult> {
  async function search(folder: string): Promise<ToolResult> {
    const wanted = searchForm(query.trim());
    if (!wanted) return failed('nothing to search for');
    const hits: string[] = [];
    let read = 0;
    let binaries = 0;
    for await (const { path } of walk(folder, BY_CONTENT, options)) {
      const stats = await measure(path);
      if (!stats?.isFile() || stats.size === 0) continue;
      const found = await searchOneFile(path, stats.size, wanted).catch(() => null);
      if (found?.binary) binaries++;
      if (found?.hit) hits.push(found.hit);
      if (++read >= MAX_FILES_READ || hits.length >= limit) break;
    }
    const skipped = binaries > 0 ? `\n(${counted(binaries, 'binary file')} skipped)` : '';
    if (hits.length === 0)
      return succeeded(`nothing under ${folder} contains "${query}" (${read} files read)${skipped}`);
    const contain = hits.length === 1 ? 'contains' : 'contain';
    const heading = `${counted(hits.length, 'file')} under ${folder} ${contain} "${query}" (${read} read)${skipped}:`;
    return succeeded([heading, ...hits].join('\n'));
  }
  return turnedOff('searching files by their contents', options) ?? onVetted(written, options, search);
}
