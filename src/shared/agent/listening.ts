// What the main process tells the card's microphone and its speaker.
import { clamp } from '../basics/numbers.ts';

export interface ListenRequest {
  /** "hold" records until it is told to stop; "handsfree" also ends at a silence. */
  mode: 'hold' | 'handsfree';
  silenceMs: number;
  /** The run that is being spoken to. */
  replyTo: string | null;
  trigger: 'wake' | 'key';
  /** Live mode's listening goes on however long nobody speaks. */
  live?: boolean;
}

export type PlaybackCommand =
  | { type: 'stop' | 'pause' | 'resume' }
  | { type: 'rate' | 'volume'; value: number };

/** A spoken request that could not be transcribed yet, or that waits for the browser. */
export interface KeptRequest {
  id: string;
  at: number;
  durationMs: number;
  /** What was said, once it is known. */
  words: string;
}

/** The speed of the agent's voice. Anything that is not a speed counts as the normal one. */
export function speechRateOf(value: unknown): number {
  return clamp(Number(value) || 1, 0.5, 3);
}
