// Trimming and spacing in time proportional to the text. A pattern such as /\s+$/ retries from every character of
// a long run, so runs are either walked by hand here or anchored to their first character with a look-behind.

/** The text without the characters at its end that `character`, a pattern for one character, accepts. */
export function trimEndOf(text: string, character: RegExp): string {
  let end = text.length;
  while (end > 0 && character.test(text.charAt(end - 1))) end--;
  return text.slice(0, end);
}

export function trimStartOf(text: string, character: RegExp): string {
  let start = 0;
  while (start < text.length && character.test(text.charAt(start))) start++;
  return text.slice(start);
}

export function trimBothOf(text: string, character: RegExp): string {
  return trimStartOf(trimEndOf(text, character), character);
}

/** The run of accepted characters that ends the text. */
export function trailingRun(text: string, character: RegExp): string {
  return text.slice(trimEndOf(text, character).length);
}

/** What takes the place of `original` keeps the white space around it: a line that was selected whole ends in its line break. */
export function withEdgesOf(original: string, text: string): string {
  const start = original.slice(0, original.length - original.trimStart().length);
  return start + text.trim() + trailingRun(original, /\s/);
}

/** The last word before `offset`, in lower case, when only white space stands between them. */
export function wordBefore(text: string, offset: number): string {
  return trailingRun(text.slice(0, offset).trimEnd(), /[\p{L}\p{N}'’]/u).toLowerCase();
}

/** The first word from `offset` on, in lower case, when only white space stands before it. */
export function wordAfter(text: string, offset: number): string {
  return /^\s*([\p{L}\p{N}'’]+)/u.exec(text.slice(offset))?.[1]?.toLowerCase() ?? '';
}

/** A mark that joins the word before it. The dot that opens ".env", ".5", "./build" or "../src" is no such mark. */
export const CLOSING_MARK = String.raw`(?:[,!?;:]|\.(?!\.?[\p{L}\p{N}/\\]))`;

const SPACE_BEFORE_MARK = new RegExp(String.raw`(?<!\s)\s+(?=${CLOSING_MARK})`, 'gu');
const BLANKS_BEFORE_MARK = new RegExp(String.raw`(?<![ \t])[ \t]+(?=${CLOSING_MARK})`, 'gu');

/** Removes white space, line breaks included, in front of , . ! ? ; and :. */
export function closeUpMarks(text: string): string {
  return text.replace(SPACE_BEFORE_MARK, '');
}

/** As `closeUpMarks`, but line breaks stay. */
export function closeUpMarksInLines(text: string): string {
  return text.replace(BLANKS_BEFORE_MARK, '');
}

/** Removes the spaces and tabs at the end of every line. */
export function trimLineEnds(text: string): string {
  return text.replace(/(?<![ \t])[ \t]+(?=\n|$)/g, '');
}

/** Every run of spaces and tabs as one space; line breaks stay. */
export function collapseBlanks(text: string): string {
  return text.replace(/[ \t]+/g, ' ');
}
