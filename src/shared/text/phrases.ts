// Builds patterns from lists of English words and phrases. A list is a piece of a regular expression with "|"
// between its entries, in which a blank stands for any run of white space, " ?" for a blank that may be missing, and
// "'?" for an optional apostrophe, straight or curly. So a list must not hold a blank inside square brackets.
// For lists that are plain text, see word-sets.ts.

/** A group that matches any entry of the lists. */
export function either(...lists: string[]): string {
  return `(?:${lists.join('|').replaceAll(' ?', '\\s*').replaceAll(' ', '\\s+').replaceAll("'?", "['’]?")})`;
}

/** Finds any entry of the lists as whole words, in any case. */
export function wholeWords(...lists: string[]): RegExp {
  return new RegExp(`\\b${either(...lists)}\\b`, 'i');
}

/** Matches a text that begins with an entry of the lists, as whole words, in any case. */
export function openingWords(...lists: string[]): RegExp {
  return new RegExp(`^${either(...lists)}\\b`, 'i');
}

/** Matches a text that is nothing but an entry of the lists, in any case. */
export function wholeText(...lists: string[]): RegExp {
  return new RegExp(`^${either(...lists)}$`, 'i');
}

/** The pieces one after another, in any case and with Unicode classes. */
export function joinedPattern(...pieces: string[]): RegExp {
  return new RegExp(pieces.join(''), 'iu');
}

const SENTENCE_END = /(?:[.?!]|\b(?:and|also|then|now|but|oh|wait|hey))[\s,]*$/i;

/** Whether what follows a dictated text begins a sentence of its own, as a command at its end has to. */
export function endsSentence(text: string): boolean {
  return SENTENCE_END.test(text);
}

/** The text with a blank in place of every match of a pattern that captures nothing. */
export function blankOut(text: string, pattern: RegExp): string {
  return text.split(pattern).join(' ');
}
