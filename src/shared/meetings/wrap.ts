// The Wrap: what is kept of a meeting. It is stored whole, and changed whole.
import type { AskTurn } from '../ask/records.ts';
import { type Sayable } from '../language/said.ts';
import type { TaskDestination } from './records.ts';
import type { MeetSegment } from './segments.ts';
import type { MeetPlatform, RosterPerson } from './view.ts';

/**
 * Who will see the outcome: the user alone, a teammate, or somebody outside.
 */
type ActionRisk = 'private' | 'team' | 'external';

export interface WrapTask {
  id: string;
  title: string;
  ownerPersonId: string | null;
  /** "Unassigned" when nobody was named. */
  ownerName: string;
  /** The user's own. */
  mine: boolean;
  /** "YYYY-MM-DD". */
  due: string | null;
  /** The deadline as it was said. */
  duePhrase: string | null;
  destination: TaskDestination;
  sourceSegmentId: string | null;
  confidence: number;
  /** A dismissed task is left out of every list, count, recap and follow-up. */
  status: 'proposed' | 'assigned' | 'scheduled' | 'dismissed';
  risk: ActionRisk;
  /** Says which handle of the owner is missing. */
  blocked: Sayable | null;
  rulesApplied: string[];
  /** The link or key of the item that was made elsewhere. */
  externalRef: string | null;
  /** Work on a program, which can become an issue on GitHub. */
  isSoftware?: boolean;
}

/** Somebody else's, and it can be handed to them with the others. What a rule always asks about is assigned by itself. */
export function isReadyToAssign({ mine, status, blocked, destination, risk }: WrapTask): boolean {
  return !mine && status === 'proposed' && !blocked && destination !== 'none' && risk !== 'external';
}

export interface WrapHighlight {
  segmentId: string;
  charStart: number;
  /** Exclusive. */
  charEnd: number;
  type: 'key' | 'task' | 'ask' | 'memory';
  taskId?: string;
  questionId?: string;
  linkLabel?: Sayable;
  linkMeetingId?: string;
}

export interface WrapQuestion {
  id: string;
  /** A plain text is the model's own. */
  text: Sayable;
  /** Null until the user answers. */
  answer: string | null;
  affectsTaskIds: string[];
  /** Of a question about an unclear phrase, which the answer teaches. */
  learns?: { phrase: string; meaning: string };
}

export interface WrapDecision {
  id: string;
  text: string;
  by: string | null;
  segmentId: string | null;
}

export interface WrapOpenQuestion {
  id: string;
  text: string;
  askedBy: string | null;
  segmentId: string | null;
}

export interface WrapRecap {
  subject: string;
  body: string;
  to: string[];
}

export interface MeetingSummary {
  template: string;
  language: string;
  markdown: string;
  /** The same in English, where the user wants that of a meeting in another language. */
  english?: string;
  createdAt: string;
}

export interface FollowUpRecipient {
  name: string;
  personId: string | null;
  address: string | null;
}

export interface FollowUp {
  id: string;
  channel: 'gmail' | 'slack' | 'github';
  recipients: FollowUpRecipient[];
  subject: string;
  body: string;
  risk: 'external';
  /** "opened" was handed to the user's browser. */
  status: 'draft' | 'opened' | 'sent' | 'dismissed';
  taskIds: string[];
  repo?: string | null;
  externalRef?: string | null;
}

/** The calendar's event for a meeting. */
export interface GoogleEventRef {
  eventId: string;
  title: string;
  start: string;
  end: string;
  link: string | null;
  meetCode: string | null;
  invitees: { email: string; response: string | null }[];
  matchedBy: 'code' | 'time';
}

export type StartReason = 'join' | 'calendar' | 'auto' | 'user' | 'learn';
export type CalendarState = 'not-checked' | 'off' | 'linked' | 'no-event' | 'not-connected' | 'unreadable';
export type HelperState = 'connected' | 'not-connected' | 'outdated' | 'n/a';

/** How a meeting came to be recorded and named. */
export interface MeetingSources {
  startedBy: StartReason;
  calendar: CalendarState;
  helper: HelperState;
  captionLines: number;
  namedFromCaptions: number;
  addedFromCaptions: number;
  endedWithCall?: true;
}

export interface Wrap {
  meetingId: string;
  title: string;
  platform: MeetPlatform;
  startedAt: string;
  durationSec: number;
  participants: RosterPerson[];
  segments: MeetSegment[];
  /** When the computer slept between two of them, in ms after the start. */
  sleeps?: { from: number; to: number }[];
  highlights: WrapHighlight[];
  questions: WrapQuestion[];
  tasks: WrapTask[];
  rulesApplied: string[];
  /** "final" once the recap has been sent. */
  status: 'draft' | 'final';
  recap: WrapRecap | null;
  decisions?: WrapDecision[];
  openQuestions?: WrapOpenQuestion[];
  /** What no model could be asked: all of the transcript, or some of the questions about it. */
  unread?: 'all' | 'part';
  /** Why not, in a sentence for the user, where the provider said so. */
  unreadWhy?: Sayable;
  /** How much of the recording is still to be transcribed. */
  unheardMs?: number;
  /** How often its write-up was begun, until one ends. */
  writeUps?: number;
  /** Of what the user can change, as long as the write-up has gaps: it tells whether they have worked with it. */
  asWritten?: string;
  /** The user's own notes. */
  thoughts?: string;
  summary?: MeetingSummary;
  followUps?: FollowUp[];
  language?: string;
  rosterUnread?: boolean;
  google?: GoogleEventRef;
  sources?: MeetingSources;
  /** The questions asked about the meeting, and their answers. */
  chat?: AskTurn[];
}

/** A meeting whose write-up brings the program down must not do so at every start. */
export const MAX_WRITE_UPS = 3;

/** The program finishes it by itself, once it can. */
export function isToBeFinished({ writeUps = 0 }: Pick<Wrap, 'writeUps'>): boolean {
  return writeUps > 0 && writeUps < MAX_WRITE_UPS;
}

/** What became of a change, with the meeting as it is now. */
export interface WrapReply {
  ok: boolean;
  message: Sayable;
  wrap: Wrap | null;
}

/** What became of something that was to leave the program. */
export interface ActionReply {
  ok: boolean;
  message: Sayable;
  /** A link to what was made, or its key. */
  ref?: string | null;
}

export interface AssignAllReply extends ActionReply {
  done: number;
  failed: number;
}

export interface RecapRecipients {
  to: string[];
  /** The names of those without an address. */
  missing: string[];
}
