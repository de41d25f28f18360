// Finds where in the transcript a quoted phrase stands.
import { nameWords } from '../../../../shared/language/names.ts';
import { phraseOf, searchForm } from '../../../../shared/language/search.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';

const MIN_PHRASE_CHARS = 3;
/** The end of a quote may have been misheard or reworded. Fewer words than this could stand anywhere. */
const MIN_PREFIX_WORDS = 4;

export interface FoundSpan {
  segmentId: string;
  charStart: number;
  /** Exclusive. */
  charEnd: number;
}

type Line = Pick<MeetSegment, 'id' | 'text'>;

// A Wrap looks for hundreds of phrases in the same lines.
const foldedLines = new WeakMap<Line, string>();

function foldedOf(line: Line): string {
  const folded = foldedLines.get(line) ?? searchForm(line.text);
  foldedLines.set(line, folded);
  return folded;
}

function findFolded(lines: readonly Line[], words: readonly string[]): FoundSpan | null {
  const phrase = phraseOf(words.join(' '));
  const line = lines.find((each) => phrase.isIn(foldedOf(each)));
  const span = line && phrase.spanIn(line.text);
  return span ? { segmentId: line.id, charStart: span.start, charEnd: span.end } : null;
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
  const words = nameWords(phrase);
  if (words.length === 0) return null;
  for (let count = words.length; count === words.length || count >= MIN_PREFIX_WORDS; count--) {
    const found = findFolded(lines, words.slice(0, count));
    if (found) return found;
  }
  return null;
}
