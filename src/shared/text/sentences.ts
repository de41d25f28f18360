// Where the sentence around a place in a text begins.
import { trailingRun, trimEndOf } from './spacing.ts';

const END_MARK = /[.!?…؟।]$/;
const CLOSER = /["'”’)\]]/;
const ABBREVIATION =
  /(?:^|[^a-z.])(?:mrs?|ms|dr|prof|vs|e\.g|i\.e)\.$|(?<![\p{L}\p{M}])\p{Script=Arabic}\.$/iu;
/** "No. 5", "p. 12". */
const BEFORE_NUMBER = /(?:^|[^a-z])(?:no|nr|pp?|fig|vol|ext)\.$/i;
/** "1. Buy milk". */
const LIST_NUMBER = /(?:^|\n)\s*\d{1,3}\.$/;
/** These can end a sentence too. A small letter after them shows that they do not: "at 4 p.m. on Tuesday", "6 ft. tall". */
const MAY_END =
  /(?:^|[^a-z])(?:(?:[a-z]{1,2}\.)+[a-z]|\d[ -]?[a-z]{2,3}|etc|approx|inc|ltd|co|corp|jr|sr|st|ave)\.$/i;

function endsSentence(before: string, next: string): boolean {
  const bare = trimEndOf(before, CLOSER).slice(-8);
  if (!END_MARK.test(bare) || ABBREVIATION.test(bare) || LIST_NUMBER.test(bare)) return false;
  return !(MAY_END.test(bare) && /\p{Ll}/u.test(next)) && !(BEFORE_NUMBER.test(bare) && /\d/.test(next));
}

/** Whether a word written at `offset` is the first of a sentence or of a line. */
export function opensSentence(text: string, offset: number): boolean {
  const gap = trailingRun(text.slice(0, offset), /\s/);
  const before = text.slice(0, offset - gap.length);
  if (before === '' || gap.includes('\n') || before.endsWith('。')) return true;
  return gap !== '' && endsSentence(before, text.charAt(offset));
}

/** The offset of the first character of the sentence that is under way at `offset`. "v2.1" and "Dr." end none. */
export function sentenceStart(text: string, offset: number): number {
  for (let at = offset - 1; at > 0; at--) {
    const startsWord = /[\s。]\S/.test(text.slice(at - 1, at + 1));
    if (startsWord && opensSentence(text, at)) return at;
  }
  return 0;
}

/** The sentences of a text, each without the blanks around it. */
export function sentencesOf(text: string): string[] {
  const starts = [...text.matchAll(/(?<=\s)\S/g)]
    .map(({ index }) => index)
    .filter((at) => opensSentence(text, at));
  return [0, ...starts].map((start, place) => text.slice(start, starts[place]).trim()).filter(Boolean);
}
