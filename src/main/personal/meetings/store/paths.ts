// Where meetings lie in the data folder: "meet.json" lists them, "meet" holds the Wraps, "meet-audio" the kept sound, and "meet-unread"
// that which is still to be transcribed.
import { dataPath } from '../../../core/store/data-folder.ts';

const MAX_NAME_LENGTH = 80;

export const INDEX_FILE = 'meet.json';

/** The meeting's id as the name of a file. */
function safeName(meetingId: string): string {
  return (meetingId || 'unknown').replace(/[^\w-]/g, '_').slice(0, MAX_NAME_LENGTH);
}

export function wrapPath(meetingId: string): string {
  return dataPath('meet', `${safeName(meetingId)}.json`);
}

export function audioDir(meetingId: string): string {
  return dataPath('meet-audio', safeName(meetingId));
}

export function unreadDir(meetingId: string): string {
  return dataPath('meet-unread', safeName(meetingId));
}
