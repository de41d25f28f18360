// Which word of a headline is coloured and underlined: the one that the plan names, and otherwise none.

/** What two spellings of a word have in common. */
function wordKey(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** -1 for none. */
export function accentIndex(words: readonly string[], accent = ''): number {
  const wanted = wordKey(accent);
  if (!wanted) return -1;
  const keys = words.map(wordKey);
  const exact = keys.indexOf(wanted);
  return exact === -1 ? keys.findIndex((key) => key.includes(wanted)) : exact;
}
