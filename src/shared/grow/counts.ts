// How events become the counts of a local day. The program and the server count by these same rules.
import { asCount, asNumber, asRecord, asString, atLeastZero } from '../basics/records.ts';
import { clamp } from '../basics/numbers.ts';
import type { TranscriptEntry } from '../data/transcript.ts';
import { MINUTE_MS, utcDayKey } from '../basics/time.ts';

/** Counts where the user's own speed is not known, as on the server. */
export const TYPING_WPM = 40;
const SPEAKING_WPM = 150;
const PLAUSIBLE_WPM = { lowest: 60, highest: 260 };
const TYPING_RANGE = { lowest: 10, highest: 200 };
const MIN_WORDS = 3;
const WORDS_PER_XP = 20;
const MAX_DICTATION_XP = 6;
const AGENT_DONE_XP = 5;
const OFFSET_MINUTES = { lowest: -720, highest: 840 };

export const FEATURE_XP: ReadonlyMap<string, number> = new Map([
  ['ask', 3],
  ['note', 2],
  ['reminder', 2],
  ['fix', 2],
  ['read_aloud', 2],
  ['shortcut', 2],
  ['song', 1],
  ['meeting', 10],
]);

export const COUNT_FIELDS = ['dictations', 'words', 'savedMs', 'agent', 'agentDone', 'xp'] as const;

export interface Counts extends Record<(typeof COUNT_FIELDS)[number], number> {
  features: Record<string, number>;
}

export interface TimedEvent {
  type: string;
  payload: unknown;
  ts: Date;
}

export function emptyCounts(): Counts {
  return { dictations: 0, words: 0, savedMs: 0, agent: 0, agentDone: 0, xp: 0, features: {} };
}

/** Counts from a file or from another process. */
export function readCounts(value: unknown): Counts {
  const given = asRecord(value);
  const counts = emptyCounts();
  for (const field of COUNT_FIELDS) counts[field] = atLeastZero(given[field]);
  // Most of the days of years name none.
  for (const [name, uses] of Object.entries(asRecord(given.features)))
    if (atLeastZero(uses) > 0) counts.features[name] = atLeastZero(uses);
  return counts;
}

/** Changes `target`. */
export function addCounts(target: Counts, added: Counts): Counts {
  for (const field of COUNT_FIELDS) target[field] += added[field];
  for (const [name, uses] of Object.entries(added.features))
    target.features[name] = (target.features[name] ?? 0) + uses;
  return target;
}

/** The user's typing speed, as far as it can be believed. */
export function typingSpeed(setting: unknown): number {
  return clamp(asNumber(setting) || TYPING_WPM, TYPING_RANGE.lowest, TYPING_RANGE.highest);
}

/** The typing time saved by words spoken at `wpm`. */
export function savedMsAtRate(words: number, wpm: number, typingWpm = TYPING_WPM): number {
  if (asNumber(words) < MIN_WORDS) return 0;
  const rate = wpm >= PLAUSIBLE_WPM.lowest && wpm <= PLAUSIBLE_WPM.highest ? wpm : SPEAKING_WPM;
  return Math.round(Math.max(0, words / typingWpm - words / rate) * MINUTE_MS);
}

function dictationSavedMs(words: number, durationMs?: unknown): number {
  return savedMsAtRate(words, words / (atLeastZero(durationMs) / MINUTE_MS), TYPING_WPM);
}

function dictationXp(words: number): number {
  return asNumber(words) < MIN_WORDS ? 0 : Math.min(MAX_DICTATION_XP, 1 + Math.floor(words / WORDS_PER_XP));
}

export function agentFinished({ outcome, ok }: { outcome?: unknown; ok?: unknown }): boolean {
  return outcome ? outcome === 'done' : ok === true;
}

export function runCounts(outcome: unknown, ok: unknown): Counts {
  const finished = agentFinished({ outcome, ok }) && { agentDone: 1, xp: AGENT_DONE_XP };
  return { ...emptyCounts(), agent: 1, ...finished };
}

/**
 * The history holds commands, notes and recordings that are yet to be understood as well. The words of a dictation were
 * said by the user, and stand there as Dorvane wrote them down.
 */
export function isDictation({ wordCount, tag }: Pick<TranscriptEntry, 'wordCount' | 'tag'>): boolean {
  return wordCount > 0 && (tag === undefined || tag === 'recovered');
}

/** The counts of a dictation in the history, which keeps its speed and not its length. */
export function transcriptCounts(wordCount: unknown, wpm: unknown): Counts {
  const words = asCount(wordCount);
  const savedMs = savedMsAtRate(words, asNumber(wpm));
  return { dictations: 1, words, savedMs, agent: 0, agentDone: 0, xp: dictationXp(words), features: {} };
}

/** Null for an event that does not count. */
export function countEvent(type: string, payload: unknown): Counts | null {
  const { wordCount, durationMs, outcome, ok, feature, kind } = asRecord(payload);
  if (type === 'dictation.completed') {
    const words = asCount(wordCount);
    // It took itself back, or only asked for something to be done.
    if (words === 0) return null;
    return {
      ...emptyCounts(),
      dictations: 1,
      words,
      savedMs: dictationSavedMs(words, durationMs),
      xp: dictationXp(words),
    };
  }
  if (type === 'agent.run') return runCounts(outcome, ok);
  // A song that could not be named is reported as well.
  const isUse = type === 'feature.used' && kind !== 'not_found';
  const xp = isUse ? FEATURE_XP.get(asString(feature)) : undefined;
  return xp ? { ...emptyCounts(), xp, features: { [asString(feature)]: 1 } } : null;
}

/** Minutes east of UTC; 0 for an offset that no place has. */
export function cleanOffset(minutes: unknown): number {
  const whole = Math.round(asNumber(minutes));
  return whole >= OFFSET_MINUTES.lowest && whole <= OFFSET_MINUTES.highest ? whole : 0;
}

export function localDayAt(ms: number, offsetMinutes: number): string {
  return utcDayKey(ms + cleanOffset(offsetMinutes) * MINUTE_MS);
}

export function countsFromEvents(events: readonly TimedEvent[], offsetMinutes: number): Map<string, Counts> {
  const days = new Map<string, Counts>();
  for (const { type, payload, ts } of events) {
    const counts = countEvent(type, payload);
    if (!counts || Number.isNaN(ts.getTime())) continue;
    const day = localDayAt(ts.getTime(), offsetMinutes);
    days.set(day, addCounts(days.get(day) ?? emptyCounts(), counts));
  }
  return days;
}
