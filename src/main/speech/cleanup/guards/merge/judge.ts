// Judges each place where an answer differs from what was said.
import { CLASS, hasClass } from '../../../../language/text/words/word-classes.ts';
import { canBeVerb } from '../../../../language/text/words/word-forms.ts';
import { GRAMMAR_WORDS, keySet } from '../tokens.ts';
import { Likeness } from './alike.ts';
import type { Stretch } from './stretches.ts';
import { Repeats } from './repeats.ts';
import { isBegunAnew, isCorrected, isIdleNo } from './restarts.ts';
import type { Unit } from './units.ts';
import { JOINING_WORDS, SMALL_WORDS, THANKS } from './words.ts';

const NEARBY = { before: 8, after: 12 };
/** The answer may have the sign itself: "sara@example.com", "140/90". */
const SPOKEN_SIGNS = keySet('at dot point slash dash hyphen underscore over colon', 'نقطه شرطه سلاش');
const LIST_NUMBER = /^\d{1,2}$/;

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
}

export function judgeChanges(comparison: Comparison): Judgement[] {
  const { said, answer, changes, isHeardBetter, grammar, editor, allowed } = comparison;
  const likeness = new Likeness();
  const rewordings = changes.filter(({ kind }) => kind === 'changed');
  const isKept = said.map(() => true);
  for (const change of rewordings) isKept.fill(false, ...change.said);
  const repeats = new Repeats(said, isKept);

  const isNearby = (at: number) => {
    const from = Math.max(0, at - NEARBY.before);
    const around = said.slice(from, at + NEARBY.after);
    return around.some(({ key }, offset) => isKept[from + offset] && key === said[at]?.key);
  };
  const reach = editor ? Infinity : NEARBY.before;
  const rewordingsNear = ({ said: [from] }: Stretch) =>
    rewordings.filter((other) => Math.abs(other.said[0] - from) <= reach);
  const stands = (unit: Unit, units: readonly Unit[]) =>
    (editor || isMovable(unit)) && units.some((other) => likeness.isAlike(unit, other));

  /** Whether a word may go. */
  const isSpare = (at: number, change: Stretch, count: number): boolean => {
    const unit = said[at];
    if (!unit || repeats.isCopied(at, count)) return true;
    if (unit.negates) return isIdleNo(said, at);
    if (unit.digits || THANKS.test(unit.key)) return false;
    if (SPOKEN_SIGNS.has(unit.key) && isInsideWord(answer, change.answer[0])) return true;
    if (JOINING_WORDS.has(unit.key) || (SMALL_WORDS.has(unit.key) && isNearby(at))) return true;
    // "The red car" and "the blue one" did not change places.
    const isReplaced = !editor && answer.slice(...change.answer).some(({ key }) => !JOINING_WORDS.has(key));
    return !isReplaced && rewordingsNear(change).some((other) => stands(unit, answer.slice(...other.answer)));
  };

  const wasInvented = (unit: Unit, offset: number, change: Stretch): boolean => {
    const isListNumber = unit.pause === 'stop' || change.answer[0] + offset === 0;
    if (allowed.has(unit.key) || (isListNumber && LIST_NUMBER.test(unit.digits))) return false;
    const isSmall = JOINING_WORDS.has(unit.key) || (grammar && GRAMMAR_WORDS.has(unit.key));
    if (!unit.negates && isSmall) return false;
    return !rewordingsNear(change).some((other) => stands(unit, said.slice(...other.said)));
  };

  return changes.map((change): Judgement => {
    const [from, to] = change.said;
    const added = answer.slice(...change.answer);
    const isFine = { lost: [], invented: [], isBound: false };
    if (change.kind === 'respelled') {
      const [one, other] = [said[from], added[0]];
      return { ...isFine, isBound: Boolean(one && other && likeness.isOtherForm(one, other)) };
    }
    const core = repeats.meant.filter((at) => at >= from && at < to);
    const unitsAt = (places: readonly number[]) => places.flatMap((at) => said[at] ?? []);
    const holdsFact = [...unitsAt(core), ...added].some(({ negates, digits }) => negates || digits);
    const isReplacement = core.length > 0 && added.length > 0;
    if (isReplacement && !holdsFact && isHeardBetter(unitsAt(core), added)) return isFine;

    const spared = core.filter((at) => !isSpare(at, change, core.length));
    const isTakenBack =
      isCorrected(said, core, spared, to) || (added.length === 0 && isBegunAnew(said, change, spared));
    const isRepeat = added.length === 0 && core.every((at) => repeats.isCopied(at, core.length));
    const isOtherForm =
      core.length === added.length &&
      unitsAt(core).every((unit, place) => added[place] && likeness.isAlike(unit, added[place]));
    // What was allowed in place of other words replaces them.
    const isAllowed = added.some(({ key }) => allowed.has(key)) && !holdsFact;
    return {
      lost: isTakenBack || isAllowed ? [] : unitsAt(spared),
      invented: added.filter((unit, offset) => wasInvented(unit, offset, change)),
      isBound: !isRepeat && !isOtherForm,
    };
  });
}

function isInsideWord(units: readonly Unit[], at: number): boolean {
  return at > 0 && units[at]?.end === units[at - 1]?.end;
}

/**
 * "How much cost the parking", "explained me it": verbs and pronouns find their place, while nouns and prepositions say
 * who did what to whom.
 */
function isMovable({ key, negates, digits }: Unit): boolean {
  if (negates || digits || hasClass(key, CLASS.PREP)) return false;
  return SMALL_WORDS.has(key) || canBeVerb(key);
}
