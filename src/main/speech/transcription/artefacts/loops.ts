// Collapses a phrase that the recogniser got stuck on, in any script.
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOnlyNumbers } from './numbers.ts';

/** By the words of the phrase: people say "no, no, no, no, no", and "not now, not now", but no long phrase thrice. */
const FEWEST_REPEATS = [0, 6, 4, 3, 3, 3, 3];
/** Of one word, when nothing else is said. */
const FEWEST_ALONE = 4;

interface LoopOptions {
  fewestAlone?: number;
  /** Marks are where a speaker paused, and who pauses before each copy means to say it again: that is a refrain. */
  keepRefrains?: boolean;
}

function withoutMarks(word = ''): string {
  return trimEndOf(word, /[^\p{L}\p{M}\p{N}]/u);
}

interface Words {
  forms: readonly string[];
  /** Whether a loop can reach from the word before `at` to the one there. */
  goesOn: (at: number) => boolean;
}

/** How often the phrase of `length` words at `start` occurs back to back. */
function occurrences({ forms, goesOn }: Words, start: number, length: number): number {
  const phrase = forms.slice(start, start + length);
  if (phrase.includes('') || isOnlyNumbers(phrase)) return 1;
  let end = start + length;
  while (end < forms.length && forms[end] === forms[end - length] && goesOn(end)) end++;
  return Math.floor((end - start) / length);
}

export function collapseLoops(
  text: string,
  { fewestAlone = FEWEST_ALONE, keepRefrains = false }: LoopOptions = {},
): { text: string; removed: string } {
  const tokens = splitWords(text);
  const forms = tokens.map(lettersAndDigits);
  const removed: string[] = [];
  const isAlone = new Set(forms).size === 1;
  const goesOn = (at: number) => isAlone || !keepRefrains || withoutMarks(tokens[at - 1]) === tokens[at - 1];
  for (const [length, usual] of FEWEST_REPEATS.entries()) {
    if (length === 0) continue;
    const fewest = isAlone && length === 1 ? fewestAlone : usual;
    for (let start = 0; start + length * fewest <= tokens.length; start++) {
      const count = occurrences({ forms, goesOn }, start, length);
      if (count < fewest) continue;
      const surplus = (count - 1) * length;
      const copies = tokens.splice(start + length, surplus);
      removed.push(copies.join(' '));
      // The sentence goes on from the last copy: "no, no, no" is "no".
      const last = start + length - 1;
      tokens[last] =
        withoutMarks(tokens[last]) + (copies.at(-1) ?? '').slice(withoutMarks(copies.at(-1)).length);
      forms.splice(start + length, surplus);
    }
  }
  return { text: removed.length > 0 ? tokens.join(' ') : text, removed: removed.join(' ') };
}
