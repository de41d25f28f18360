// What a model has answered about a meeting whose write-up is not whole yet, so that the next one asks only for the rest.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';

export interface GivenAnswers {
  byQuestion: Map<string, unknown>;
  /** The transcript as the clean-up left it. */
  tidied: readonly MeetSegment[];
}

const meetings = new Map<string, GivenAnswers>();

export function givenAnswers(meetingId: string): GivenAnswers {
  return meetings.get(meetingId) ?? { byQuestion: new Map(), tidied: [] };
}

export function keepAnswers(meetingId: string, answers: GivenAnswers): void {
  meetings.set(meetingId, answers);
}

/** The write-up is whole, or the meeting was deleted. */
export function forgetAnswers(meetingId: string): void {
  meetings.delete(meetingId);
}
