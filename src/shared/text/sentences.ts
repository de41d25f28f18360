// Where the sentence around a place in a text begins.
import { trailingRun, trimEndOf } from './spacing.ts';

const END_MARK = /[.!?…؟]$/;
const CLOSER = /["'”’)\]]/;
const ABBREVIATION = /(?:^|[^a-z.])(?:mrs?|ms|dr|prof|vs|e\.g|i\.e)\.$/i;

function endsSentence(word: string): boolean {
  const bare = trimEndOf(word, CLOSER).slice(-8);
  return END_MARK.test(bare) && !ABBREVIATION.test(bare);
}

/** Whether a word written at `offset` is the first of a sentence or of a line. */
export function opensSentence(text: string, offset: number): boolean {
  const gap = trailingRun(text.slice(0, offset), /\s/);
  const before = text.slice(0, offset - gap.length);
  return before === '' || gap.includes('\n') || before.endsWith('。') || (gap !== '' && endsSentence(before));
}

/** The offset of the first character of the sentence that is under way at `offset`. "v2.1" and "Dr." end none. */
export function sentenceStart(text: string, offset: number): number {
  for (let at = offset - 1; at > 0; at--) {
    const startsWord = /[\s。]\S/.test(text.slice(at - 1, at + 1));
    if (startsWord && opensSentence(text, at)) return at;
  }
  return 0;
}
