// Which word of a headline is coloured and underlined: the one that the plan names, and no other.
import { escapeRegExp } from '../../../shared/text/strings.ts';

/** Between words that stay on one line. A telephone number is one word. */
const WITHIN = /\u00A0(?![^\u2066]*\u2069)/;
const UNBROKEN = '\u00A0';
/** A longer phrase would leave half a line empty. */
const LONGEST_PHRASE = 18;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** Keeps an accent of several words on one line, where it is coloured as one. */
export function withWholeAccent(text: string, accent = ''): string {
  const words = accent.split(/\s+/).filter(Boolean);
  if (words.length < 2 || accent.length > LONGEST_PHRASE) return text;
  const phrase = new RegExp(words.map(escapeRegExp).join(String.raw`[^\S\n]+`), 'iu');
  return text.replace(phrase, (found) => found.replace(/\s+/g, UNBROKEN));
}

/** -1 for none. What stays on one line, such as "May 12", is accented as a whole. */
export function accentIndex(wholes: readonly string[], accent = ''): number {
  const wanted = wordKey(accent);
  if (!wanted) return -1;
  const exact = wholes.findIndex((whole) => whole.split(WITHIN).map(wordKey).includes(wanted));
  return exact === -1 ? wholes.findIndex((whole) => wordKey(whole).includes(wanted)) : exact;
}
