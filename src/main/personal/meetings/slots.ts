// What the recording of a meeting leaves to the modules that stand on it.
import { Slot } from '../../../shared/basics/slot.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { MeetSegment } from '../../../shared/meetings/segments.ts';
import type { MeetPlatform, RosterPerson } from '../../../shared/meetings/view.ts';
import type { Wrap } from '../../../shared/meetings/wrap.ts';

export interface WrapInput {
  meetingId: string;
  title: string;
  platform: MeetPlatform;
  startedAt: Date;
  durationSec: number;
  roster: RosterPerson[];
  /** With their speakers, by start. */
  segments: MeetSegment[];
  /** The language that was spoken most; empty when none was heard. */
  language: string;
  /** The user's own notes. */
  thoughts: string;
  signal: AbortSignal;
  /** Shown while the Wrap is written. */
  progress(status: Sayable): void;
}

/** Writes the Wrap. Without it, or when it fails, the transcript is kept alone. */
export const wrapBuilder = new Slot<(input: WrapInput) => Promise<Wrap>>('wrapBuilder');
