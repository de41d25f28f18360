// Small string operations with no knowledge of any language.

export function collapseSpaces(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}

/** The same for each line of a text. Empty ones go. */
export function collapseInLines(text: string): string {
  return text
    .split(/[\r\n]+/)
    .map(collapseSpaces)
    .filter(Boolean)
    .join('\n');
}

/** The runs of text between white space. */
export function splitWords(text: string): string[] {
  return text.match(/\S+/g) ?? [];
}

export function upperFirst(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

export function lowerFirst(text: string): string {
  return text.charAt(0).toLowerCase() + text.slice(1);
}

/** How often a pattern with the `g` flag matches. */
export function countMatches(text: string, pattern: RegExp): number {
  return text.match(pattern)?.length ?? 0;
}

/** The text as a pattern that matches only itself; safe with and without the `u` flag. */
export function escapeRegExp(text: string): string {
  return text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
}

/** "1 file", "2 files". */
export function counted(count: number, singular: string, plural = `${singular}s`): string {
  return `${count} ${count === 1 ? singular : plural}`;
}

/** `"one", "two"`. */
export function quotedList(texts: readonly string[], joint = ', '): string {
  return texts.map((text) => `"${text}"`).join(joint);
}

/** "one, two and 5 more", of a list that may be long. */
export function firstOf(texts: readonly string[], most: number, joint = ', '): string {
  const more = texts.length - most;
  const end = more > 0 ? `${joint.replace(', ', ' ')}and ${more} more` : '';
  return texts.slice(0, most).join(joint) + end;
}

/** The same as a sentence that says what they are; none for an empty list. */
export const listNote = (what: string, texts: readonly string[], most: number, joint = ', ') =>
  texts.length > 0 ? [`${what}: ${firstOf(texts, most, joint)}.`] : [];

/** "one, two and three". */
export function listInWords(texts: readonly string[]): string {
  return [texts.slice(0, -1).join(', '), texts.at(-1)].filter(Boolean).join(' and ');
}
