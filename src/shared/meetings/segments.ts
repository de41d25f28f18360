// What a transcript is made of. Every time in a meeting is in whole milliseconds after its start, pauses included.
import { SECOND_MS } from '../basics/time.ts';

export type MeetChannel = 'mic' | 'system';

/** A meeting is recorded in pieces. */
export const LONGEST_PIECE_MS = 45 * SECOND_MS;

/** One transcribed stretch. */
export interface MeetSegment {
  id: string;
  start: number;
  /** At least 200 ms after the start. */
  end: number;
  /** The user's microphone, or the call's sound. */
  channel: MeetChannel;
  personId: string | null;
  /** A name, or a label such as "Speaker 2". */
  speaker: string;
  speakerConfidence: number;
  text: string;
  /** The voice that was told apart from the others. */
  voice?: string;
  /** A line that the recording did not hear. */
  from?: 'meet-captions';
}
