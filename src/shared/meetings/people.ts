// The people whom the user has met, as their pages show them.
import type { WrapTask } from './wrap.ts';

export interface PeopleEntry {
  /** The id of a known person; for a name that only stands in meetings, "name:" and its key. */
  key: string;
  name: string;
  personId: string | null;
  role: string | null;
  meetingCount: number;
  lastSeen: string | null;
}

interface InMeeting {
  meetingId: string;
  meetingTitle: string;
}

/** What one person said, owes and decided, and where they are mentioned. */
export interface PersonDossier {
  entry: PeopleEntry;
  /** Their other names. */
  aliases: string[];
  meetings: { id: string; title: string; startedAt: string; durationSec: number }[];
  said: (InMeeting & { startedAt: string; atMs: number; text: string })[];
  tasks: (InMeeting & Pick<WrapTask, 'title' | 'ownerName' | 'mine' | 'due' | 'duePhrase' | 'status'>)[];
  decisions: (InMeeting & { text: string })[];
  notes: { id: string; title: string; text: string; createdAt: string; meetingId: string | null }[];
  memory: string[];
}
