// Which word of a headline is coloured and underlined.

/** Fewer words than this have no accent of their own choosing. */
const MIN_WORDS = 3;

/** Between words that stay on one line. A telephone number is one word. */
const WITHIN = /\u00A0(?![^\u2066]*\u2069)/;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

const JOINS = /^(?:and|or|nor|&|\+|أو|او|و)$/i;
/** Figures, and marks at which a reader pauses: what matters may stand on either side. */
const HAS_PARTS = /\p{Nd}|[^\p{L}\p{M}\s](?=\s)/u;

/**
 * Whether the last word may be accented unasked. It stands out where it ends one plain phrase in which no word is longer:
 * short ones are mostly grammar. One of several that are joined would be set before the others.
 */
function standsOut(words: readonly string[]): boolean {
  const [before = '', last = ''] = words.slice(-2);
  const isJoined = JOINS.test(before) || /^و\p{L}{2}/u.test(last);
  if (words.length < MIN_WORDS || isJoined || HAS_PARTS.test(words.join(' '))) return false;
  const lengths = words.map((word) => wordKey(word).length);
  return lengths.at(-1) === Math.max(...lengths);
}

/** -1 for none. What stays on one line, such as "May 12", is accented as a whole. */
export function accentIndex(wholes: readonly string[], accent = '', isAutomatic = false): number {
  const wanted = wordKey(accent);
  const words = wholes.map((whole) => whole.split(WITHIN));
  const exact = accent ? words.findIndex((own) => own.map(wordKey).includes(wanted)) : -1;
  const found = exact === -1 && wanted ? wholes.findIndex((whole) => wordKey(whole).includes(wanted)) : exact;
  if (found !== -1) return found;
  return isAutomatic && standsOut(words.flat()) ? wholes.length - 1 : -1;
}
