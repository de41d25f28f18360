// Cuts a text into pieces of whole sentences, each short enough to be spoken soon.
import { opensSentence } from '../../../../shared/text/sentences.ts';

const PIECE_TARGET_CHARS = 140;

/** A mark ends a sentence only where a space or the end follows, so "2.5 million" and "example.com" stay whole. */
const SENTENCE_END = /(?<![.!?؟…।])[.!?؟…।]+["'”’»)\]]*(?:\s+|$)/g;

function sentencesOf(text: string): string[] {
  const sentences: string[] = [];
  let start = 0;
  for (const { 0: mark, index } of text.matchAll(SENTENCE_END)) {
    const end = index + mark.length;
    if (!opensSentence(text, end)) continue;
    sentences.push(text.slice(start, end));
    start = end;
  }
  return [...sentences, text.slice(start)];
}

/** With `isFirstAlone` the first piece is a single sentence, which can be heard soonest. */
export function speechPieces(
  text: string,
  target = PIECE_TARGET_CHARS,
  { isFirstAlone = false } = {},
): string[] {
  const pieces: string[] = [];
  let piece = '';
  for (const sentence of sentencesOf(text)) {
    const mustClose = isFirstAlone && pieces.length === 0;
    if (piece && (mustClose || piece.length + sentence.length > target)) {
      pieces.push(piece);
      piece = '';
    }
    piece += sentence;
  }
  return [...pieces, piece].map((each) => each.trim()).filter(Boolean);
}
