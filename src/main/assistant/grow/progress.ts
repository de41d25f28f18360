// Gathers what this computer and the server know into the progress view.
import { isDeepStrictEqual } from 'node:util';
import { orElse } from '../../../shared/basics/attempt.ts';
import { remade } from '../../../shared/basics/lazy.ts';
import { localDayKey } from '../../../shared/basics/time.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { isExampleSnippet } from '../../../shared/data/example-snippet.ts';
import type { TranscriptEntry } from '../../../shared/data/transcript.ts';
import {
  addCounts,
  emptyCounts,
  isDictation,
  runCounts,
  transcriptCounts,
  type Counts,
} from '../../../shared/grow/counts.ts';
import { bareActiveDay, type DayCounts } from '../../../shared/grow/day-rows.ts';
import { tzOffsetMinutes } from '../../../shared/grow/days.ts';
import { todaysGoal } from '../../../shared/grow/play/play.ts';
import { growView, readServerFacts, type GrowView, type ServerFacts } from '../../../shared/grow/view.ts';
import { ALL_HOTKEY_FIELDS } from '../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { listTasks } from '../../agent/store/routines.ts';
import { listRuns } from '../../agent/store/runs.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { defaultSettings, getSettings } from '../../core/store/settings.ts';
import { LOCKED_BRANDS } from '../../language/lexicon/library/brands.ts';
import { growFile } from './grow-file.ts';

/** What leaves no count behind, but something that the user has made or changed. */
const TRACES: Record<string, () => boolean> = {
  dictation: () => readData().transcripts.length > 0 || readData().retired !== undefined,
  agent: () => listRuns().length > 0,
  dictionary: () =>
    readData().lexicon.some(
      ({ source, canonical }) => source === 'manual' && !LOCKED_BRANDS.includes(canonical),
    ),
  correction: () => readData().rules.some(({ source }) => source === 'edit'),
  snippet: () => readData().snippets.some((snippet) => !isExampleSnippet(snippet)),
  shortcut: () => [readData().voiceShortcuts, readData().agentRoutines].some(({ length }) => length > 0),
  routine: () => listTasks().length > 0,
  style: () => hasChanged('activeStylePreset'),
  language_picked: () => hasChanged('languagePin'),
  shortcuts_changed: () => ALL_HOTKEY_FIELDS.some(hasChanged),
};

function hasChanged(setting: keyof Settings): boolean {
  return !isDeepStrictEqual(getSettings()[setting], defaultSettings()[setting]);
}

/** Years of rows are unpacked once for each answer, not for each view. */
const readAnswers = new WeakMap<UnknownRecord, ServerFacts>();

/** Both are asked for again and again, by every page that shows the level, while years of days stay as they were. */
const history = remade<DayCounts[]>();
const view = remade<GrowView>();
const NONE: readonly never[] = [];

export const dayAt = (now = Date.now()) => localDayKey(new Date(now));

/** A store that cannot be read adds nothing. */
export function listOrNone<T>(read: () => readonly T[] | undefined): readonly T[] {
  return orElse(() => read() ?? NONE, NONE);
}

export function serverFacts(): ServerFacts | null {
  const { server } = growFile();
  if (!server) return null;
  const facts = readAnswers.get(server) ?? readServerFacts(server);
  readAnswers.set(server, facts);
  return facts;
}

function countsOf(entry: Pick<TranscriptEntry, 'wordCount' | 'wpm' | 'tag'>): Counts {
  return isDictation(entry) ? transcriptCounts(entry.wordCount, entry.wpm) : emptyCounts();
}

function countHistory(
  transcripts: readonly Pick<TranscriptEntry, 'timestamp' | 'wordCount' | 'wpm' | 'tag'>[],
  runs: readonly Pick<RunRow, 'startedAt' | 'outcome' | 'ok'>[],
): DayCounts[] {
  const days = new Map<string, DayCounts>();
  function add(time: string, counts: Counts): void {
    const at = Date.parse(time);
    if (Number.isNaN(at)) return;
    const day = dayAt(at);
    const row = days.get(day);
    if (row) addCounts(row, counts);
    else days.set(day, { day, active: true, ...counts });
  }
  for (const entry of transcripts) add(entry.timestamp, countsOf(entry));
  for (const { startedAt, outcome, ok } of runs) add(startedAt, runCounts(outcome, ok));
  return [...days.values()];
}

/** Each list is replaced by another one when it changes. */
export function historyDays(): readonly DayCounts[] {
  const transcripts = listOrNone(() => readData().transcripts);
  const runs = listOrNone(listRuns);
  return history([transcripts, runs, tzOffsetMinutes()], () => countHistory(transcripts, runs));
}

/** A day can come from all three sources. The play rules merge them. */
function localDays(): DayCounts[] {
  const retired = listOrNone(() => readData().retired?.days).map(bareActiveDay);
  const counted = Object.entries(growFile().local).map(([day, counts]) => ({
    day,
    active: false,
    ...counts,
  }));
  return [...historyDays(), ...retired, ...counted];
}

export function progressView(now = Date.now()): GrowView {
  const { local, goals, wagers, fetchedAt } = growFile();
  const server = serverFacts();
  const today = dayAt(now);
  const retired = listOrNone(() => readData().retired?.days);
  // What was counted and chosen here changes in place, so it is compared as text.
  const own = JSON.stringify([local, goals, wagers]);
  return view([server, historyDays(), retired, own, today, fetchedAt], () =>
    growView(server, { days: localDays(), goals, wagers: wagers.map(({ day }) => day) }, today, fetchedAt),
  );
}

/** The part of the view that is needed after every counted event, with what that event brought. */
export function todaysProgress(latest: Counts) {
  const { days = [], goals = [] } = serverFacts() ?? {};
  const facts = { days: [...days, ...localDays()], goals: [...goals, ...growFile().goals] };
  return todaysGoal(facts, dayAt(), latest);
}

/** What the user has tried, for choosing a tip. */
export function featuresUsed(): Set<string> {
  const counted = Object.values(growFile().local).flatMap(({ features }) => Object.keys(features));
  const used = new Set([...(serverFacts()?.used ?? []), ...counted]);
  for (const [name, isThere] of Object.entries(TRACES)) if (orElse(isThere, false)) used.add(name);
  return used;
}
