// Meetings as they are kept, for tests.
import type { MeetSegment } from '../../../src/shared/meetings/segments.ts';
import type { RosterPerson } from '../../../src/shared/meetings/view.ts';
import type { Wrap, WrapTask } from '../../../src/shared/meetings/wrap.ts';

/** A line from the call, unless said otherwise. */
export function lineAt(
  start: number,
  end: number,
  text: string,
  fields: Partial<MeetSegment> = {},
): MeetSegment {
  return {
    id: `s${start}`,
    start,
    end,
    channel: 'system',
    personId: null,
    speaker: '',
    speakerConfidence: 0,
    text,
    ...fields,
  };
}

export function participant(name: string, fields: Partial<RosterPerson> = {}): RosterPerson {
  return { personId: null, name, role: null, source: 'new', note: '', confidence: 0, aliases: [], ...fields };
}

/** Dana's, until said otherwise. */
export function taskOf(fields: Partial<WrapTask> = {}): WrapTask {
  return {
    id: 'task_1',
    title: 'Call the bank',
    ownerPersonId: 'dana',
    ownerName: 'Dana Lee',
    mine: false,
    due: null,
    duePhrase: null,
    destination: 'none',
    sourceSegmentId: null,
    confidence: 1,
    status: 'proposed',
    risk: 'team',
    blocked: null,
    rulesApplied: [],
    externalRef: null,
    ...fields,
  };
}

export function wrapOf({ words = 'hello there', ...fields }: Partial<Wrap> & { words?: string } = {}): Wrap {
  return {
    meetingId: 'mtg_1',
    title: 'Weekly',
    platform: 'zoom',
    startedAt: new Date().toISOString(),
    durationSec: 60,
    participants: [participant('You', { personId: 'self', source: 'mic', confidence: 1 })],
    segments: [lineAt(0, 1000, words)],
    highlights: [],
    questions: [],
    tasks: [],
    rulesApplied: [],
    status: 'draft',
    recap: null,
    ...fields,
  };
}
