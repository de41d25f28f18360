// Nothing calls it yet: a simpler way to keep businesses apart, by their names alone, and an overview of what belongs
// to which.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { MemoryIndex } from '../sections/index-entries.ts';
import { findVentures, foldName, ownerFinder, phraseTest, ventureTest, type Venture } from './ventures.ts';

const NAMED_POINTS = 3;
const PERSON_POINTS = 2;

const NO_SCOPE = { venture: null, excluded: new Set<string>() };

/**
 * The business that a task is about, and the sections of all others.
 * @public Nothing calls it yet
 */
export function ventureScope(
  index: MemoryIndex,
  task: string,
  file: UnknownRecord,
): { venture: Venture | null; excluded: ReadonlySet<string> } {
  const ventures = findVentures(index, file);
  if (ventures.length < 2 || !task.trim()) return NO_SCOPE;
  const folded = foldName(task);
  const ownerOf = ownerFinder(ventures);
  const sections = Object.values(index.entries).map((entry) => ({ entry, owner: ownerOf(entry) }));
  const people = sections.filter(
    ({ entry }) => entry.category === 'people' && phraseTest(entry.title)(folded),
  );
  const [best, second] = ventures
    .map((venture) => {
      const named = ventureTest(venture)(folded) ? NAMED_POINTS : 0;
      const own = people.filter(({ owner }) => owner === venture.id).length;
      return { venture, points: named + own * PERSON_POINTS };
    })
    .toSorted((one, other) => other.points - one.points);
  if (!best || best.points === 0 || best.points === second?.points) return NO_SCOPE;
  const others = new Set(ventures.map(({ id }) => id).filter((id) => id !== best.venture.id));
  const excluded = sections.filter(({ owner }) => owner !== null && others.has(owner));
  return { venture: best.venture, excluded: new Set(excluded.map(({ entry }) => entry.section)) };
}

/**
 * The titles of the sections by life.
 * @public Nothing calls it yet
 */
export function ventureMap(index: MemoryIndex, file: UnknownRecord): Record<string, string[]> {
  const ventures = findVentures(index, file);
  const ownerOf = ownerFinder(ventures);
  const titles = Map.groupBy(Object.values(index.entries), (entry) => ownerOf(entry) ?? 'shared');
  const titlesOf = (life: string) => (titles.get(life) ?? []).map(({ title }) => title);
  return {
    personal: titlesOf('personal'),
    shared: titlesOf('shared'),
    ...Object.fromEntries(ventures.map(({ id, name }) => [name, titlesOf(id)])),
  };
}
