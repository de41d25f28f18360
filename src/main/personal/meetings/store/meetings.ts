// Storing, deleting and outliving meetings.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { isOlderThan } from '../../../core/store/sure-date.ts';
import { untilRemoved } from '../../../core/store/until-written.ts';
import { forgetAnswers } from '../wraps/given-answers.ts';
import { noteInIndex, readIndex, withoutRow } from './meet-index.ts';
import { audioDir, wrapPath } from './paths.ts';
import { releaseAll } from './unread-audio.ts';
import { writeWrap } from './wrap-file.ts';

const log = logger('meet');

const MAX_MEETINGS = 500;

function summaryOf(wrap: Wrap): Meeting {
  return {
    id: wrap.meetingId,
    title: wrap.title,
    platform: wrap.platform,
    startedAt: wrap.startedAt,
    durationSec: wrap.durationSec,
    participantNames: wrap.participants.map(({ name }) => name),
    taskCount: wrap.tasks.filter(({ status }) => status !== 'dismissed').length,
    openQuestionCount: wrap.questions.filter(({ answer }) => answer === null).length,
    ...(wrap.writeUps && { writeUps: wrap.writeUps }),
  };
}

function removeFiles(meetingId: string): void {
  releaseAll(meetingId);
  forgetAnswers(meetingId);
  untilRemoved(wrapPath(meetingId));
  untilRemoved(audioDir(meetingId));
}

/** Newest first. */
export function listMeetings(): Meeting[] {
  return readIndex().meetings;
}

/** For Wraps that are stored already. */
export function listWraps(wraps: readonly Wrap[]): void {
  noteInIndex(({ meetings }) => {
    const listed = new Set(wraps.map(({ meetingId }) => meetingId));
    const others = meetings.filter(({ id }) => !listed.has(id));
    const newestFirst = [...wraps.map(summaryOf), ...others].toSorted((first, second) =>
      second.startedAt.localeCompare(first.startedAt),
    );
    // Who keeps meetings until they delete them keeps all of them.
    const kept = (getSettings().meet.retentionDays ?? 0) > 0 ? MAX_MEETINGS : newestFirst.length;
    for (const { id } of newestFirst.slice(kept)) removeFiles(id);
    return { meetings: newestFirst.slice(0, kept) };
  });
}

/** False when it should have been stored and was not. In incognito nothing is. */
export function saveWrap(wrap: Wrap): boolean {
  if (isIncognito()) return true;
  if (!writeWrap(wrap)) return false;
  listWraps([wrap]);
  return true;
}

/** With its Wrap and its sound. False when the list of meetings can only be written later. */
export function deleteMeeting(meetingId: string): boolean {
  removeFiles(meetingId);
  return noteInIndex(({ meetings }) => ({ meetings: withoutRow(meetings, meetingId) }));
}

/** When the meeting began, which its id tells; after everybody for an id of another kind. */
function beganAt(meetingId: string): number {
  return Number.parseInt(/^mtg_([0-9a-z]+)_/.exec(meetingId)?.[1] ?? '', 36) || Infinity;
}

/** Deletes a cancelled meeting as well, and forgets whoever was met in it for the first time. */
export function purgeMeeting(meetingId: string): boolean {
  const began = beganAt(meetingId);
  const isWritten = deleteMeeting(meetingId);
  return (
    noteInIndex(({ people }) => {
      const metBefore = people.filter(
        ({ lastSeenMeetingId, createdAt }) =>
          lastSeenMeetingId !== meetingId || Date.parse(createdAt) < began,
      );
      const forgotten = people.length - metBefore.length;
      if (forgotten > 0)
        log.info(`forgot ${forgotten} person(s) whose only sighting was the cancelled meeting`);
      return { people: metBefore };
    }) && isWritten
  );
}

/** Deletes what began more than so many days ago, and says how many that were. 0 keeps everything. */
export function pruneMeetings(days: number): number {
  if (!Number.isFinite(days) || days <= 0) return 0;
  const old = listMeetings().filter(({ startedAt }) => isOlderThan(days * DAY_MS, Date.parse(startedAt)));
  if (old.length === 0) return 0;
  for (const { id } of old) removeFiles(id);
  noteInIndex(({ meetings }) => ({ meetings: meetings.filter((meeting) => !old.includes(meeting)) }));
  log.info(`retention: removed ${old.length} meeting(s) older than ${counted(days, 'day')}`);
  return old.length;
}
