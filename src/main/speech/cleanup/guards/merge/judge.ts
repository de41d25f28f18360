// Judges each place where an answer differs from what was said.
import { hasArabic } from '../../../../../shared/language/arabic.ts';
import { isCommonWord } from '../../../../language/text/words/common-words.ts';
import { CLASS, hasClass } from '../../../../language/text/words/word-classes.ts';
import { canBeVerb, isCompared } from '../../../../language/text/words/word-forms.ts';
import { GRAMMAR_WORDS, keySet } from '../tokens.ts';
import { Likeness } from './alike.ts';
import type { Stretch } from './stretches.ts';
import { Repeats } from './repeats.ts';
import { isBegunAnew, isCorrected, isIdleNo, isSaidAnew } from './restarts.ts';
import type { Unit } from './units.ts';
import { JOINING_WORDS, SMALL_WORDS, THANKS } from './words.ts';

const FEWEST_IN_CLAUSE = 3;
const NEARBY = { before: 8, after: 12 };
/** The answer may have the sign itself: "sara@example.com", "140/90". */
const SPOKEN_SIGNS = keySet('at dot point slash dash hyphen underscore over colon', 'نقطه شرطه سلاش');
const LIST_NUMBER = /^\d{1,2}$/;
/** "First milk, second eggs", «أول حاجة لبن»: they give way to the markers of a list. */
const COUNTS_ITEMS = keySet(
  'first firstly second secondly third thirdly fourth fifth finally lastly of all',
  'اولا ثانيا تانيا ثالثا تالتا رابعا خامسا اخيرا وثانيا وثالثا واخيرا اول تاني تالت حاجه',
);
const PRONOUNS = keySet('i me you he him she her we us they them');

export interface Judgement {
  /** The words that were meant, and that the answer left out. */
  lost: readonly Unit[];
  /** The words that nobody said. */
  invented: readonly Unit[];
  /** It goes back together with a wrong change nearby, since grammar ties the two. */
  isBound: boolean;
}

export interface Comparison {
  said: readonly Unit[];
  answer: readonly Unit[];
  /** Where the two differ. */
  changes: readonly Stretch[];
  /** Whether other words put right what was misheard. */
  isHeardBetter: (lost: readonly Unit[], added: readonly Unit[]) => boolean;
  /** A proofreader may add words of grammar. */
  grammar: boolean;
  /** An editor may also put words into another form and place. */
  editor: boolean;
  /** Keys that may be added. */
  allowed: ReadonlySet<string>;
  /** The keys of those whom the program knows. */
  names: ReadonlySet<string>;
}

const FINE: Judgement = { lost: [], invented: [], isBound: false };

class Judge {
  readonly #comparison: Comparison;
  readonly #likeness: Likeness;
  /** Where words were left out, added or replaced. */
  readonly #rewordings: readonly Stretch[];
  /** Whether the answer has the word that was said. */
  readonly #isKept: readonly boolean[];
  readonly #repeats: Repeats;

