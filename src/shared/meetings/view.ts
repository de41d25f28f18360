// The state of the meeting feature, as every window follows it. A window takes nothing as it comes: `normaliseMeetView`
// gives a clean view, or null.
import { clamp } from '../basics/numbers.ts';
import {
  asList,
  asNumber,
  asString,
  asStrings,
  asTrimmed,
  atLeastZero,
  isOneOf,
  isRecord,
  oneOf,
  textOrNull,
} from '../basics/records.ts';
import { isSaid, readSayable, said, type Sayable } from '../language/said.ts';

const PHASES = [
  'idle',
  /** A call was found, and the user is asked whether to record it. */
  'offered',
  'starting',
  'recording',
  'paused',
  'wrapping',
  'ready',
  'error',
] as const;
export type MeetPhase = (typeof PHASES)[number];

export const PLATFORMS = ['google_meet', 'zoom', 'teams', 'unknown'] as const;
export type MeetPlatform = (typeof PLATFORMS)[number];

const SOURCES = ['mic', 'memory', 'guess', 'new'] as const;
const STARTED_BY = ['join', 'calendar', 'auto', 'user'] as const;

export interface RosterPerson {
  /** "self" for the user. */
  personId: string | null;
  name: string;
  role: string | null;
  /** The user on the microphone, somebody known for certain, somebody known perhaps, or a name that matches nobody. */
  source: (typeof SOURCES)[number];
  /** Shown under the name. */
  note: string;
  confidence: number;
  aliases: string[];
}

/** What meetings are named and linked by, and whether it is there. */
export interface MeetFusionStatus {
  /** The browser helper. */
  helper: boolean;
  calendar: boolean;
}

export interface MeetView {
  phase: MeetPhase;
  /** Of the live meeting, or else of the Wrap that was just written. */
  meetingId: string | null;
  title: string;
  platform: MeetPlatform;
  /** In seconds. */
  elapsed: number;
  roster: RosterPerson[];
  askingWhosHere: boolean;
  /** The call's list of participants could not be read. */
  rosterUnread: boolean;
  words: number;
  /** How many earlier meetings are still written up beside this one. */
  earlier: number;
  status: Sayable;
  error: Sayable | null;
  startedBy?: (typeof STARTED_BY)[number];
}

/** The status of a write-up that is only in memory. */
export const NOT_SAVED = said('Not saved');

/** What went wrong is told until it is closed. */
export function tellsFailure({ phase, status }: Pick<MeetView, 'phase' | 'status'>): boolean {
  return phase === 'error' || (phase === 'ready' && isSaid(status) && status.text === NOT_SAVED.text);
}

const RECORDING_PHASES: readonly unknown[] = ['starting', 'recording', 'paused'] satisfies MeetPhase[];

export function isRecordingPhase(phase: unknown): boolean {
  return RECORDING_PHASES.includes(phase);
}

export function emptyMeetView(): MeetView {
  return {
    phase: 'idle',
    meetingId: null,
    title: '',
    platform: 'unknown',
    elapsed: 0,
    roster: [],
    askingWhosHere: false,
    rosterUnread: false,
    words: 0,
    earlier: 0,
    status: '',
    error: null,
  };
}

function normaliseRosterPerson(value: unknown): RosterPerson | null {
  if (!isRecord(value)) return null;
  const name = asTrimmed(value.name);
  if (!name) return null;
  return {
    personId: textOrNull(value.personId),
    name,
    role: textOrNull(value.role),
    source: oneOf(value.source, SOURCES, 'new'),
    note: asString(value.note),
    confidence: clamp(asNumber(value.confidence), 0, 1),
    aliases: asStrings(value.aliases),
  };
}

export function normaliseRoster(value: unknown): RosterPerson[] {
  return asList(value)
    .map(normaliseRosterPerson)
    .filter((person) => person !== null);
}

export function normaliseMeetView(value: unknown): MeetView | null {
  if (!isRecord(value) || !isOneOf(value.phase, PHASES)) return null;
  return {
    phase: value.phase,
    meetingId: textOrNull(value.meetingId),
    title: asString(value.title),
    platform: oneOf(value.platform, PLATFORMS, 'unknown'),
    elapsed: atLeastZero(value.elapsed),
    roster: normaliseRoster(value.roster),
    askingWhosHere: value.askingWhosHere === true,
    rosterUnread: value.rosterUnread === true,
    words: atLeastZero(value.words),
    earlier: atLeastZero(value.earlier),
    status: readSayable(value.status),
    error: readSayable(value.error) || null,
    ...(isOneOf(value.startedBy, STARTED_BY) && { startedBy: value.startedBy }),
  };
}
