// Opening what is kept of a meeting.
import { SaidError } from '../../../shared/basics/failures.ts';
import { said } from '../../../shared/language/said.ts';
import { dorvane } from '../bridge.ts';

/** Throws, in words for the user, when there is nothing to open. */
export async function openMeetingWrap(meetingId: string): Promise<void> {
  if (!(await dorvane.meet.open(meetingId))) throw new SaidError(said('That meeting is no longer saved.'));
  await dorvane.window.openWrap();
}
