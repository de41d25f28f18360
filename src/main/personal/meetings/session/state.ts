// What every window shows of meetings. There is at most one live meeting, and one open Wrap.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import {
  emptyMeetView,
  isRecordingPhase,
  type MeetPhase,
  type MeetView,
} from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { isRosterUnread, lastedMs, type LiveMeeting } from './live-meeting.ts';

interface MeetState {
  /** The one that is recorded, or else the last one for as long as it is written up. */
  live: LiveMeeting | null;
  /** Earlier ones that are still written up, while the next is recorded. */
  earlier: readonly LiveMeeting[];
  phase: Exclude<MeetPhase, 'offered'>;
  /** A call was found, and this asks whether to record it. It lies over a write-up, which goes on. */
  offer: Sayable | null;
  status: Sayable;
  /** A sentence for the user. It stays until the next meeting starts. */
  error: Sayable | null;
  askingWhosHere: boolean;
  /** The last meeting's, or the one that the user opened. */
  openWrap: Wrap | null;
  /** The one that the bar tells of while the phase is "ready", whichever is open. */
  ended: Wrap | null;
}

const AT_REST: MeetState = {
  live: null,
  earlier: [],
  phase: 'idle',
  offer: null,
  status: '',
  error: null,
  askingWhosHere: false,
  openWrap: null,
  ended: null,
};

let state = AT_REST;
const views = new Emitter<[view: MeetView]>();

/** Told the new view after every change. */
export const onMeetView = views.on;

export function meetState(): Readonly<MeetState> {
  return state;
}

function liveView(meeting: LiveMeeting): Partial<MeetView> {
  const { id, title, call, roster, words, startedBy } = meeting;
  return {
    meetingId: id,
    title,
    platform: call.platform,
    elapsed: Math.round(lastedMs(meeting) / SECOND_MS),
    roster,
    askingWhosHere: state.askingWhosHere,
    rosterUnread: isRosterUnread(meeting),
    words,
    ...(startedBy !== 'learn' && { startedBy }),
  };
}

export function meetView(): MeetView {
  const { live, earlier, offer, error, phase: stage, ended, openWrap } = state;
  const shown = offer === null ? state : { phase: 'offered' as const, status: offer };
  const isOver = stage === 'ready';
  const { meetingId = null, title = '' } = (isOver ? ended : openWrap) ?? {};
  const whyUnheard = isOver && ended?.unheardMs ? ended.unreadWhy : null;
  const about = live ? liveView(live) : { meetingId, title };
  const { phase, status } = shown;
  return {
    ...emptyMeetView(),
    phase,
    status,
    error: error ?? whyUnheard ?? null,
    earlier: earlier.length,
    ...about,
  };
}

export function publishView(): void {
  views.emit(meetView());
}

export function updateState(change: Partial<MeetState>): void {
  state = { ...state, ...change };
  publishView();
}

/** Shown to whoever asks for it, which is no news for the windows. */
export function holdOpenWrap(openWrap: Wrap): void {
  state = { ...state, openWrap };
}

export function setPhase(phase: MeetState['phase'], status: Sayable = ''): void {
  updateState({ phase, status });
}

/** Null takes the offer back. */
export function offerNotes(offer: Sayable | null): void {
  if (state.offer !== offer) updateState({ offer });
}

/** For work that began with a meeting: the change shows only while that one is live, and no other has begun. */
export function updateFor(meeting: LiveMeeting, change: Partial<MeetState>): void {
  if (state.live === meeting) updateState(change);
}

export function publishFor(meeting: LiveMeeting): void {
  updateFor(meeting, {});
}

export function isRecording(): boolean {
  return state.live !== null && isRecordingPhase(state.phase);
}

/** It is recorded, or still written up. */
export function isInHand(meeting: LiveMeeting): boolean {
  return state.live === meeting || state.earlier.includes(meeting);
}

/** Its recording has ended. The phase may by then be that of the next meeting. */
export function hasEnded(meeting: LiveMeeting): boolean {
  return state.live !== meeting || state.phase === 'wrapping';
}

/** For tests, and for a quit. */
export function forgetMeetState(): void {
  state = AT_REST;
}
