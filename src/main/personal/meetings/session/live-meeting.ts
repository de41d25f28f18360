// The meeting that is being recorded. Lists are replaced and never changed, so that what was made of them can be kept.
import { randomUUID } from 'node:crypto';
import { JobQueue } from '../../../../shared/basics/job-queue.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import type {
  CalendarState,
  GoogleEventRef,
  HelperState,
  StartReason,
} from '../../../../shared/meetings/wrap.ts';
import {
  isIncognito,
  outsidePrivacyScope,
  privately,
  type ScopeRunner,
} from '../../../core/store/incognito.ts';
import { awakeMs, passedMs } from '../../../core/machine/awake.ts';
import type { DetectedCall } from '../calls/detect-call.ts';
import type { CaptionMap } from '../captions/caption-lines.ts';
import type { SpeakerSpan } from '../speakers/spans.ts';
import type { UnreadPiece } from '../store/unread-audio.ts';
import type { MeetingVoices } from '../voices/records.ts';

/** Wall-clock times. */
interface PauseInterval {
  from: number;
  /** Infinity while it lasts. */
  to: number;
}

export interface LiveMeeting {
  readonly id: string;
  /** When the meeting's clock began. Every other time in it is in ms from here, pauses included. */
  readonly clockZero: number;
  /** The same on the clock that stands still while the computer sleeps. */
  readonly awakeAtStart: number;
  /** The same on the clock that never goes back. */
  readonly passedAtStart: number;
  readonly startedBy: StartReason;
  /** Notes without a call. */
  readonly unscheduled: boolean;
  readonly queue: JobQueue;
  /** Fires when the meeting is discarded. */
  readonly abort: AbortController;
  /** Private to its end when it began in incognito. Otherwise the switch alone decides, whenever something is stored. */
  readonly inItsScope: ScopeRunner;
  title: string;
  call: DetectedCall;

  roster: RosterPerson[];
  /** The user's name in the call, once it was read there. */
  ownName: string | null;
  rosterConfirmed: boolean;
  /** The user was asked who is there. */
  rosterAsked: boolean;
  /** How many participants the call says it has. */
  reportedCount: number | null;
  /** The user was asked for the participants, since none can be read. */
  rosterAdmitted: boolean;
  spans: readonly SpeakerSpan[];
  openSpan: SpeakerSpan | null;

  /** How often each language was heard. */
  readonly languages: Map<string, number>;
  /** The language that the user chose for the meeting. */
  languageOverride: string | null;
  /** In the order in which they were transcribed. */
  segments: readonly MeetSegment[];
  words: number;
  chunks: number;
  /** They could not be transcribed yet. */
  failed: readonly UnreadPiece[];
  /** The last time that one could not, with the reason in a sentence for the user. */
  lastFailure: { why: Sayable; at: number } | null;
  /** Some of what was recorded cannot be transcribed, now or later. */
  lostWords: boolean;
  /** Nothing can be recorded any more. */
  isDeaf: boolean;
  /** When its transcript so far was last stored, on its clock. */
  savedAt: number;
  /** Told apart once the recording has ended. */
  voices: MeetingVoices | null;
  thoughts: string;

  google: GoogleEventRef | null;
  calendarState: CalendarState;

  readonly captions: CaptionMap;
  /** Counts the changes of `captions`. */
  captionChanges: number;
  captionCursor: number;
  captionsOn: boolean | null;
  helper: HelperState;
  captionStats: { named: number; added: number };
  readonly pauses: PauseInterval[];
}

type Given = Pick<
  LiveMeeting,
  'title' | 'call' | 'startedBy' | 'unscheduled' | 'roster' | 'languageOverride' | 'calendarState' | 'helper'
>;

export function createLiveMeeting(given: Given): LiveMeeting {
  const now = Date.now();
  return {
    ...given,
    id: `mtg_${now.toString(36)}_${randomUUID().slice(0, 6)}`,
    clockZero: now,
    awakeAtStart: awakeMs(),
    passedAtStart: passedMs(),
    queue: new JobQueue(2),
    abort: new AbortController(),
    inItsScope: isIncognito() ? privately : outsidePrivacyScope,
    ownName: null,
    rosterConfirmed: false,
    rosterAsked: false,
    reportedCount: null,
    rosterAdmitted: false,
    spans: [],
    openSpan: null,
    languages: new Map(),
    segments: [],
    words: 0,
    chunks: 0,
    failed: [],
    lastFailure: null,
    lostWords: false,
    isDeaf: false,
    savedAt: 0,
    voices: null,
    thoughts: '',
    google: null,
    captions: new Map(),
    captionChanges: 0,
    captionCursor: 0,
    captionsOn: null,
    captionStats: { named: 0, added: 0 },
    pauses: [],
  };
}

/** Now, on the meeting's clock. */
export function meetingTime({ passedAtStart }: LiveMeeting): number {
  return passedMs() - passedAtStart;
}

/** Notes may be taken without a call, or before one is found. */
export function hasCall({ call }: LiveMeeting): boolean {
  return call.platform !== 'unknown';
}

/** There is a call whose participants cannot be read. */
export function isRosterUnread(meeting: LiveMeeting): boolean {
  return hasCall(meeting) && meeting.rosterAdmitted && !meeting.rosterConfirmed;
}

/** How long it has lasted, without the time for which the computer slept. */
export function lastedMs({ awakeAtStart }: LiveMeeting): number {
  return awakeMs() - awakeAtStart;
}
