// The transcript of a live meeting, as the window beside the call shows it.
import type { Sayable } from '../language/said.ts';
import type { MeetPhase } from './view.ts';

export interface LiveLine {
  id: string;
  /** On the meeting's clock. */
  atMs: number;
  /** The user's own name is followed by " (You)". */
  speaker: string;
  text: string;
}

export interface LiveTranscript {
  phase: MeetPhase;
  meetingId: string | null;
  title: string;
  lines: LiveLine[];
  /** The user's own notes. */
  thoughts: string;
  /** Why there may be no lines yet. */
  note?: Sayable;
  /** Where Google Meet's captions come from; absent for any other call. */
  captions?: 'reading' | 'off' | 'no-helper';
}
