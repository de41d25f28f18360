// What a speaker took back: words that a correction replaces, and clauses that were begun anew.
import { CORRECTING_WORDS } from '../../../../language/text/tidy/corrections/cue.ts';
import { CLASS, hasClass } from '../../../../language/text/words/word-classes.ts';
import { keySet } from '../tokens.ts';
import { isHesitation } from './fillers.ts';
import type { Stretch } from './stretches.ts';
import type { Unit } from './units.ts';
import { stemOf } from './word-forms.ts';
import { JOINING_WORDS, SMALL_WORDS, SUBJECTS } from './words.ts';

const MOST_TAKEN_BACK = 4;
const MOST_SAID_ANEW = 6;
/** Of "I mean" and "make that". Alone they correct nothing. */
const PARTS_OF_CUES = keySet('i it that make or');
/** "I mean" in one word. */
const I_MEAN = keySet('قصدي اقصد');
const FEW_WORDS = 2;
/** "On chapter five no on chapter six" */
const LONGEST_WAY_BACK = 3;
/** Nobody ends a clause in one of these: "I was hoping maybe we should stay". */
const UNFINISHED = keySet('maybe perhaps will would can could should might going was were');

/** "No, that is fine", but not "no fever" */
export function isIdleNo(said: readonly Unit[], at: number): boolean {
  const [unit, next] = [said[at], said[at + 1]];
  const opens = at === 0 || unit?.pause !== 'none';
  if (unit?.key !== 'no' || !opens || next?.pause === 'stop') return false;
  return next?.pause === 'comma' || SUBJECTS.has(next?.key ?? '');
}

/** How many words the speaker put in place of others: of "no, Dana to the call" it is one. */
function repairLength(said: readonly Unit[], from: number): number {
  const isJoining = ({ key }: Unit) => JOINING_WORDS.has(key) || SMALL_WORDS.has(key);
  const rest = said.slice(from);
  const start = rest.findIndex((unit) => !isJoining(unit));
  const length = rest.slice(start + 1).findIndex((unit) => isJoining(unit) || unit.pause !== 'none') + 1;
  return length || rest.length - start;
}

/**
 * "Bring the bread, no wait, the rice": the words before those of correction go, and what follows stays. The answer left
 * out those from `from` to `to`, and `lost` are the ones that nothing else excuses.
 */
export function isCorrected(
  said: readonly Unit[],
  [from, to]: Stretch['said'],
  lost: readonly number[],
): boolean {
  const core = said.slice(from, to).flatMap((unit, offset) => (isHesitation(unit) ? [] : from + offset));
  const isCue = (at: number) => CORRECTING_WORDS.has(said[at]?.key ?? '');
  const last = core.findLastIndex(isCue);
  const first = core.slice(0, last + 1).findLastIndex((at) => !isCue(at)) + 1;
  const cue = core.slice(first, last + 1);
  const [start = to, end = to] = [cue[0], cue.at(-1)];
  const corrected = said[start - 1];
  const isReal = cue.some((at) => !PARTS_OF_CUES.has(said[at]?.key ?? ''));
  if (!isReal || !corrected || to >= said.length || lost.some((at) => at > end)) return false;
  // "Tom left, I mean, he was tired" says two things, and «مش قصدي» is "I don't mean".
  if (SUBJECTS.has(said[end + 1]?.key ?? '') || corrected.negates) return false;

  const taken = lost.filter((at) => at < start).length;
  const isFact = corrected.digits !== '' || corrected.isDate;
  if (taken === 0 || taken > (isFact ? 1 : Math.max(FEW_WORDS, repairLength(said, end + 1)))) return false;
  const isPaused = said[start]?.pause !== 'none' || said[end + 1]?.pause !== 'none';
  // "Fever no cough" corrects nothing, and "Tuesday no Wednesday" does.
  const replaces = ({ digits, isDate }: Unit) =>
    isFact && isDate === corrected.isDate && (isDate || digits !== '');
  const isSure = cue.length > 1 || isPaused || I_MEAN.has(said[start]?.key ?? '');
  return isSure || said.slice(to, to + LONGEST_WAY_BACK).some(replaces);
}

/**
 * Of what was said twice around a stretch that went, either copy may have found its partner. This is the stretch with
 * the first: of "turn left sorry turn right" it is "turn left sorry".
 */
function withFirstCopy(said: readonly Unit[], [from, to]: Stretch['said']): Stretch['said'] {
  let shift = 0;
  while (from > shift && said[from - shift - 1]?.key === said[to - shift - 1]?.key) shift++;
  return [from - shift, to - shift];
}

/** "Ask Gloria, no, not Gloria": without the last two words, which only say what was wrong. */
function withoutDenial(units: readonly Unit[]): readonly Unit[] {
  const [not, wrong] = units.slice(-2);
  const isDenied = not?.negates && units.slice(0, -2).some(({ key }) => key === wrong?.key);
  return isDenied ? units.slice(0, -2) : units;
}

/**
 * "Turn left sorry turn right", "two tablets sorry one tablet", "on the second er on the third": what takes the place of
 * the words before the correction has one of them again. "I ate it sorry I was late" says two things.
 */
export function isSaidAnew(said: readonly Unit[], { said: range }: Stretch): boolean {
  const [from, to] = withFirstCopy(said, range);
  const units = withoutDenial(said.slice(from, to));
  const isCue = (unit: Unit) => CORRECTING_WORDS.has(unit.key) || isHesitation(unit);
  const replaced = units.slice(0, units.findLastIndex((unit) => !isCue(unit)) + 1);
  const cue = units.slice(replaced.length);
  if (replaced.length === 0 || replaced.length > MOST_SAID_ANEW || replaced.some(({ negates }) => negates))
    return false;
  const again = said.slice(to, to + replaced.length + 1);
  if (cue.some((unit) => !PARTS_OF_CUES.has(unit.key) && !isHesitation(unit))) {
    const isTelling = ({ key }: Unit) =>
      hasClass(key, CLASS.PREP) ||
      /^(?:في|من|علي|الي|مع)$/.test(key) ||
      !(JOINING_WORDS.has(key) || SMALL_WORDS.has(key));
    return replaced.some(
      (unit) => isTelling(unit) && again.some(({ key }) => stemOf(key) === stemOf(unit.key)),
    );
  }
  return (
    cue.length > 0 &&
    replaced.length > 2 &&
    replaced.slice(0, 2).every(({ key }, at) => key === again[at]?.key)
  );
}

/** "I was hoping maybe we should stay": the clause broke off, and another begins. `meant` leaves the fillers out. */
export function isBegunAnew(
  said: readonly Unit[],
  { said: range }: Stretch,
  lost: readonly number[],
  meant: readonly number[],
): boolean {
  const [from, to] = withFirstCopy(said, range);
  const opening = meant.find((at) => at >= from) ?? from;
  const [first = '', last = '', next = ''] = [opening, to - 1, to].map((at) => said[at]?.key);
  return (
    lost.length <= MOST_TAKEN_BACK &&
    (UNFINISHED.has(last) || JOINING_WORDS.has(last)) &&
    SUBJECTS.has(first) &&
    SUBJECTS.has(next) &&
    !said.slice(from + 1, to + 1).some(({ pause }) => pause === 'stop') &&
    !lost.some((at) => said[at]?.negates || said[at]?.digits)
  );
}
