// What an app reports of itself: a flat map of texts.
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { AppState } from './integration.ts';

/** Entries without a value are left out, and so are lists and objects. */
export function readAppState(state: unknown): AppState {
  const entries = Object.entries(asRecord(state)).filter(
    ([, value]) => value !== null && value !== undefined && typeof value !== 'object',
  );
  return Object.fromEntries(entries.map(([key, value]) => [key, String(value)]));
}

/** The state in a command's answer, which may hold it or be it. Null when it has no entries. */
export function stateInAnswer(answer: unknown): AppState | null {
  const { state }: UnknownRecord = asRecord(answer);
  const read = readAppState(typeof state === 'object' && state ? state : answer);
  return Object.keys(read).length > 0 ? read : null;
}

export function describeState(state: AppState): string {
  const entries = Object.entries(state).map(([key, value]) => `${key}=${value}`);
  return entries.join('  ') || 'it did not report any state';
}
