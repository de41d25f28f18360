// Collapses a phrase that the recogniser got stuck on, in any script.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOnlyNumbers } from './numbers.ts';

/** What is said three times is meant. */
const FEWEST_COPIES = 4;
/** "No, no, no, no, you pay": a single word is said more often, unless nothing else is said. */
const FEWEST_OF_WORD = 6;
const LONGEST_PHRASE = 6;

function withoutMarks(word = ''): string {
  return trimEndOf(word, /[^\p{L}\p{M}\p{N}]/u);
}

/** How often the phrase of `length` words at `start` occurs back to back. */
function copiesAt(forms: readonly string[], start: number, length: number): number {
  const phrase = forms.slice(start, start + length);
  if (phrase.includes('') || isOnlyNumbers(phrase)) return 1;
  let end = start + length;
  while (end < forms.length && forms[end] === forms[end - length]) end++;
  return Math.floor((end - start) / length);
}

export function collapseLoops(text: string): { text: string; removed: string } {
  const tokens = splitWords(text);
  const forms = tokens.map(lettersAndDigits);
  const removed: string[] = [];
  const isAlone = new Set(forms).size === 1;
  for (let length = 1; length <= LONGEST_PHRASE; length++) {
    const fewest = length > 1 || isAlone ? FEWEST_COPIES : FEWEST_OF_WORD;
    for (let start = 0; start + length * fewest <= tokens.length; start++) {
      const count = copiesAt(forms, start, length);
      if (count < fewest) continue;
      const surplus = (count - 1) * length;
      // Who pauses before each copy means to say it again: that is a refrain.
      const ends = Array.from({ length: count - 1 }, (_, copy) => tokens[start + (copy + 1) * length - 1]);
      if (!isAlone && ends.every((word) => withoutMarks(word) !== word)) {
        start += surplus;
        continue;
      }
      const copies = tokens.splice(start + length, surplus);
      removed.push(copies.join(' '));
      // The sentence goes on from the last copy: "no, no, no, no" is "no".
      const last = start + length - 1;
      tokens[last] =
        withoutMarks(tokens[last]) + (copies.at(-1) ?? '').slice(withoutMarks(copies.at(-1)).length);
      forms.splice(start + length, surplus);
    }
  }
  return { text: removed.length > 0 ? tokens.join(' ') : text, removed: removed.join(' ') };
}
