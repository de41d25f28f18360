// Which word of a headline is coloured and underlined.

/** Fewer words than this have no accent of their own choosing. */
const MIN_WORDS = 3;
/** An Arabic noun mostly completes the word before it, as in "مدينة نصر". */
const COMPLETES = /\p{Script=Arabic}/u;
/** Before the last item of a list. */
const LISTS = /[,;/]$|^(?:and|or|&|\+)$/i;
/** "Costa", "4b" or "2026", which may be half of a name. A headline in capitals says nothing of that. */
const NAMES = /\p{N}|^\P{L}*\p{Lu}.*\p{Ll}/u;

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** In "8 pm" or "42 cakes" the last word only says what is counted. */
const COUNTS = /\p{N}$/u;

/** Whether stress on the last word alone singles out neither one of several nor a part of a name or an amount. */
function standsAlone(words: readonly string[]): boolean {
  const [before = '', last = ''] = words.slice(-2);
  return !COMPLETES.test(last) && !LISTS.test(before) && !COUNTS.test(before) && !NAMES.test(last);
}

/** -1 for none. An automatic accent is that of the last word. */
export function accentIndex(words: readonly string[], accent = '', isAutomatic = false): number {
  const wanted = wordKey(accent);
  const keys = words.map(wordKey);
  const exact = accent ? keys.indexOf(wanted) : -1;
  const found = exact === -1 && wanted ? keys.findIndex((key) => key.includes(wanted)) : exact;
  if (found !== -1) return found;
  return isAutomatic && words.length >= MIN_WORDS && standsAlone(words) ? words.length - 1 : -1;
}
