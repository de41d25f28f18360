// How long a person would have needed for the same work: only what the run is known to have done counts.
import { clamp } from '../../basics/numbers.ts';
import { asNumber } from '../../basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../basics/time.ts';
import { classifyTask, type DoneWork, type TaskKind } from './task-kind.ts';
import { mapUnits, type WorkUnits } from './work-units.ts';

export const MAX_HUMAN_MS = 240 * MINUTE_MS;

const READING_WPM = 238;
const COMPOSE_WPM = 19;
/** Anything longer is revised as well as written. */
const LONG_FORM_WORDS = 300;
const REVISION_FACTOR = 1.25;
const SEARCH_MS = 1.5 * MINUTE_MS;
const MESSAGE_MS = 2 * MINUTE_MS;
const ROW_MS = 30 * SECOND_MS;
const EVENT_MS = 3 * MINUTE_MS;
const FILE_WRITTEN_MS = MINUTE_MS;
const FILE_MOVED_MS = 20 * SECOND_MS;
const CODE_JOB_MS = 20 * MINUTE_MS;
const ACTION_MS = 10 * SECOND_MS;

/** Minutes for each page read. */
const PAGE_MINUTES: Record<TaskKind, number> = {
  research: 3.5,
  writing: 3,
  outreach: 1.5,
  data: 1.5,
  scheduling: 1,
  browsing: 2,
  coding: 2,
  files: 1,
  quick: 1,
};

const UNIT_CAPS: WorkUnits = {
  wordsWritten: 12_000,
  wordsRead: 120_000,
  pagesRead: 40,
  searches: 30,
  messagesSent: 60,
  rows: 400,
  filesWritten: 30,
  filesMoved: 500,
  events: 20,
  codeJobs: 4,
  actions: 120,
};

export interface HumanEstimate {
  kind: TaskKind;
  /** Before the cap. */
  rawMs: number;
  ms: number;
}

function writingMs(words: number): number {
  return (Math.max(0, words) / COMPOSE_WPM) * (words > LONG_FORM_WORDS ? REVISION_FACTOR : 1) * MINUTE_MS;
}

function readingMs(kind: TaskKind, pages: number, words: number): number {
  if (pages <= 0) return 0;
  const page = PAGE_MINUTES[kind];
  const minutes = words > 0 ? clamp(Math.max(words / pages / READING_WPM + 1, 0.6 * page), 1, 10) : page;
  return pages * minutes * MINUTE_MS;
}

export function estimateHumanMs(work: DoneWork): HumanEstimate {
  const units = mapUnits((unit) => clamp(Math.floor(asNumber(work.units[unit])), 0, UNIT_CAPS[unit]));
  const kind = classifyTask({ ...work, units });
  const rawMs = Math.round(
    readingMs(kind, units.pagesRead, units.wordsRead) +
      writingMs(units.wordsWritten) +
      units.searches * SEARCH_MS +
      units.messagesSent * MESSAGE_MS +
      units.rows * ROW_MS +
      units.events * EVENT_MS +
      units.filesWritten * FILE_WRITTEN_MS +
      units.filesMoved * FILE_MOVED_MS +
      units.codeJobs * CODE_JOB_MS +
      units.actions * ACTION_MS,
  );
  return { kind, rawMs, ms: Math.min(rawMs, MAX_HUMAN_MS) };
}

/** An estimate should not look more exact than it is. Null under half a minute. */
export function roughParts(ms: number): { n: string; unit: 'min' | 'h' } | null {
  if (!(ms >= 30 * SECOND_MS)) return null;
  const minutes = ms / MINUTE_MS;
  if (minutes < 10) return { n: String(Math.round(minutes)), unit: 'min' };
  if (minutes < 55) return { n: String(Math.round(minutes / 5) * 5), unit: 'min' };
  return { n: String(Math.round(minutes / 30) / 2), unit: 'h' };
}

export function roughDuration(ms: number): string | null {
  const parts = roughParts(ms);
  return parts && `≈${parts.n} ${parts.unit}`;
}
