// Whether a meeting has long been silent. It goes by words: a computer that plays music is no call.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { type LiveMeeting, meetingTime } from './live-meeting.ts';
import { isRecording, meetState } from './state.ts';

const LONG_MS = 15 * MINUTE_MS;

/** On the meeting's clock. */
function lastWordAt({ segments, pauses, clockZero }: LiveMeeting): number {
  const resumedAt = (pauses.at(-1)?.to ?? clockZero) - clockZero;
  return segments.reduce((latest, { end }) => Math.max(latest, end), resumedAt);
}

/** What could not be transcribed may have been anything. */
export function isSilent(): boolean {
  const { live } = meetState();
  if (!live || !isRecording() || live.unscheduled || live.lostWords || live.failed.length > 0) return false;
  return meetingTime(live) - lastWordAt(live) >= LONG_MS;
}
