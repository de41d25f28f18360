// Collapses a phrase that the recogniser got stuck on, in any script.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOnlyNumbers } from './numbers.ts';

const LOOP_MIN_REPEATS = 4;
const LONGEST_PHRASE = 6;

/** How often the phrase of `length` words at `start` occurs back to back. */
function occurrences(forms: readonly string[], start: number, length: number): number {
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
  for (let length = 1; length <= LONGEST_PHRASE; length++) {
    for (let start = 0; start + length * LOOP_MIN_REPEATS <= tokens.length; start++) {
      const count = occurrences(forms, start, length);
      if (count < LOOP_MIN_REPEATS) continue;
      const surplus = (count - 1) * length;
      removed.push(tokens.splice(start + length, surplus).join(' '));
      forms.splice(start + length, surplus);
    }
  }
  return { text: removed.length > 0 ? tokens.join(' ') : text, removed: removed.join(' ') };
}
