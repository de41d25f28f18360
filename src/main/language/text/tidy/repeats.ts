// Takes out words and runs of words that were said twice by accident. Numbers are always meant as said.
import { wordForMatch } from '../../../../shared/language/arabic.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';

const NUMBER_WORDS = wordSet(`
  zero oh one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen
  eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand double triple
  صفر واحد اتنين اثنين تلاته ثلاثه اربعه خمسه سته سبعه تمانيه ثمانيه تسعه عشره`);
/**
 * Nobody says one of these twice in a row but by accident. Any other word may be meant: "so so", "win win", "had had",
 * "New York New York", "محمد محمد".
 */
const STUTTERED = wordSet(`
  a an the and but or if because i i'm we he she they you it my your our their its of to in on at for with from by are
  ال انا احنا انت انتي هو هي هم نحن في من الي علي عن مع ان انه انها لو عشان علشان لكن او ثم هذا هذه ده دي دا اللي الذي التي`);

/** Each word with those that its first copy belongs to: "log in in the morning", "I told you you were right". */
const SAID_ANEW_AFTER = new Map(
  Object.entries({
    in: wordSet(
      'log logs logged logging sign signed signing check checked checking come comes came coming hand handed',
    ),
    on: wordSet('go goes went gone going carry carries carried log logged'),
    you: wordSet(
      'tell tells told telling show showed promise promised remind reminded warn warned assure assured',
    ),
  }),
);

const REPEATED_ARABIC_WORD = /(?<!\S)(\p{Script=Arabic}+)(?:\s+\1(?![^\s،,.?؟!]))+/gu;
const REPEATED_WORD = /(?<![\p{L}\p{N}_'’.@-])(\w+)(?:\s+\1(?![\p{L}\p{N}_@-]))+/giu;
const TRAILING_MARKS = /(?<![^\p{L}\p{N}\p{M}])[^\p{L}\p{N}\p{M}]*$/u;

function matchForm(word: string): string {
  return /^[a-z0-9']+$/i.test(word) ? word.toLowerCase() : wordForMatch(word);
}

function isNumber(form: string): boolean {
  return /\d/.test(form) || NUMBER_WORDS.has(form);
}

export function isNumberWord(word: string): boolean {
  return isNumber(matchForm(word));
}

/** `before` is the word before both copies, in lower case. */
function isSaidAnew(word: string, before: string): boolean {
  return SAID_ANEW_AFTER.get(word.toLowerCase())?.has(before) === true;
}

/** Whether a word that was said twice in a row was meant once. `before` is the word before both copies, in lower case. */
export function isStutter(word: string, before: string): boolean {
  return STUTTERED.has(matchForm(word)) && !isSaidAnew(word, before);
}

export function collapseArabicRepeats(text: string): string {
  return text.replace(REPEATED_ARABIC_WORD, (repeats, word: string) =>
    isStutter(word, '') ? word : repeats,
  );
}

/** "K A A T" and "1 A A" are being spelled; "I I think" is a stutter. */
function isSpelling(text: string, letter: string, start: number, end: number): boolean {
  if (letter === 'A' && start > 0) return true;
  return letter.length === 1 && (wordBefore(text, start).length === 1 || wordAfter(text, end).length === 1);
}

export function collapseRepeatedWords(text: string): string {
  return text.replace(REPEATED_WORD, (repeats, word: string, offset: number) => {
    const isSpelled = isSpelling(text, word, offset, offset + repeats.length);
    return isStutter(word, wordBefore(text, offset)) && !isSpelled ? word : repeats;
  });
}

/** The length of the longest run that starts at `start` and is said again at once; 0 when there is none. */
function repeatLength(forms: readonly string[], start: number, shortest: number, longest: number): number {
  for (let length = Math.min(longest, Math.floor((forms.length - start) / 2)); length >= shortest; length--) {
    if (forms[start] !== forms[start + length]) continue;
    const run = forms.slice(start, start + length);
    if (!run.every((form, at) => form !== '' && form === forms[start + length + at])) continue;
    if (run.filter((form) => /\p{L}{3}/u.test(form) && !NUMBER_WORDS.has(form)).length >= 2) return length;
  }
  return 0;
}

/** Removes the second copy of a run of words said twice in a row. Run lengths count words. */
export function collapseRepeatedRuns(
  text: string,
  shortest = 3,
  longest = 12,
): { text: string; removed: string[] } {
  const removed: string[] = [];
  const collapseLine = (line: string) => {
    const words = line.split(/ +/);
    const forms = words.map(matchForm);
    for (let start = 0; start < words.length;) {
      const length = repeatLength(forms, start, shortest, longest);
      if (length === 0) {
        start++;
        continue;
      }
      const copy = words.splice(start + length, length);
      forms.splice(start + length, length);
      removed.push(copy.join(' '));
      // The sentence goes on from the second copy, so its punctuation is the one that counts.
      const last = start + length - 1;
      const marks = TRAILING_MARKS.exec(copy.at(-1) ?? '')?.[0] ?? '';
      words[last] = (words[last] ?? '').replace(TRAILING_MARKS, () => marks);
    }
    return words.join(' ');
  };
  return { text: text.split('\n').map(collapseLine).join('\n'), removed };
}
