// Notices calls, and records, offers or ignores them as the user wants it.
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import type { MeetView } from '../../../../shared/meetings/view.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { decideOnCall } from '../calls/decide.ts';
import type { DetectedCall } from '../calls/detect-call.ts';
import type { CallEnd } from '../calls/detector.ts';
import { plannedMeetingFor } from '../calendar/link.ts';
import { heldCall, stopWatchingCalls, watchCalls } from './held-call.ts';
import { startMeeting } from './start.ts';
import { isSilent } from './silence.ts';
import { isRecording, meetState, meetView, offerNotes, publishView } from './state.ts';
import { stopMeeting } from './stop.ts';
import { platformName } from './titles.ts';

const log = logger('meet');

/** A meeting that was started by hand takes the first call that is found. */
function joinsLiveMeeting(call: DetectedCall): boolean {
  const { live } = meetState();
  if (!live || live.unscheduled || live.call.platform !== 'unknown' || call.platform === 'unknown')
    return false;
  live.call = call;
  publishView();
  return true;
}

/** False while another meeting is recorded. The write-up of the last one goes on beside a new one. */
function callFound(call: DetectedCall): boolean {
  if (joinsLiveMeeting(call)) return true;
  if (isRecording()) return false;
  takeCall(call);
  return true;
}

function takeCall(call: DetectedCall): void {
  const { meet } = getSettings();
  const mayBePlanned =
    meet.calendarMeetings && call.platform === 'google_meet' && !meet.neverFor?.includes(call.platform);
  const planned = mayBePlanned ? plannedMeetingFor(call.code ?? call.title) : null;
  const decision = decideOnCall(call, meet, planned !== null);
  if (decision.action === 'ignore') return log.info(`a call was found, but ${decision.why}`);
  if (decision.action === 'offer')
    return offerNotes(said('{app} call — take notes?', { app: platformName(call.platform) }));
  if (decision.reason === 'calendar' && planned?.summary) call.title = planned.summary;
  void startMeeting(call, { reason: decision.reason });
}

function callJoined(call: DetectedCall): void {
  if (isRecording()) return;
  const decision = decideOnCall(call, getSettings().meet, false);
  if (decision.action === 'start' && decision.reason === 'join') void startMeeting(call, { reason: 'join' });
}

const REASONS: Record<CallEnd, string> = {
  over: 'the call ended',
  silence: 'nobody has spoken for long',
};

function callEnded(end: CallEnd): void {
  offerNotes(null);
  const { live } = meetState();
  if (live && isRecording() && !live.unscheduled) void stopMeeting(REASONS[end]);
}

/** Does nothing while it watches already. */
function startMeetWatcher(): void {
  watchCalls({ onStart: callFound, onJoin: callJoined, onEnd: callEnded, isRecording, isSilent });
}

export const stopMeetWatcher = stopWatchingCalls;

/** Once started it watches until the program ends, so that a meeting which was started by hand ends with its call. */
export function followWatchSettings({ meet }: Pick<Settings, 'meet'>): void {
  if (meet.autoDetect !== 'off' || meet.calendarMeetings || meet.joinAuto) startMeetWatcher();
  if (meet.autoDetect === 'off') offerNotes(null);
}

/** "always": never offered again for that program. */
export function declineMeeting(choice: 'once' | 'always'): MeetView {
  const call = heldCall();
  const { neverFor = [] } = getSettings().meet;
  if (choice === 'always' && call && !neverFor.includes(call.platform))
    setSettings({ meet: { neverFor: [...neverFor, call.platform] } });
  offerNotes(null);
  return meetView();
}