  constructor(comparison: Comparison) {
    const { said, changes, grammar } = comparison;
    this.#comparison = comparison;
    this.#likeness = new Likeness(grammar);
    this.#rewordings = changes.filter(({ kind }) => kind === 'changed');
    const isKept = said.map(() => true);
    for (const change of this.#rewordings) isKept.fill(false, ...change.said);
    this.#isKept = isKept;
    this.#repeats = new Repeats(said, isKept);
  }

  judge(change: Stretch): Judgement {
    const { said, answer, isHeardBetter, allowed } = this.#comparison;
    const added = answer.slice(...change.answer);
    if (change.kind === 'respelled') {
      const [one, other] = [said[change.said[0]], added[0]];
      const isPair = change.said[1] - change.said[0] === 1 && added.length === 1;
      if (isPair && one && other && this.#isOtherName(one, other))
        return { lost: [one], invented: [other], isBound: false };
      return { ...FINE, isBound: Boolean(one && other && this.#likeness.isOtherForm(one, other)) };
    }

    const [from, to] = change.said;
    const missing = this.#repeats.meant.filter((at) => at >= from && at < to);
    const unitsAt = (places: readonly number[]) => places.flatMap((at) => said[at] ?? []);
    const missingUnits = unitsAt(missing);
    const holdsFact = [...missingUnits, ...added].some(({ negates, digits }) => negates || digits);
    const isReplacement = missing.length > 0 && added.length > 0;
    if (isReplacement && !holdsFact && isHeardBetter(missingUnits, added)) return FINE;
    if (isReplacement && this.#changedSides(change)) return FINE;

    const lost = missing.filter((at) => !this.#maySpare(at, change, missing.length));
    // What was allowed in place of other words replaces them.
    const isExcused =
      (!holdsFact && added.some(({ key }) => allowed.has(key))) ||
      isCorrected(said, change.said, lost) ||
      (added.length === 0 &&
        (isSaidAnew(said, change) || isBegunAnew(said, change, lost, this.#repeats.meant)));
    const isOtherForm =
      missing.length === added.length &&
      missingUnits.every((unit, place) => added[place] && this.#likeness.isAlike(unit, added[place]));
    const isRepeat = added.length === 0 && missing.every((at) => this.#repeats.isCopied(at, missing.length));
    return {
      lost: isExcused ? [] : unitsAt(lost),
      invented: added.filter((unit, offset) => this.#wasInvented(unit, change.answer[0] + offset, change)),
      isBound:
        !isRepeat &&
        !isOtherForm &&
        !added.some((unit, offset) => isListNumber(unit, change.answer[0] + offset)),
    };
  }

  /** "Helen" and "Ellen" sound alike, and are two people, unless the program knows the other. */
  #isOtherName(one: Unit, other: Unit): boolean {
    const isName = other.isName || (!hasArabic(other.key) && !isCommonWord(other.key));
    const isSameWord = one.key === other.key || this.#likeness.isOtherForm(one, other);
    const isWord = one.isDate || other.isDate || one.digits !== '' || other.digits !== '';
    return isName && !isSameWord && !isWord && !this.#comparison.names.has(other.key);
  }

  /** Whether a word may go, among `count` that went together. */
  #maySpare(at: number, change: Stretch, count: number): boolean {
    const { said, answer, editor, grammar } = this.#comparison;
    const unit = said[at];
    if (!unit || this.#repeats.isCopied(at, count)) return true;
    const counts = COUNTS_ITEMS.has(unit.key) || COUNTS_ITEMS.has(unit.letters);
    if (counts && answer[change.answer[1]]?.opensItem) return true;
    if (unit.negates) return isIdleNo(said, at);
    if (unit.digits || THANKS.test(unit.key)) return false;
    if (SPOKEN_SIGNS.has(unit.key) && isInsideWord(answer, change.answer[0])) return true;
    // "More taller"
    if (/^mo(?:re|st)$/.test(unit.key) && isCompared(said[at + 1]?.key ?? '')) return true;
    const added = answer.slice(...change.answer);
    if (grammar && count === 1 && added.length === 0 && isIdlePreposition(said, at)) return true;
    // "That's it" is a sentence, for all its small words.
    if (!editor && count >= FEWEST_IN_CLAUSE && added.length === 0) return false;
    if (JOINING_WORDS.has(unit.key) || (SMALL_WORDS.has(unit.key) && this.#isNearby(at))) return true;
    // "The red car" and "the blue one" did not change places.
    const isReplaced = !editor && added.some(({ key }) => !JOINING_WORDS.has(key));
    return !isReplaced && this.#wasMoved(unit, change, (other) => answer.slice(...other.answer));
  }

  #wasInvented(unit: Unit, at: number, change: Stretch): boolean {
    const { said, answer, grammar, allowed } = this.#comparison;
    if (allowed.has(unit.key) || isListNumber(unit, at) || isPriceSign(unit, answer[at - 1])) return false;
    const isSmall = JOINING_WORDS.has(unit.key) || (grammar && GRAMMAR_WORDS.has(unit.key));
    if (isSmall && !unit.negates) return false;
    return !this.#wasMoved(unit, change, (other) => said.slice(...other.said));
  }

  /** "Me and John" and "John and I": who stands beside a pronoun may change places with it. */
  #changedSides(change: Stretch): boolean {
    const { said, answer } = this.#comparison;
    const isPutFor = (one: Stretch, other: Stretch) => {
      const [[unit, ...more], [word, ...others]] = [said.slice(...one.said), answer.slice(...other.answer)];
      return unit && word && more.length + others.length === 0 && this.#likeness.isAlike(unit, word);
    };
    return this.#rewordings.some((other) => {
      const [first, second] = change.said[0] < other.said[0] ? [change, other] : [other, change];
      const between = said.slice(first.said[1], second.said[0]);
      const people = [first, second].flatMap((side) => said.slice(...side.said));
      return (
        between.length === 1 &&
        between[0]?.key === 'and' &&
        people.some(({ key }) => PRONOUNS.has(key)) &&
        isPutFor(first, second) &&
        isPutFor(second, first)
      );
    });
  }

  #isNearby(at: number): boolean {
    const { said } = this.#comparison;
    const from = Math.max(0, at - NEARBY.before);
    const around = said.slice(from, at + NEARBY.after);
    return around.some(({ key }, offset) => this.#isKept[from + offset] && key === said[at]?.key);
  }

  /** Whether the word stands in another change nearby, on the side that `unitsOf` gives. */
  #wasMoved(unit: Unit, change: Stretch, unitsOf: (other: Stretch) => readonly Unit[]): boolean {
    const { said, editor } = this.#comparison;
    // "The first of May" and "May 1st", but not "from March to May"
    const isOnlyDate = unit.isDate && said.filter(({ isDate }) => isDate).length === 1;
    if (!editor && !isOnlyDate && !isMovable(unit)) return false;
    return this.#rewordings.some((other) => {
      const isNear = editor || Math.abs(other.said[0] - change.said[0]) <= NEARBY.before;
      return isNear && unitsOf(other).some((word) => this.#likeness.isAlike(unit, word));
    });
  }
}

export function judgeChanges(comparison: Comparison): Judgement[] {
  const judge = new Judge(comparison);
  return comparison.changes.map((change) => judge.judge(change));
}

/** "$12.99" for "twelve ninety nine" */
function isPriceSign({ key, letters }: Unit, number: Unit | undefined): boolean {
  return letters === '' && /^(?:dollars|pounds|euros)$/.test(key) && number?.digits.includes('.') === true;
}

function isListNumber({ digits, pause }: Unit, at: number): boolean {
  return LIST_NUMBER.test(digits) && (pause === 'stop' || at === 0);
}

/** "We discussed about the budget" */
function isIdlePreposition(said: readonly Unit[], at: number): boolean {
  const [verb, word] = [said[at - 1]?.key ?? '', said[at]?.key ?? ''];
  return (
    hasClass(word, CLASS.PREP) && !hasClass(word, CLASS.CONJ) && (/(?:ed|ing)$/.test(verb) || canBeVerb(verb))
  );
}

function isInsideWord(units: readonly Unit[], at: number): boolean {
  return at > 0 && units[at]?.end === units[at - 1]?.end;
}

/**
 * "How much cost the parking", "explained me it": verbs and pronouns find their place, while nouns and prepositions say
 * who did what to whom.
 */
function isMovable({ key, negates, digits, isDate }: Unit): boolean {
  if (negates || digits || isDate || hasClass(key, CLASS.PREP)) return false;
  return SMALL_WORDS.has(key) || canBeVerb(key);
}
