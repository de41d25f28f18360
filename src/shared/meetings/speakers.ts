// The speakers of a Wrap, as its page lists and renames them.
import { type Sayable } from '../language/said.ts';
import type { Wrap } from './wrap.ts';

export interface WrapSpeaker {
  /** Names the speaker when it is renamed. */
  key: string;
  name: string;
  personId: string | null;
  /** How many lines are theirs. */
  segments: number;
  /** In ms after the meeting's start. */
  firstAt: number;
  speakingMs: number;
}

export interface RenameReply {
  ok: boolean;
  message: Sayable;
  wrap: Wrap | null;
}
