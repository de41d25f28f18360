// How a long sound is divided for speech-to-text, and how its words are written down.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { exactStamp } from '../transcript/clock.ts';

const CHUNK_MS = 2 * MINUTE_MS;

export interface Chunk {
  index: number;
  startMs: number;
  endMs: number;
}

export function planChunks(durationMs: number): Chunk[] {
  if (!isFiniteNumber(durationMs) || durationMs <= 0) return [];
  return Array.from({ length: Math.ceil(durationMs / CHUNK_MS) }, (_, index) => ({
    index,
    startMs: index * CHUNK_MS,
    endMs: Math.min((index + 1) * CHUNK_MS, Math.round(durationMs)),
  }));
}

/** A line for each segment that has words. */
export function formatTranscript(segments: readonly Pick<MeetSegment, 'start' | 'end' | 'text'>[]): string {
  return segments
    .filter(({ text }) => text.trim())
    .map(({ start, end, text }) => `[${exactStamp(start)}–${exactStamp(end)}] ${text.trim()}`)
    .join('\n');
}
