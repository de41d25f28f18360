// Yesterday in numbers. It holds counts and categories only, never the user's words: a model gets to read it.
import { sum } from '../../basics/numbers.ts';
import { atLeastZero } from '../../basics/records.ts';
import { DAY_NAMES, localDayKey, midnightAfter, MINUTE_MS } from '../../basics/time.ts';
import { ARABIC_CHARACTER } from '../../language/arabic.ts';
import { agentTaskKind } from '../../telemetry/task-kind.ts';
import type { TranscriptEntry } from '../../data/transcript.ts';
import { agentFinished, isDictation, savedMsAtRate, typingSpeed } from '../counts.ts';

const RANKED = 4;

const SURFACE_LABELS = new Map([
  ['code', 'code editor'],
  ['terminal', 'terminal'],
  ['chat', 'chat apps'],
  ['email', 'email'],
  ['notes', 'notes apps'],
  ['browser', 'browser'],
  ['files', 'files'],
  ['search', 'search boxes'],
]);
const CONTEXT_LABELS = new Map([
  ['email', 'email'],
  ['work', 'work apps'],
  ['personal', 'personal apps'],
  ['meet', 'meetings'],
]);
const PARTS_OF_DAY = [
  { from: 6, name: 'early morning' },
  { from: 9, name: 'morning' },
  { from: 12, name: 'afternoon' },
  { from: 17, name: 'evening' },
  { from: 22, name: 'late night' },
];

interface Dictation {
  timestamp: string;
  appContext: string;
  surface?: string;
  wordCount: number;
  wpm: number;
  correctedText: string;
  tag?: TranscriptEntry['tag'];
}

export interface DigestSources {
  transcripts: readonly Dictation[];
  runs: readonly { startedAt: string; outcome?: string; ok: boolean; steps?: readonly { tool: string }[] }[];
  notes: readonly { createdAt: number }[];
  meetings: readonly { startedAt: string; durationSec?: number }[];
  saved: readonly { at: number; ms: number }[];
  typingWpm?: number;
  /** Days on which anything else was counted or chosen. */
  otherDays?: readonly string[];
}

export interface DayDigest {
  day: string;
  weekday: string;
  dictations: number;
  words: number;
  where: { place: string; count: number }[];
  arabicDictations: number;
  agentTasks: number;
  agentFinished: number;
  agentKinds: { kind: string; count: number }[];
  notes: number;
  meetings: number;
  meetingMinutes: number;
  minutesSaved: number;
  /** Nothing is known of the user before today, such as minutes after the installation. */
  isFirstDay: boolean;
  /** A part of the day. */
  busiest: string | null;
}

function yesterdayBounds(now: number) {
  const today = new Date(now);
  const yesterday = midnightAfter(today, -1);
  return {
    from: yesterday.getTime(),
    to: midnightAfter(today, 0).getTime(),
    day: localDayKey(yesterday),
    today: localDayKey(today),
  };
}

function placeOf({ surface = '', appContext }: Dictation): string | null {
  return SURFACE_LABELS.get(surface) ?? CONTEXT_LABELS.get(appContext) ?? null;
}

function partOfDay(time: string): string {
  const hour = new Date(time).getHours();
  return PARTS_OF_DAY.findLast(({ from }) => hour >= from)?.name ?? 'late night';
}

/** The most frequent names with their counts; ties go by the alphabet. */
function top(names: readonly string[]): [name: string, count: number][] {
  const groups = [...Map.groupBy(names.toSorted(), (name) => name)];
  const counted = groups.map(([name, group]): [string, number] => [name, group.length]);
  return counted.sort(([, first], [, second]) => second - first).slice(0, RANKED);
}

export function buildDigest(sources: DigestSources, now: number): DayDigest {
  const { from, to, day, today } = yesterdayBounds(now);
  function wasYesterday(time: string | number): boolean {
    const at = typeof time === 'string' ? Date.parse(time) : time;
    return at >= from && at < to;
  }
  const dictations = sources.transcripts.filter(
    (entry) => isDictation(entry) && entry.appContext !== 'agent' && wasYesterday(entry.timestamp),
  );
  const runs = sources.runs.filter(({ startedAt }) => wasYesterday(startedAt));
  const meetings = sources.meetings.filter(({ startedAt }) => wasYesterday(startedAt));
  const everything = [
    ...sources.transcripts.map(({ timestamp }) => timestamp),
    ...[...sources.runs, ...sources.meetings].map(({ startedAt }) => startedAt),
    ...sources.notes.map(({ createdAt }) => createdAt),
    ...sources.saved.map(({ at }) => at),
  ];
  const typingWpm = typingSpeed(sources.typingWpm);
  const savedMs = sum([
    ...dictations.map(({ wordCount, wpm }) => savedMsAtRate(wordCount, wpm, typingWpm)),
    ...sources.saved.filter(({ at }) => wasYesterday(at)).map(({ ms }) => atLeastZero(ms)),
  ]);
  const kinds = runs.map(({ steps = [] }) => agentTaskKind(steps.map(({ tool }) => tool)));
  const times = [...dictations.map(({ timestamp }) => timestamp), ...runs.map(({ startedAt }) => startedAt)];
  return {
    day,
    weekday: DAY_NAMES[new Date(from).getDay()] ?? '',
    dictations: dictations.length,
    words: sum(dictations.map(({ wordCount }) => atLeastZero(wordCount))),
    where: top(dictations.flatMap((entry) => placeOf(entry) ?? [])).map(([place, count]) => ({
      place,
      count,
    })),
    arabicDictations: dictations.filter(({ correctedText }) => ARABIC_CHARACTER.test(correctedText)).length,
    agentTasks: runs.length,
    agentFinished: runs.filter(agentFinished).length,
    agentKinds: top(kinds).map(([kind, count]) => ({ kind, count })),
    notes: sources.notes.filter(({ createdAt }) => wasYesterday(createdAt)).length,
    meetings: meetings.length,
    meetingMinutes: Math.round(sum(meetings.map(({ durationSec }) => atLeastZero(durationSec))) / 60),
    minutesSaved: Math.round(savedMs / MINUTE_MS),
    isFirstDay:
      everything.every((time) => new Date(time).getTime() >= to) &&
      (sources.otherDays ?? []).every((other) => other >= today),
    busiest: top(times.map(partOfDay))[0]?.[0] ?? null,
  };
}

export function isQuietDay({ dictations, agentTasks, notes, meetings }: DayDigest): boolean {
  return dictations + agentTasks + notes + meetings === 0;
}
