// Nothing calls it yet: how long the pieces of a recording should be.
import { MINUTE_MS } from '../basics/time.ts';

/**
 * A shorter dictation is transcribed as quickly in one piece.
 * @public Nothing calls it yet
 */
export const CHUNKING_WORTH_IT_AFTER_MS = 12_000;

const PIECE_MS = { short: 5000, usual: 10_000, long: 15_000 };

/**
 * The piece length to aim for in a dictation of about this length. Fewer pieces mean fewer seams.
 * @public Nothing calls it yet
 */
export function chunkIntervalMs(dictationMs: number): number {
  if (!Number.isFinite(dictationMs) || dictationMs <= 0) return PIECE_MS.usual;
  if (dictationMs < MINUTE_MS) return PIECE_MS.short;
  return dictationMs > 3 * MINUTE_MS ? PIECE_MS.long : PIECE_MS.usual;
}
