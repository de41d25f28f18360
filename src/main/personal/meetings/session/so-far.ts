// Keeps what has been transcribed until a meeting is written up. It lies in the meeting's Wrap, which is on no list yet, so
// that nobody changes or deletes what the write-up is about to replace. Should the program end meanwhile, the next start
// lists it, and writes it up.
import path from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { MAX_WRITE_UPS, type Wrap } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { untilRemoved } from '../../../core/store/until-written.ts';
import { withoutCopies } from '../../../core/store/second-copy.ts';
import { fileNamesIn } from '../../../core/store/upkeep.ts';
import { listMeetings, listWraps } from '../store/meetings.ts';
import { wrapPath } from '../store/paths.ts';
import { loadWrap, writeWrap } from '../store/wrap-file.ts';
import { segmentsSoFar } from './attributed.ts';
import { bareWrap, tooLittle, transcriptAlone } from './bare-wrap.ts';
import { type LiveMeeting, meetingTime } from './live-meeting.ts';

const SAVE_EVERY_MS = 10 * SECOND_MS;
const CUT_SHORT = 'the program ended';

export function forgetSoFar({ id }: LiveMeeting): void {
  untilRemoved(wrapPath(id));
}

export function keepForNextStart(meeting: LiveMeeting, bare: Wrap): void {
  // What is said while a job is shown is never kept.
  if (isIncognito() || meeting.startedBy === 'learn') forgetSoFar(meeting);
  else writeWrap({ writeUps: 1, ...bare });
}

export function saveSoFar(meeting: LiveMeeting): void {
  const segments = segmentsSoFar(meeting);
  const isTooShort = tooLittle(meeting, segments) !== null;
  if (isTooShort && segments.length === 0) return;
  const bare = bareWrap(meeting, segments, CUT_SHORT);
  keepForNextStart(meeting, isTooShort ? { ...transcriptAlone(bare), writeUps: MAX_WRITE_UPS } : bare);
  meeting.savedAt = meetingTime(meeting);
}

export function saveNowAndThen(meeting: LiveMeeting): void {
  if (meetingTime(meeting) - meeting.savedAt >= SAVE_EVERY_MS) saveSoFar(meeting);
}

/**
 * Those that were cut short; and all of them, when a damaged list has taken its meetings along. One whose file is held
 * now is listed at the next start.
 */
export function listUnlisted(): void {
  const known = new Set(listMeetings().map(({ id }) => path.basename(wrapPath(id))));
  const unlisted = withoutCopies(fileNamesIn(path.dirname(wrapPath(''))))
    .filter((name) => !known.has(name))
    .map((name) => orElse(() => loadWrap(path.parse(name).name), null))
    .filter((wrap) => wrap !== null);
  const missing = unlisted.filter(({ writeUps }) => writeUps || known.size === 0);
  if (missing.length === 0) return;
  logger('meet').info(`listed what no list had: ${missing.map(({ meetingId }) => meetingId).join(', ')}`);
  listWraps(missing);
}
