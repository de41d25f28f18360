// Which word of a headline is coloured and underlined.

/** Fewer words than this have no accent of their own choosing. */
const MIN_WORDS = 3;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** -1 for none. An automatic accent is that of the last word. */
export function accentIndex(words: readonly string[], accent = '', isAutomatic = false): number {
  const wanted = wordKey(accent);
  const keys = words.map(wordKey);
  const exact = accent ? keys.indexOf(wanted) : -1;
  const found = exact === -1 && wanted ? keys.findIndex((key) => key.includes(wanted)) : exact;
  if (found !== -1) return found;
  return isAutomatic && words.length >= MIN_WORDS ? words.length - 1 : -1;
}
