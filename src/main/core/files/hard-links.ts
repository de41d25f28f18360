// A hard link is the same file under another name, and nothing in its path tells.
import { type BigIntStats, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

/** What the guard closes lies a few folders deep, and in small ones. */
const MAX_FILES = 5000;
/** So that one look at the guarded files serves a search through many. */
const REMEMBERED_MS = 2000;

/** By place, the files there that have another name somewhere. */
let linked = { at: 0, byPlace: new Map<string, ReadonlySet<string>>() };

const idOf = ({ dev, ino }: BigIntStats) => `${dev}:${ino}`;

function statsOf(path: string): BigIntStats | undefined {
  try {
    return statSync(path, { bigint: true });
  } catch {
    return undefined;
  }
}

function filesIn(path: string): string[] {
  try {
    const entries = readdirSync(path, { withFileTypes: true, recursive: true }).slice(0, MAX_FILES);
    return entries.flatMap((entry) => (entry.isFile() ? join(entry.parentPath, entry.name) : []));
  } catch {
    return [path];
  }
}

function linkedBelow(place: string): ReadonlySet<string> {
  if (Date.now() - linked.at > REMEMBERED_MS) linked = { at: Date.now(), byPlace: new Map() };
  const known = linked.byPlace.get(place);
  if (known) return known;
  const ids = filesIn(place).flatMap((path) => {
    const stats = statsOf(path);
    return stats && stats.nlink > 1n ? idOf(stats) : [];
  });
  const found = new Set(ids);
  linked.byPlace.set(place, found);
  return found;
}

/** Whether a file is one of those that lie at or below these places, under another name. */
export function isOtherNameOf(path: string, places: () => readonly string[]): boolean {
  const stats = statsOf(path);
  if (!stats?.isFile() || stats.nlink < 2n) return false;
  return places().some((place) => linkedBelow(place).has(idOf(stats)));
}
