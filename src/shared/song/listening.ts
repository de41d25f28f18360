// What the song-listening page and the song circle are asked, and what they answer.
import type { Sayable } from '../language/said.ts';

export const SONG_SAMPLE_RATE = 16_000;

/** The computer's own sound, and the room's. */
export type SongSource = 'loopback' | 'microphone';

export interface SongCapture {
  pcm: Float32Array;
  level: number;
  /** How the audio track stood at the end. */
  track?: 'ended' | 'muted' | 'live';
  error?: string;
}

export type SongHeard = Record<SongSource, SongCapture> & { ms: number };

export interface SongCircle {
  text: Sayable;
  phase: 'working' | 'done' | 'failed';
}
