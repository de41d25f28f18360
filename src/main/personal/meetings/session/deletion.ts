// What the user is told of a deleted meeting. Its name may stay on disk for as long as the list of meetings is held.
import { said, type Said } from '../../../../shared/language/said.ts';

export const DELETED_LATER = said('This meeting is deleted as soon as the list of meetings can be written.');

/** For a meeting that was cancelled. */
export function deletionStatus(isWritten: boolean): Said {
  return isWritten
    ? said('Recording deleted')
    : said('Recording stopped. It is deleted as soon as the list of meetings can be written.');
}
