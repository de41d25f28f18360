// Finds where in the transcript a quoted phrase stands.
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { normalise } from './compare.ts';

const MIN_PHRASE_CHARS = 3;
/** The end of a quote may have been misheard or reworded. Fewer words than this could stand anywhere. */
const MIN_PREFIX_WORDS = 4;

export interface FoundSpan {
  segmentId: string;
  charStart: number;
  /** Exclusive. */
  charEnd: number;
}

/** A text as `normalise` writes it, and where each of its characters stood. */
interface Folded {
  text: string;
  starts: number[];
  ends: number[];
}

type Line = Pick<MeetSegment, 'id' | 'text'>;

// A Wrap looks for hundreds of phrases in the same lines.
const foldedLines = new WeakMap<Line, Folded>();

function fold(text: string): Folded {
  const folded: Folded = { text: '', starts: [], ends: [] };
  let at = 0;
  for (const character of text) {
    const isSpace = /\s/.test(character);
    const kept = isSpace ? ' ' : character.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
    if (!isSpace || (folded.text && !folded.text.endsWith(' '))) {
      folded.text += kept;
      for (let unit = 0; unit < kept.length; unit++) {
        folded.starts.push(at);
        folded.ends.push(at + character.length);
      }
    }
    at += character.length;
  }
  return folded;
}

function foldedOf(line: Line): Folded {
  const folded = foldedLines.get(line) ?? fold(line.text);
  foldedLines.set(line, folded);
  return folded;
}

function findFolded(lines: readonly Line[], phrase: string): FoundSpan | null {
  for (const line of lines) {
    const { text, starts, ends } = foldedOf(line);
    const at = text.indexOf(phrase);
    const [charStart, charEnd] = [starts[at], ends[at + phrase.length - 1]];
    if (charStart !== undefined && charEnd !== undefined) return { segmentId: line.id, charStart, charEnd };
  }
  return null;
}

/** Word for word, or else whatever the case and the punctuation, or else by all but the last words. */
export function findSpan(lines: readonly Line[], quote: string): FoundSpan | null {
  const phrase = quote.trim();
  if (phrase.length < MIN_PHRASE_CHARS) return null;
  const exact = lines.find(({ text }) => text.includes(phrase));
  if (exact) {
    const charStart = exact.text.indexOf(phrase);
    return { segmentId: exact.id, charStart, charEnd: charStart + phrase.length };
  }
  const words = normalise(phrase).split(' ').filter(Boolean);
  if (words.length === 0) return null;
  for (let count = words.length; count === words.length || count >= MIN_PREFIX_WORDS; count--) {
    const found = findFolded(lines, words.slice(0, count).join(' '));
    if (found) return found;
  }
  return null;
}
