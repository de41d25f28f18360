// What every window shows of meetings. There is at most one live meeting, and one open Wrap.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import {
  emptyMeetView,
  isRecordingPhase,
  type MeetPhase,
  type MeetView,
} from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { type LiveMeeting, meetingTime } from './live-meeting.ts';

interface MeetState {
  live: LiveMeeting | null;
  phase: MeetPhase;
  status: string;
  /** A sentence for the user. It stays until the next meeting starts. */
  error: string | null;
  askingWhosHere: boolean;
  /** The last meeting's, or the one that the user opened. */
  openWrap: Wrap | null;
}

const AT_REST: MeetState = {
  live: null,
  phase: 'idle',
  status: '',
  error: null,
  askingWhosHere: false,
  openWrap: null,
};

let state = AT_REST;
const views = new Emitter<[view: MeetView]>();

/** Told the new view after every change. */
export const onMeetView = views.on;

export function meetState(): Readonly<MeetState> {
  return state;
}

function liveView(meeting: LiveMeeting): Partial<MeetView> {
  const { id, title, call, roster, rosterAdmitted, rosterConfirmed, words, startedBy } = meeting;
  return {
    meetingId: id,
    title,
    platform: call.platform,
    elapsed: Math.max(0, Math.round(meetingTime(meeting) / SECOND_MS)),
    roster,
    askingWhosHere: state.askingWhosHere,
    rosterUnread: rosterAdmitted && !rosterConfirmed,
    words,
    ...(startedBy !== 'learn' && { startedBy }),
  };
}

export function meetView(): MeetView {
  const { live, phase, status, error, openWrap } = state;
  const about = live
    ? liveView(live)
    : { meetingId: openWrap?.meetingId ?? null, title: openWrap?.title ?? '' };
  return { ...emptyMeetView(), phase, status, error, ...about };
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

export function setPhase(phase: MeetPhase, status = ''): void {
  updateState({ phase, status });
}

/** For work that began with a meeting: the change shows only while that one is live. */
export function publishFor(meeting: LiveMeeting): void {
  if (state.live === meeting) publishView();
}

export function isRecording(): boolean {
  return state.live !== null && isRecordingPhase(state.phase);
}

/** For tests, and for a quit. */
export function forgetMeetState(): void {
  state = AT_REST;
}
