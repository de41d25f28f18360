// The time that a run saved, and the ledger of it over the last weeks.
import { clamp, sum } from '../../basics/numbers.ts';
import { isFiniteNumber } from '../../basics/records.ts';
import { DAY_MS, midnightAfter } from '../../basics/time.ts';
import { countWords } from '../../text/letters.ts';
import { estimateHumanMs, MAX_HUMAN_MS, type HumanEstimate } from './human-time.ts';
import { type CountedStep, unitsFromSteps } from './step-units.ts';
import { mergeUnits, type WorkUnits } from './work-units.ts';

const MAX_RUN_SAVED_MS = MAX_HUMAN_MS;
const LEDGER_DAYS = 62;
/** An answer this long, written after research, counts as writing. */
const WRITTEN_ANSWER_WORDS = 120;

export interface CreditedRun {
  task: string;
  result: string;
  ok: boolean;
  outcome?: string;
  steps?: readonly CountedStep[];
  savedMs?: number;
}

export interface SavedEntry {
  /** The run's id and its start. */
  id: string;
  at: number;
  ms: number;
}

export function humanEstimate(run: CreditedRun, tallied?: Partial<WorkUnits>): HumanEstimate {
  const units = mergeUnits(unitsFromSteps(run.steps), tallied);
  const answerWords = countWords(run.result);
  if (units.searches + units.pagesRead > 0 && answerWords >= WRITTEN_ANSWER_WORDS) {
    units.wordsWritten = Math.max(units.wordsWritten, answerWords);
  }
  const tools = (run.steps ?? []).filter((step) => step.ok).map((step) => step.tool);
  return estimateHumanMs({ task: run.task, tools, units });
}

export function runSavedMs(run: CreditedRun, tallied?: Partial<WorkUnits>): number {
  const outcome = run.outcome ?? (run.ok ? 'done' : 'unfinished');
  if (outcome !== 'done' && outcome !== 'partly') return 0;
  if (isFiniteNumber(run.savedMs)) return clamp(run.savedMs, 0, MAX_RUN_SAVED_MS);
  return humanEstimate(run, tallied).ms;
}

/** The new ledger, newest first, with one entry for each run. */
export function addSaved(
  ledger: readonly SavedEntry[],
  { id, at, ms }: SavedEntry,
  now: number,
): SavedEntry[] {
  const kept = ledger.filter((entry) => entry.id !== id && entry.at >= now - LEDGER_DAYS * DAY_MS);
  return ms > 0 && Number.isFinite(at) ? [{ id, at, ms: Math.round(ms) }, ...kept] : kept;
}

export function savedEntryOf(run: CreditedRun & { id: string; startedAt: string }): SavedEntry {
  return { id: run.id, at: Date.parse(run.startedAt), ms: runSavedMs(run) };
}

/** `runs` are newest first. */
export function ledgerFromRuns(
  runs: readonly Parameters<typeof savedEntryOf>[0][],
  now: number,
): SavedEntry[] {
  return runs.reduceRight<SavedEntry[]>((ledger, run) => addSaved(ledger, savedEntryOf(run), now), []);
}

/** Local midnight of the week's Monday. */
export function startOfWeek(time: number): number {
  const date = new Date(time);
  const daysSinceMonday = (date.getDay() + 6) % 7;
  return midnightAfter(date, -daysSinceMonday).getTime();
}

export function savedSince(ledger: readonly SavedEntry[], from: number, to: number): number {
  return sum(ledger.filter(({ at }) => at >= from && at <= to).map(({ ms }) => Math.max(0, ms)));
}
