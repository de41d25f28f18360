// Questions with blanks to fill in: "Prepare me for my next call with {person}".
import { collapseSpaces } from '../text/strings.ts';

const SLOT = /\{([a-z][a-z\d_]*)\}/gi;

export function recipeSlots(text: string): string[] {
  return [...new Set(Array.from(text.matchAll(SLOT), ([, name = '']) => name))];
}

/** Null while a value is missing. */
export function fillRecipe(text: string, values: Readonly<Record<string, string>>): string | null {
  const valueOf = (name: string) => collapseSpaces((values[name] ?? '').replace(/[{}[\]]/g, ''));
  if (recipeSlots(text).some((name) => !valueOf(name))) return null;
  return text.replace(SLOT, (_slot, name: string) => valueOf(name));
}

/** Marks of a transcript, which are no blanks. */
const TRANSCRIPT_MARK = /^(?:sic|laughs?|inaudible|crosstalk)$/i;

/**
 * A capital begins no blank: "[Name]" may be meant as it stands. What touches a word is code, as in "list[index]". "<div>"
 * looks like a blank, and is sent as it stands the second time.
 */
const BLANK = new RegExp(
  String.raw`(?<![^\s("'“«])(?:${[
    String.raw`\{(\p{L}[\p{L}\d_ ]{0,24})\}`,
    String.raw`\[((?:\p{Ll}|\p{Lo})[\p{L}_]{0,15}(?: [\p{L}_]{1,16})?)\]`,
    '<([a-z][a-z_ ]{0,20})>',
    '_{3,}',
  ].join('|')})(?![\p{L}\d(=])`,
  'gu',
);

export interface Blank {
  index: number;
  length: number;
  /** Empty for a bare line. */
  name: string;
}

/** The first blank that is still to be filled in. */
export function unfilledBlank(text: string): Blank | null {
  for (const { index, 0: found, 1: braced, 2: bracketed, 3: angled } of text.matchAll(BLANK)) {
    if (bracketed !== undefined && TRANSCRIPT_MARK.test(bracketed)) continue;
    return { index, length: found.length, name: (braced ?? bracketed ?? angled ?? '').trim() };
  }
  return null;
}
