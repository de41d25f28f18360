// Collapses a phrase that the recogniser got stuck on, in any script.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOnlyNumbers } from './numbers.ts';

/** By the words of the phrase: people say "no, no, no, no, no", and "not now, not now", but no long phrase thrice. */
const FEWEST_REPEATS = [0, 6, 4, 3, 3, 3, 3];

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
  for (const [length, fewest] of FEWEST_REPEATS.entries()) {
    if (length === 0) continue;
    for (let start = 0; start + length * fewest <= tokens.length; start++) {
      const count = occurrences(forms, start, length);
      if (count < fewest) continue;
      const surplus = (count - 1) * length;
      removed.push(tokens.splice(start + length, surplus).join(' '));
      forms.splice(start + length, surplus);
    }
  }
  return { text: removed.length > 0 ? tokens.join(' ') : text, removed: removed.join(' ') };
}
