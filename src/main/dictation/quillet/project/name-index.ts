// The file names of a project: one walk that honours its ignore files, kept and rebuilt in the background.
import type { Dirent } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { MINUTE_MS, within } from '../../../../shared/basics/time.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { type IgnoreRule, isIgnored, parseGitignore } from './gitignore.ts';
import { entryFor, type NameEntry } from './name-entry.ts';
import { readEntries } from '../../../core/files/read-entries.ts';

const MAX_FILES = 20_000;
const MAX_DEPTH = 14;
export const BUILD_BUDGET_MS = 2500;
const INDEX_TTL_MS = 3 * MINUTE_MS;
/** One huge folder must not hold up a dictation. */
const ENTRIES_PER_TURN = 500;

const IGNORE_FILE = '.gitignore';
const NEVER_INDEXED = [IGNORE_FILE, '.DS_Store'];
const NEVER_ENTERED = wordSet(
  `node_modules bower_components jspm_packages vendor dist build out coverage target bin obj __pycache__
   venv env site-packages pods deriveddata tmp temp logs`,
);

export interface NameIndex {
  root: string;
  /** Breadth first, so a partial index holds the files nearest the root. */
  entries: NameEntry[];
  builtAt: number;
  partial: boolean;
  ms: number;
}

export interface IndexOptions {
  now?: () => number;
  maxFiles?: number;
  maxDepth?: number;
  budgetMs?: number;
}

interface Folder {
  /** From the root: empty, or ending in a slash. */
  prefix: string;
  depth: number;
  /** The ignore files above it. */
  scopes: readonly { prefix: string; rules: IgnoreRule[] }[];
}

const collator = lazy(() => new Intl.Collator());
const indexes = new Map<string, NameIndex>();
const builds = new Map<string, Promise<NameIndex>>();

async function readFolder(
  root: string,
  { prefix, scopes }: Folder,
): Promise<{ children: Dirent[]; scopes: Folder['scopes'] }> {
  const children = await readEntries(path.join(root, prefix)).catch(() => []);
  await nextTurn();
  children.sort((first, second) => collator().compare(first.name, second.name));
  if (!children.some(({ name }) => name === IGNORE_FILE)) return { children, scopes };
  const rules = parseGitignore(await readFile(path.join(root, prefix, IGNORE_FILE), 'utf8').catch(() => ''));
  return { children, scopes: [...scopes, { prefix, rules }] };
}

function isWanted(child: Dirent, relative: string, scopes: Folder['scopes']): boolean {
  const { name } = child;
  const isFolder = child.isDirectory();
  if (isFolder && (name.startsWith('.') || NEVER_ENTERED.has(name.toLowerCase()))) return false;
  if (!isFolder && (!child.isFile() || NEVER_INDEXED.includes(name))) return false;
  return !scopes.some(({ prefix, rules }) => isIgnored(rules, relative.slice(prefix.length), isFolder));
}

export async function buildNameIndex(root: string, options: IndexOptions = {}): Promise<NameIndex> {
  const { now = Date.now, maxFiles = MAX_FILES, maxDepth = MAX_DEPTH, budgetMs = BUILD_BUDGET_MS } = options;
  const startedAt = now();
  const entries: NameEntry[] = [];
  const queue: Folder[] = [{ prefix: '', depth: 0, scopes: [] }];
  const finished = (partial: boolean) => ({ root, entries, partial, builtAt: now(), ms: now() - startedAt });
  let tooDeep = false;

  for (const folder of queue) {
    if (now() - startedAt > budgetMs) return finished(true);
    const { children, scopes } = await readFolder(root, folder);
    for (const [index, child] of children.entries()) {
      if ((index + 1) % ENTRIES_PER_TURN === 0) await nextTurn();
      const relative = folder.prefix + child.name;
      if (!isWanted(child, relative, scopes)) continue;
      if (child.isFile()) entries.push(entryFor(relative));
      else if (folder.depth < maxDepth)
        queue.push({ prefix: `${relative}/`, depth: folder.depth + 1, scopes });
      else tooDeep = true;
      if (entries.length >= maxFiles) return finished(true);
    }
  }
  return finished(tooDeep);
}

function cacheKey(root: string): string {
  return path.resolve(root).toLowerCase();
}

/** Starts a build, or joins the one that is running. */
function refreshNameIndex(root: string, options: IndexOptions): Promise<NameIndex> {
  const key = cacheKey(root);
  const build =
    builds.get(key) ??
    buildNameIndex(root, options)
      .then((index) => {
        indexes.set(key, index);
        return index;
      })
      .finally(() => builds.delete(key));
  builds.set(key, build);
  return build;
}

/** An old index is served while it is rebuilt. Null when the first one is not ready within `waitMs`. */
export async function nameIndexFor(
  root: string,
  waitMs: number,
  options: IndexOptions = {},
): Promise<NameIndex | null> {
  const { now = Date.now } = options;
  const cached = indexes.get(cacheKey(root));
  if (cached && now() - cached.builtAt <= INDEX_TTL_MS) return cached;
  const build = refreshNameIndex(root, options).catch(() => null);
  return cached ?? (waitMs > 0 ? within(waitMs, build, null) : null);
}
