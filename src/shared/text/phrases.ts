// Builds patterns from lists of English words and phrases. A list is a piece of a regular expression with "|"
// between its entries, in which a blank stands for any run of white space and "'?" for an optional apostrophe,
// straight or curly. So a list must not hold a blank inside square brackets.

/** A group that matches any entry of the lists. */
export function anyOf(...lists: string[]): string {
  return `(?:${lists.join('|').replaceAll(' ', '\\s+').replaceAll("'?", "['’]?")})`;
}

/** Finds any entry of the lists as whole words, in any case. */
export function wholeWords(...lists: string[]): RegExp {
  return new RegExp(`\\b${anyOf(...lists)}\\b`, 'i');
}

/** Matches a text that begins with an entry of the lists, as whole words, in any case. */
export function openingWords(...lists: string[]): RegExp {
  return new RegExp(`^${anyOf(...lists)}\\b`, 'i');
}

/** Matches a text that is nothing but an entry of the lists, in any case. */
export function wholeText(...lists: string[]): RegExp {
  return new RegExp(`^${anyOf(...lists)}$`, 'i');
}

/** The text with a blank in place of every match of a pattern that captures nothing. */
export function blankOut(text: string, pattern: RegExp): string {
  return text.split(pattern).join(' ');
}

/** The words of a text that lists them with blanks between. */
export function wordSet(...lists: string[]): ReadonlySet<string> {
  return new Set(lists.flatMap((list) => list.split(' ')));
}
