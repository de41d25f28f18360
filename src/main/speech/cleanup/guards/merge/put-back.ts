// Writes what was said back into an answer, at the places that the answer got wrong.
import { opensSentence } from '../../../../../shared/text/sentences.ts';
import { isCommonWord } from '../../../../language/text/words/common-words.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../../../../language/text/words/word-classes.ts';
import { fillersAt } from './fillers.ts';
import type { Stretch } from './stretches.ts';
import type { Passage, Unit } from './units.ts';
import { THANKS } from './words.ts';

/** This many words can be a sentence of their own. */
const FEWEST_IN_SENTENCE = 3;
const STOP = /[.!?؟…\n]/;
const FIRST_WORD = /^[\p{L}'’]+/u;

const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Joins stretches that share a written word: half of "can't" cannot go back. */
function inWholeWords(
  said: Passage,
  answer: Passage,
  stretches: readonly Stretch[],
  wrong: ReadonlySet<Stretch>,
) {
  const isCut = ({ units }: Passage, at: number) => at > 0 && units[at]?.end === units[at - 1]?.end;
  const whole: (Pick<Stretch, 'said' | 'answer'> & { isWrong: boolean })[] = [];
  for (const stretch of stretches) {
    const last = whole.at(-1);
    const isWrong = wrong.has(stretch);
    if (last && (isCut(said, stretch.said[0]) || isCut(answer, stretch.answer[0]))) {
      last.said = [last.said[0], stretch.said[1]];
      last.answer = [last.answer[0], stretch.answer[1]];
      last.isWrong ||= isWrong;
    } else {
      whole.push({ said: stretch.said, answer: stretch.answer, isWrong });
    }
  }
  return whole.filter(({ isWrong }) => isWrong);
}

/** The answer as it is written anew, from its start to its end. */
class Rewrite {
  readonly #answer: string;
  #done = 0;
  text = '';

  constructor(answer: string) {
    this.#answer = answer;
  }

  /** Takes the answer over up to an offset. */
  copyTo(offset: number): void {
    const copied = this.#answer.slice(this.#done, offset);
    const start = Math.max(0, copied.search(/[\p{L}\p{N}]/u));
    const opened = opensSentence(this.#answer, this.#done + start);
    const isFirst = this.#done === 0 && this.text === '';
    this.text += copied.slice(0, start);
    this.text += isFirst ? copied.slice(start) : this.#inPlace(copied.slice(start), opened);
    this.skipTo(offset);
  }

  skipTo(offset: number): void {
    this.#done = Math.max(this.#done, offset);
  }

  /** `opened` says whether the words had their capital from the sentence that they opened. */
  write(words: string, opened: boolean): void {
    this.text += this.#inPlace(words, opened);
  }

  space(): void {
    if (this.text && !/\s$/.test(this.text)) this.text += ' ';
  }

  /** A word may have come to open a sentence, or to stand within one. */
  #inPlace(words: string, opened: boolean): string {
    const first = FIRST_WORD.exec(words)?.[0] ?? '';
    if (opensSentence(this.text + first, this.text.length)) return capitalised(words);
    const isOrdinary = /^\p{Lu}\p{Ll}*$/u.test(first) && first !== 'I' && isCommonWord(first);
    return opened && isOrdinary ? words.charAt(0).toLowerCase() + words.slice(1) : words;
  }
}

/** Of "um, I think, uh" only "I think" was meant. */
function withoutOuterFillers(units: readonly Unit[], range: Stretch['said']): Stretch['said'] {
  let [from, to] = range;
  while (from < to && fillersAt(units, from) > 0) from += fillersAt(units, from);
  while (from < to && fillersAt(units, to - 1) > 0) to--;
  return from < to ? [from, to] : range;
}

/** Whether lost words were a sentence, rather than the end of the one before. `marks` stand there in the answer. */
function isSentence(lost: readonly Unit[], marks: string): boolean {
  const [first] = lost;
  if (!first || first.pause === 'stop' || marks === '') return true;
  if (first.pause === 'comma' || !STOP.test(marks)) return false;
  const goesOn = hasClass(first.key, CLASS.PREP | CLASS.CONJ) || first.key.startsWith('و');
  return THANKS.test(first.key) || (lost.length >= FEWEST_IN_SENTENCE && !goesOn);
}

export function putBack(
  said: Passage,
  answer: Passage,
  stretches: readonly Stretch[],
  wrong: ReadonlySet<Stretch>,
): string {
  const rewrite = new Rewrite(answer.text);
  const names = new Set(answer.units.filter(({ isName }) => isName).map(({ key }) => key));
  const end = answer.text.length;

  for (const stretch of inWholeWords(said, answer, stretches, wrong)) {
    const added = answer.units.slice(...stretch.answer);
    const [from, to] = added.length > 0 ? stretch.said : withoutOuterFillers(said.units, stretch.said);
    const lost = said.units.slice(from, to);
    const [first, last] = [lost[0], lost.at(-1)];
    const before = answer.units[stretch.answer[0] - 1]?.end ?? 0;
    const after = answer.units[stretch.answer[1]]?.start ?? end;
    // The model knew that it was a name, and may have written another.
    const isName = ({ key }: Unit) => names.has(key) || (lost.length === 1 && added[0]?.isName);
    const words = lost.reduce(
      (text, unit) => {
        const at = unit.start - (first?.start ?? 0);
        return isName(unit) ? text.slice(0, at) + capitalised(text.slice(at)) : text;
      },
      said.text.slice(first?.start ?? 0, last?.end ?? 0),
    );
    const opened = first?.pause === 'stop' && !first.isDate;

    if (added[0] && first) {
      rewrite.copyTo(added[0].start);
      rewrite.write(words, opened);
      rewrite.skipTo(added.at(-1)?.end ?? 0);
    } else if (added[0]) {
      const opens = before === 0 || added[0].pause === 'stop';
      rewrite.copyTo(opens ? added[0].start : before);
      rewrite.skipTo(opens ? after : (added.at(-1)?.end ?? 0));
      // "Everywhere. I want" had become "everywhere, and I want".
      const marksBehind = answer.text.slice(added.at(-1)?.end, after).trim();
      if (!opens && !marksBehind)
        rewrite.text += said.text.slice(said.units[from - 1]?.end, said.units[from]?.start).trim();
    } else if (first && last) {
      const marks = answer.text.slice(before, after);
      // "Fever, no cough" and "we leave at six, we eat": the mark before it is not behind it.
      const leansOn =
        /\S/.test(marks) &&
        (before === 0 ||
          last.negates ||
          SUBJECT_PRONOUNS.has(last.key) ||
          hasClass(last.key, CLASS.DET | CLASS.PREP));
      if (isSentence(lost, marks)) {
        rewrite.copyTo(after);
        rewrite.space();
        rewrite.write(words, opened);
        const behind = said.text.slice(last.end, said.units[to]?.start).trim();
        rewrite.text += behind || (STOP.test(marks) && after === end ? '.' : '');
        if (after < end) rewrite.space();
      } else if (leansOn) {
        rewrite.copyTo(after);
        rewrite.write(words, opened);
        rewrite.space();
      } else {
        rewrite.copyTo(before);
        rewrite.text += said.text.slice(said.units[from - 1]?.end ?? 0, first.start);
        rewrite.write(words, opened);
      }
    }
  }
  rewrite.copyTo(end);
  return rewrite.text.trim();
}
