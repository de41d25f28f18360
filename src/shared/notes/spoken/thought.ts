// One thing that was said: a note, a reminder or an alarm.
import type { Moment } from '../../times/moment.ts';

export interface Thought {
  kind: 'note' | 'reminder' | 'alarm';
  /** As it was said. */
  text: string;
  /** What to remind of, without the words that ask and those of the time. May be empty. */
  what: string;
  /** Empty for a note, and where no time was understood. */
  times: readonly Moment[];
  /** Whether the words ask for it. An appointment among notes gets its reminder unasked, and an alarm without a time is a note. */
  asked: boolean;
  /** Whether all that was said of its time was understood. Otherwise it has at most one time, the earliest that was named. */
  sure: boolean;
  /** What was said before it may be a request of its own, as in "book a table and remind me at five". */
  mayBeTwo?: true;
}

export const note = (text: string): Thought => ({
  kind: 'note',
  text,
  what: text,
  times: [],
  asked: false,
  sure: true,
});
