// One local day of usage: what it shows was used, how several sources merge, and its form on the wire.
import { COUNT_FIELDS, emptyCounts, FEATURE_XP, readCounts, type Counts } from './counts.ts';
import { byDay, isDay } from './days.ts';

const PLAY_FEATURES: readonly string[] = [...FEATURE_XP.keys()];
const FIRST_FEATURES: readonly string[] = ['dictation', 'agent', ...PLAY_FEATURES];

export interface DayCounts extends Counts {
  day: string;
  /** The day counts for the streak. */
  active: boolean;
}

/** The day, 1 or 0 for `active`, the count fields in their order, and the features when there are any. */
export type PackedDay = (string | number | Counts['features'])[];

/** Words, saved time and XP alone never make a day used. */
export function hasUse({ dictations, agent, features }: Counts): boolean {
  return dictations > 0 || agent > 0 || Object.values(features).some((uses) => uses > 0);
}

export function usesOf({ dictations, agent, features }: Counts, kind: string): number {
  return kind === 'dictation' ? dictations : kind === 'agent' ? agent : (features[kind] ?? 0);
}

export function usedKinds(counts: Counts): string[] {
  return FIRST_FEATURES.filter((kind) => usesOf(counts, kind) > 0);
}

/** A day that is known to have been used, though not for what. */
export function bareActiveDay(day: string): DayCounts {
  return { day, active: true, ...emptyCounts() };
}

function maxCounts(first: Counts, second: Counts): Counts {
  const counts = emptyCounts();
  for (const field of COUNT_FIELDS) counts[field] = Math.max(first[field], second[field]);
  counts.features = { ...first.features };
  for (const [name, uses] of Object.entries(second.features))
    counts.features[name] = Math.max(uses, counts.features[name] ?? 0);
  return counts;
}

/** One row for each day, in order. Several sources see the same use, so rows merge by maximum and never add up. */
export function mergeDays(...lists: (readonly DayCounts[])[]): DayCounts[] {
  const merged = new Map<string, DayCounts>();
  for (const list of lists) {
    for (const row of list) {
      const held = merged.get(row.day);
      if (!held && !isDay(row.day)) continue;
      const active = held?.active || row.active || hasUse(row);
      const counts = readCounts(row);
      merged.set(row.day, { day: row.day, active, ...(held ? maxCounts(held, counts) : counts) });
    }
  }
  return [...merged.values()].sort(byDay);
}

/** The earliest day on which each kind was used. */
export function firstUses(days: readonly DayCounts[]): Record<string, string> {
  const firsts: Record<string, string> = {};
  for (const row of days) {
    for (const kind of usedKinds(row)) {
      const known = firsts[kind];
      if (!known || row.day < known) firsts[kind] = row.day;
    }
  }
  return firsts;
}

export function packDay(row: DayCounts): PackedDay {
  const packed = [row.day, Number(row.active), ...COUNT_FIELDS.map((field) => row[field])];
  return Object.keys(row.features).length > 0 ? [...packed, row.features] : packed;
}

export function unpackDay(packed: unknown): DayCounts | null {
  if (!Array.isArray(packed)) return null;
  const [day, active, dictations, words, savedMs, agent, agentDone, xp, features]: unknown[] = packed;
  if (!isDay(day)) return null;
  const counts = readCounts({ dictations, words, savedMs, agent, agentDone, xp, features });
  return { day, active: Boolean(active), ...counts };
}
