// Corrects a selection of any length: a long one goes to the model in pieces, a few at a time.
import type { FixProgress } from '../../../../shared/commands/fix-state.ts';
import { logger } from '../../../core/log/logger.ts';
import { GroqAuthError } from '../../../core/routes/retry-rules.ts';

const log = logger('fix');

const CHUNK_TARGET_CHARS = 6000;
const CHUNK_CONCURRENCY = 3;
/** A single paragraph is cut at its sentences only when it is this many times the target. */
const OVERLONG = 1.5;

const PARAGRAPH_BREAK = /(\r?\n\s*\n)/;
const SENTENCE_GAP = /(?<=[.!?…])(\s+)/;

export interface Correction {
  text: string;
  /** Some of the text, or all, could not be corrected and stands as it was. */
  incomplete: boolean;
}

/** Gives the corrected text, or the empty text when nothing could be done. */
type Correct = (text: string) => Promise<string>;

function pack(parts: readonly string[]): string[] {
  const pieces: string[] = [];
  let piece = '';
  for (const part of parts) {
    if (piece && piece.length + part.length > CHUNK_TARGET_CHARS) {
      pieces.push(piece);
      piece = '';
    }
    piece += part;
  }
  return piece ? [...pieces, piece] : pieces;
}

/** Joined again, the pieces are the text exactly. */
export function splitForFix(text: string): string[] {
  if (text.length <= CHUNK_TARGET_CHARS) return [text];
  const pieces = pack(text.split(PARAGRAPH_BREAK));
  return pieces.length === 1 && text.length > CHUNK_TARGET_CHARS * OVERLONG
    ? pack(text.split(SENTENCE_GAP))
    : pieces;
}

/** The model's answer comes back trimmed, and the white space around a piece is the break to its neighbours. */
async function correctPiece(piece: string, correct: Correct): Promise<Correction> {
  const words = piece.trim();
  if (!words) return { text: piece, incomplete: false };
  const answer = (await correct(words)).trim();
  return { text: answer ? piece.replace(words, () => answer) : piece, incomplete: !answer };
}

export async function correctLongSelection(
  text: string,
  correct: Correct,
  onProgress: (progress: FixProgress) => void,
): Promise<Correction> {
  const pieces = splitForFix(text);
  const total = pieces.length;
  if (total === 1) return correctPiece(text, correct);
  log.info(`${text.length.toLocaleString('en-US')} characters — correcting it in ${total} pieces`);
  onProgress({ done: 0, total });

  const results: Correction[] = [];
  const waiting = pieces.entries();
  let done = 0;
  let signedOut = false;
  async function work(): Promise<void> {
    for (const [index, piece] of waiting) {
      results[index] = await correctPiece(piece, correct).catch((error: unknown) => {
        signedOut ||= error instanceof GroqAuthError;
        if (signedOut) throw error;
        log.warn(`piece ${index + 1} of ${total} could not be corrected — keeping it as it was:`, error);
        return { text: piece, incomplete: true };
      });
      // The chip already shows the failure, and progress would replace it.
      if (signedOut) return;
      onProgress({ done: ++done, total });
    }
  }
  await Promise.all(Array.from({ length: CHUNK_CONCURRENCY }, work));
  return {
    text: results.map((result) => result.text).join(''),
    incomplete: results.some((result) => result.incomplete),
  };
}
