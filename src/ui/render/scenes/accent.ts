// Which word of a headline is coloured and underlined.

/** Fewer words than this have no accent of their own choosing. */
const MIN_WORDS = 3;

/** Between words that stay on one line. A telephone number is one word. */
const WITHIN = /\u00A0(?![^\u2066]*\u2069)/;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/**
 * -1 for none. An automatic accent is that of the last word. What stays on one line, such as "May 12", is accented as a
 * whole, but is still several words.
 */
export function accentIndex(wholes: readonly string[], accent = '', isAutomatic = false): number {
  const wanted = wordKey(accent);
  const words = wholes.map((whole) => whole.split(WITHIN));
  const exact = accent ? words.findIndex((own) => own.map(wordKey).includes(wanted)) : -1;
  const found = exact === -1 && wanted ? wholes.findIndex((whole) => wordKey(whole).includes(wanted)) : exact;
  if (found !== -1) return found;
  return isAutomatic && words.flat().length >= MIN_WORDS ? wholes.length - 1 : -1;
}
