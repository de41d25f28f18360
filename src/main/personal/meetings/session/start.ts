// Beginning to record a meeting, and pausing it.
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { StartReason } from '../../../../shared/meetings/wrap.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { startRefusal } from '../../../core/lifecycle/start-gate.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { pauseMedia } from '../../../speech/quiet/quiet.ts';
import { calendarEventFor } from '../calendar/link.ts';
import { titleWithEvent } from '../calendar/match.ts';
import { type DetectedCall, noCall } from '../calls/detect-call.ts';
import { resetRosterDiagnostics } from '../roster/diagnostics.ts';
import { buildRoster } from '../roster/names.ts';
import { beginDiarising } from '../voices/host/meeting-voices.ts';
import {
  destroyRecorderWindow,
  recorderFinished,
  startRecorder,
  stopRecorder,
} from '../windows/recorder-window.ts';
import { heldCall, holdCall } from './held-call.ts';
import { createLiveMeeting, type LiveMeeting, meetingTime } from './live-meeting.ts';
import { recorderLost } from './recorder-reports.ts';
import { selfSettings, startRosterPolling } from './roster-poll.ts';
import { isRecording, meetState, onMeetView, publishFor, setPhase, updateState } from './state.ts';
import { firstTitle } from './titles.ts';
import { startViewTick } from './view-tick.ts';

const log = logger('meet');

const RECORDER_PATIENCE_MS = 10 * SECOND_MS;

export interface StartOptions {
  /** Notes without a call. */
  unscheduled?: boolean;
  reason?: StartReason;
}

async function linkCalendar(meeting: LiveMeeting): Promise<void> {
  const { platform, code } = meeting.call;
  const { event, state } = await calendarEventFor(
    { platform, code, title: meeting.title },
    meeting.clockZero,
  );
  meeting.calendarState = state;
  if (!event) return;
  meeting.google = event;
  meeting.title = titleWithEvent(meeting.title, event);
  publishFor(meeting);
}

function newMeeting(given: DetectedCall | undefined, options: StartOptions): LiveMeeting {
  const { unscheduled = false, reason = 'user' } = options;
  const { linkCalendar: links = true, language = 'auto' } = getSettings().meet;
  const call = (unscheduled ? undefined : (given ?? heldCall())) ?? noCall();
  const helper = isBrowserConnected() ? 'connected' : 'not-connected';
  return createLiveMeeting({
    title: firstTitle(call, reason, unscheduled),
    call,
    startedBy: reason,
    unscheduled,
    roster: buildRoster([], selfSettings(call.platform), []),
    languageOverride: language === 'auto' ? null : language,
    calendarState: unscheduled || links ? 'not-checked' : 'off',
    helper: call.platform === 'google_meet' ? helper : 'n/a',
  });
}

/** The recorder delivers the last words of the meeting before. That one is then written up beside the new one. */
async function recorderIsFree(): Promise<boolean> {
  const { live: before } = meetState();
  if (!before) return true;
  if (!(await recorderFinished())) destroyRecorderWindow();
  return meetState().live === null || meetState().live === before;
}

/** Notes without a call are of what is said near the microphone. Whoever shows a job may be heard in a call too. */
function record({ unscheduled, startedBy }: LiveMeeting, offsetMs: number): void {
  const isNote = unscheduled && startedBy !== 'learn';
  startRecorder({ offsetMs, ...(isNote && { only: 'microphone' }) }, recorderLost);
}

/** Without a call, the one that is going on now. Whether it started is told by `isRecording`. */
export async function startMeeting(call?: DetectedCall, options: StartOptions = {}): Promise<void> {
  // What is said while a job is shown is read to its end, and then discarded.
  if (isRecording() || meetState().live?.startedBy === 'learn') return;
  const refusal = startRefusal();
  if (refusal) return log.info(`not starting: ${refusal}`);
  // At once where it can, since a caller may go on with the meeting.
  if (meetState().live && !(await recorderIsFree())) return;

  const { live: before, earlier } = meetState();
  const meeting = newMeeting(call, options);
  beginDiarising(meeting.id);
  resetRosterDiagnostics();
  if (meeting.call.platform !== 'unknown') holdCall(meeting.call);
  updateState({
    live: meeting,
    earlier: before ? [...earlier, before] : earlier,
    offer: null,
    phase: 'starting',
    status: said('Starting'),
    error: null,
    askingWhosHere: false,
    openWrap: null,
  });
  record(meeting, 0);
  if (getSettings().meet.pauseOtherAudio) void pauseMedia(true, 'meet', { mute: false });
  startViewTick();
  if (meeting.unscheduled) return;
  startRosterPolling();
  if (meeting.calendarState !== 'off') void linkCalendar(meeting);
}

/** Waits until the recorder of a meeting that starts has said whether it records. */
export async function recorderAnswered(): Promise<void> {
  if (meetState().phase !== 'starting') return;
  const answer = Promise.withResolvers<void>();
  const unsubscribe = onMeetView(({ phase }) => {
    if (phase !== 'starting') answer.resolve();
  });
  await within(RECORDER_PATIENCE_MS, answer.promise, undefined);
  unsubscribe();
}

export function pauseMeeting(pause: boolean): void {
  const { live, phase } = meetState();
  if (!live) return;
  if (phase !== (pause ? 'recording' : 'paused'))
    return log.info(`${pause ? 'pause' : 'resume'} asked for while ${phase} — nothing to change`);
  if (pause) {
    stopRecorder();
    live.pauses.push({ from: Date.now(), to: Infinity });
    return setPhase('paused', said('Paused'));
  }
  const last = live.pauses.at(-1);
  if (last?.to === Infinity) last.to = Date.now();
  record(live, meetingTime(live));
  setPhase('recording', said('Recording'));
}
