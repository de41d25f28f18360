// Changes that were made to a stand-in while its file could not be read, carried over to what that file really holds.
import { asRecord, isFiniteNumber, isRecord } from '../../../shared/basics/records.ts';

/** Rows are told apart by their ids, anything else by what it says. */
function keyOf(row: unknown): string {
  const { id } = asRecord(row);
  return typeof id === 'string' ? id : JSON.stringify(row);
}

function rebaseList(before: readonly unknown[], after: readonly unknown[], actual: readonly unknown[]) {
  const old = new Map(before.map((row) => [keyOf(row), row]));
  const now = new Map(after.map((row) => [keyOf(row), row]));
  const known = new Set(actual.map(keyOf));
  // Lists are newest first.
  const added = after.filter((row) => !old.has(keyOf(row)) && !known.has(keyOf(row)));
  const kept = actual.filter((row) => now.has(keyOf(row)) || !old.has(keyOf(row)));
  return [...added, ...kept.map((row) => rebase(old.get(keyOf(row)), now.get(keyOf(row)) ?? row, row))];
}

/** `actual` with whatever differs between `before` and `after`. */
export function rebase(before: unknown, after: unknown, actual: unknown): unknown {
  if (Array.isArray(after) && Array.isArray(actual))
    return rebaseList(Array.isArray(before) ? before : [], after, actual);
  if (isRecord(after) && isRecord(actual)) {
    const old = asRecord(before);
    const keys = Object.keys({ ...actual, ...after });
    return Object.fromEntries(keys.map((key) => [key, rebase(old[key], after[key], actual[key])]));
  }
  if (isFiniteNumber(before) && isFiniteNumber(after) && isFiniteNumber(actual))
    return actual + after - before;
  return JSON.stringify(before) === JSON.stringify(after) ? actual : after;
}
