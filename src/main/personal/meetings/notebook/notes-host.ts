// Tells the notes which meeting a note is for, and keeps the copy of a meeting's own notes on its Wrap.
import type { Meeting } from '../../../../shared/meetings/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { migrateMeetingThoughts } from '../../notes/notebook/meeting-notes.ts';
import type { MeetingRef } from '../../notes/slots.ts';
import { readNotesAhead } from '../../notes/store/notes.ts';
import { setLiveThoughts } from '../session/live-transcript.ts';
import { changeWrap, wrapFor } from '../session/open-wrap.ts';
import { meetState } from '../session/state.ts';
import { listMeetings } from '../store/meetings.ts';

const MIGRATION_DELAY_MS = 4 * SECOND_MS;

function refOf({ id, title }: MeetingRef): MeetingRef {
  return { id, title: title || 'Meeting' };
}

function newestMeeting(at: number): MeetingRef | null {
  const began = ({ startedAt }: Meeting) => Date.parse(startedAt) || 0;
  const [first, ...others] = listMeetings().filter((meeting) => began(meeting) <= at);
  if (!first) return null;
  return refOf(others.reduce((latest, each) => (began(each) > began(latest) ? each : latest), first));
}

function mirror(meetingId: string, thoughts: string): void {
  if (setLiveThoughts(thoughts, meetingId)) return;
  if ((wrapFor(meetingId)?.thoughts ?? '') !== thoughts)
    changeWrap(meetingId, (wrap) => ({ ...wrap, thoughts }));
}

export const notesHost = {
  /** Also while it is written up. */
  live(at: number): MeetingRef | null {
    const { live } = meetState();
    return live && live.clockZero <= at ? refOf(live) : null;
  },
  recent: newestMeeting,
  mirror,
};

/** Older versions kept the notes in the Wraps alone. */
async function moveNotes(): Promise<void> {
  try {
    await readNotesAhead();
    await migrateMeetingThoughts(function* () {
      for (const { id, title, startedAt } of listMeetings())
        yield { id, title, startedAt, thoughts: wrapFor(id)?.thoughts };
    });
  } catch (error) {
    logger('notes').warn('the meeting notes could not be moved in yet — trying again next start:', error);
  }
}

let timer: Timer | undefined;

export function startMovingNotes(): void {
  timer = setTimeout(() => void moveNotes(), MIGRATION_DELAY_MS);
  timer.unref();
}

export function stopMovingNotes(): void {
  clearTimeout(timer);
}
