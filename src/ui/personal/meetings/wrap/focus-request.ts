// The moment at which a meeting is to be opened, left in the window's storage by whoever opened it.
import { asRecord, isFiniteNumber, parseJson } from '../../../../shared/basics/records.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { takeWrapFocus } from '../../ask/hand-over.ts';

/** Times are shown in whole seconds, so a line may begin a little after the time that names it. */
const WITHIN_SECOND_MS = 999;

/** Null without a request for this meeting. Whatever was asked for is asked for no more. */
export function takeFocusRequest(meetingId: string): { atMs: number } | null {
  const request = asRecord(parseJson(takeWrapFocus()));
  return request.meetingId === meetingId && isFiniteNumber(request.atMs) ? { atMs: request.atMs } : null;
}

/** The line that is spoken at that moment. */
export function segmentAt(segments: readonly MeetSegment[], atMs: number): MeetSegment | undefined {
  return segments.findLast(({ start }) => start <= atMs + WITHIN_SECOND_MS) ?? segments[0];
}
