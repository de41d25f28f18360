// Opening what is kept of a meeting.
import { dorvane } from '../bridge.ts';

export async function openMeetingWrap(meetingId: string): Promise<void> {
  await dorvane.meet.open(meetingId);
  await dorvane.window.openWrap();
}
