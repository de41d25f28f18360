// What the store keeps beside the Wraps: a line for each meeting, people, phrases and the user's rules.
import {
  asList,
  asRecord,
  asString,
  asStrings,
  asTrimmed,
  atLeastZero,
  isFiniteNumber,
  isOneOf,
  isRecord,
  oneOf,
  textOrNull,
} from '../basics/records.ts';
import { type MeetPlatform, PLATFORMS } from './view.ts';

/** Where a person can be reached, in the order of display. */
export const HANDLES = ['email', 'notion', 'linear', 'slack'] as const;
const SCOPES = ['task', 'format', 'action'] as const;
const DESTINATIONS = ['notion', 'linear', 'gmail', 'calendar', 'none'] as const;

/** Where a task can be filed. */
export type TaskDestination = (typeof DESTINATIONS)[number];

export function isTaskDestination(value: unknown): value is TaskDestination {
  return isOneOf(value, DESTINATIONS);
}

/** One recorded meeting, as the list shows it. */
export interface Meeting {
  id: string;
  title: string;
  platform: MeetPlatform;
  startedAt: string;
  durationSec: number;
  participantNames: string[];
  /** Dismissed ones do not count. */
  taskCount: number;
  openQuestionCount: number;
  /** How often its write-up was begun, until one ends. */
  writeUps?: number;
}

export interface Person {
  id: string;
  /** The first is the one that is shown. */
  names: string[];
  role: string | null;
  company: string | null;
  handles: Partial<Record<(typeof HANDLES)[number], string>>;
  confirmedByUser: boolean;
  lastSeenMeetingId: string | null;
  createdAt: string;
  updatedAt: string;
}

/** What a phrase means in the user's meetings. */
export interface GlossaryEntry {
  id: string;
  phrase: string;
  meaning: string;
  sourceMeetingId: string | null;
  confirmedByUser: boolean;
  createdAt: string;
}

export interface ParsedRule {
  destination?: TaskDestination;
  owner?: string;
  requireReview: boolean;
  timestampEveryMin?: number;
}

/** A rule for meeting tasks, in the user's words. */
export interface MeetingRule {
  id: string;
  text: string;
  scope: (typeof SCOPES)[number];
  enabled: boolean;
  parsed: ParsedRule;
  createdAt: string;
}

export function normaliseMeeting(value: unknown): Meeting | null {
  if (!isRecord(value) || !asString(value.id)) return null;
  return {
    id: asString(value.id),
    title: asString(value.title, 'Untitled meeting'),
    platform: oneOf(value.platform, PLATFORMS, 'unknown'),
    startedAt: asString(value.startedAt),
    durationSec: atLeastZero(value.durationSec),
    participantNames: asStrings(value.participantNames),
    taskCount: atLeastZero(value.taskCount),
    openQuestionCount: atLeastZero(value.openQuestionCount),
    ...(isFiniteNumber(value.writeUps) && { writeUps: value.writeUps }),
  };
}

export function normalisePerson(value: unknown): Person | null {
  if (!isRecord(value) || !asString(value.id)) return null;
  const names = asStrings(value.names).filter((name) => name.trim());
  if (names.length === 0) return null;
  const stored = asRecord(value.handles);
  const handles: Person['handles'] = {};
  for (const kind of HANDLES) {
    const handle = stored[kind];
    if (typeof handle === 'string') handles[kind] = handle;
  }
  return {
    id: asString(value.id),
    names,
    role: textOrNull(value.role),
    company: textOrNull(value.company),
    handles,
    confirmedByUser: value.confirmedByUser === true,
    lastSeenMeetingId: textOrNull(value.lastSeenMeetingId),
    createdAt: asString(value.createdAt),
    updatedAt: asString(value.updatedAt),
  };
}

export function normaliseGlossaryEntry(value: unknown): GlossaryEntry | null {
  if (!isRecord(value) || !asString(value.id) || !asTrimmed(value.phrase)) return null;
  return {
    id: asString(value.id),
    phrase: asTrimmed(value.phrase),
    meaning: asString(value.meaning),
    sourceMeetingId: textOrNull(value.sourceMeetingId),
    confirmedByUser: value.confirmedByUser === true,
    createdAt: asString(value.createdAt),
  };
}

export function normaliseRule(value: unknown): MeetingRule | null {
  if (!isRecord(value) || !asString(value.id) || !asTrimmed(value.text)) return null;
  const { destination, owner, requireReview, timestampEveryMin } = asRecord(value.parsed);
  return {
    id: asString(value.id),
    text: asTrimmed(value.text),
    scope: oneOf(value.scope, SCOPES, 'task'),
    enabled: value.enabled !== false,
    parsed: {
      ...(isOneOf(destination, DESTINATIONS) && { destination }),
      ...(typeof owner === 'string' && { owner }),
      requireReview: requireReview === true,
      ...(isFiniteNumber(timestampEveryMin) && timestampEveryMin > 0 && { timestampEveryMin }),
    },
    createdAt: asString(value.createdAt),
  };
}

/** The rows that can be read. One bad row drops only itself. */
export function normaliseList<Row>(
  payload: unknown,
  normalise: (value: unknown) => Row | null,
  label: 'meeting' | 'person' | 'phrase' | 'rule',
): Row[] {
  if (payload && !Array.isArray(payload))
    console.error(`[meet] ignored a ${label} payload that was not a list:`, payload);
  return asList(payload).flatMap((value) => {
    const row = normalise(value);
    if (row === null) console.error(`[meet] dropped a ${label} row that could not be read:`, value);
    return row === null ? [] : [row];
  });
}
