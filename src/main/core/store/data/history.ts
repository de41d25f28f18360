// The transcript history: newest first, of bounded length, with totals kept for what leaves it.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { localDayKey } from '../../../../shared/basics/time.ts';
import type { AppData } from '../../../../shared/data/app-data.ts';
import {
  countsTowardWpm,
  type RetiredTotals,
  type TranscriptEntry,
} from '../../../../shared/data/transcript.ts';
import { logger } from '../../log/logger.ts';
import { readData, writeData } from './data-file.ts';
import { retiredTotalsOf } from './data-form.ts';
import { isIncognito } from '../incognito.ts';
import { keepWaiting, nextWaiting } from './waiting-history.ts';

const log = logger('history');

export const HISTORY_LIMIT = 1500;

/** How long the history may grow while older entries wait for the archiver. */
const HISTORY_CEILING = 2 * HISTORY_LIMIT;

export interface HistoryArchiver {
  isArchived(id: string): boolean;
  /** Asks for these to be copied; they stay in the history until `isArchived` says that they were. */
  archive(entries: TranscriptEntry[]): void;
}

interface TrimPlan {
  keep: TranscriptEntry[];
  retire: TranscriptEntry[];
  /** Those of `keep` that stay only because they are not archived yet. */
  waiting: TranscriptEntry[];
  /** Those of `retire` that were never archived. */
  forced: TranscriptEntry[];
}

/** The personal index; null when it is switched off. Without it old transcripts remain as totals only. */
export const historyArchiver = new Slot<() => HistoryArchiver | null>('historyArchiver');

const saved = new Emitter<[entry: TranscriptEntry]>();

/** After a transcript was added or changed. */
export const onTranscriptSaved = saved.on;

/** Puts the entry at the front, in place of any with the same id. Private work stores nothing. */
export function upsertTranscript(entry: TranscriptEntry): void {
  if (isIncognito()) return;
  const data = readData();
  data.transcripts = [entry, ...data.transcripts.filter(({ id }) => id !== entry.id)];
  writeData(data);
  trimHistory(data);
  saved.emit(entry);
}

/** The changed entry, or undefined when there is none with that id. */
export function updateTranscript(id: string, patch: Partial<TranscriptEntry>): TranscriptEntry | undefined {
  const data = readData();
  const entry = data.transcripts.find((candidate) => candidate.id === id);
  if (!entry) return undefined;
  const updated = { ...entry, ...patch };
  data.transcripts = data.transcripts.map((candidate) => (candidate === entry ? updated : candidate));
  writeData(data);
  saved.emit(updated);
  return updated;
}

function planTrim(
  entries: TranscriptEntry[],
  keepCount: number,
  ceiling: number,
  archiver: HistoryArchiver | null,
): TrimPlan {
  const head = entries.slice(0, keepCount);
  const tail = entries.slice(keepCount);
  if (!archiver) return { keep: head, retire: tail, waiting: [], forced: [] };
  const { archived = [], unarchived = [] } = Object.groupBy(tail, ({ id }) =>
    archiver.isArchived(id) ? 'archived' : 'unarchived',
  );
  const waiting = unarchived.slice(0, ceiling - keepCount);
  const forced = unarchived.slice(waiting.length);
  return { keep: [...head, ...waiting], retire: [...archived, ...forced], waiting, forced };
}

function trimHistory(data: AppData): void {
  const archiver = historyArchiver.current?.() ?? null;
  const { keep, retire, waiting, forced } = planTrim(
    data.transcripts,
    HISTORY_LIMIT,
    HISTORY_CEILING,
    archiver,
  );
  if (archiver) {
    keepWaiting(forced);
    const unarchived = [...waiting, ...nextWaiting(archiver.isArchived)];
    if (unarchived.length > 0) archiver.archive(unarchived);
  }
  if (forced.length > 0)
    log.warn(
      `the index has not confirmed ${forced.length} old transcript(s); trimmed anyway to keep the data file small`,
    );
  if (retire.length === 0) return;
  data.transcripts = keep;
  data.retired = withRetired(data.retired, retire);
  log.info(
    `trimmed ${retire.length} old transcript(s) to keep the data file small — ${data.retired.count} now counted as totals only`,
  );
}

function withRetired(before: RetiredTotals | undefined, entries: TranscriptEntry[]): RetiredTotals {
  const totals = retiredTotalsOf(before);
  const days = new Set(totals.days);
  for (const entry of entries) {
    totals.words += asNumber(entry.wordCount);
    totals.count++;
    if (countsTowardWpm(entry)) {
      totals.wpmSum += entry.wpm;
      totals.wpmCount++;
    }
    const time = new Date(entry.timestamp);
    if (!Number.isNaN(time.getTime())) days.add(localDayKey(time));
  }
  return { ...totals, days: [...days] };
}
