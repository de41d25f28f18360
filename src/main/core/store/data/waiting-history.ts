// Dictations that left a full history before the index had taken them. They wait here for an index that cannot run now.
import { asList, isRecord } from '../../../../shared/basics/records.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { holdsList, KeptState } from '../kept-state.ts';

/** The index takes them in turn with what is new. */
const AT_A_TIME = 500;

interface Waiting {
  entries: TranscriptEntry[];
}

const kept = new KeptState<Waiting>(
  'history-waiting.json',
  (stored) => ({
    entries: asList(isRecord(stored) ? stored.entries : []).filter((entry): entry is TranscriptEntry =>
      isRecord(entry),
    ),
  }),
  { accepts: holdsList('entries'), rows: 'entries', indent: 1 },
);

/** Newest first. */
export function waitingHistory(): readonly TranscriptEntry[] {
  return orElse(() => kept.current.entries, []);
}

export function keepWaiting(entries: readonly TranscriptEntry[]): void {
  if (entries.length > 0) kept.note((before) => ({ entries: [...entries, ...before.entries] }));
}

/** Lets go of those that have arrived, and gives some that still have to. */
export function nextWaiting(isArchived: (id: string) => boolean): TranscriptEntry[] {
  const waiting = waitingHistory();
  const left = waiting.filter(({ id }) => !isArchived(id));
  if (left.length === 0 && waiting.length > 0) kept.remove();
  else if (left.length < waiting.length)
    kept.note(({ entries }) => ({ entries: entries.filter(({ id }) => !isArchived(id)) }));
  return left.slice(0, AT_A_TIME);
}
