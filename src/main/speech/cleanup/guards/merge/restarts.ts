// What a speaker took back: words that a correction replaces, and clauses that were begun anew.
import { CORRECTING_WORDS } from '../../../../language/text/tidy/corrections/cue.ts';
import { keySet } from '../tokens.ts';
import type { Stretch } from './stretches.ts';
import type { Unit } from './units.ts';
import { JOINING_WORDS, SMALL_WORDS, SUBJECTS } from './words.ts';

const MOST_TAKEN_BACK = 4;
/** Of "I mean" and "make that". Alone they correct nothing. */
const PARTS_OF_CUES = keySet('i it that make or');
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
 * "Bring the bread, no wait, the rice": the words before those of correction go, and what follows stays. `core` are the
 * words that the answer left out, and `lost` those that nothing else excuses. `to` is the next.
 */
export function isCorrected(
  said: readonly Unit[],
  core: readonly number[],
  lost: readonly number[],
  to: number,
): boolean {
  const isCue = (at: number) => CORRECTING_WORDS.has(said[at]?.key ?? '');
  const last = core.findLastIndex(isCue);
  const first = core.slice(0, last + 1).findLastIndex((at) => !isCue(at)) + 1;
  const cue = core.slice(first, last + 1);
  const [start = to, end = to] = [cue[0], cue.at(-1)];
  const corrected = said[start - 1];
  const isReal = cue.some((at) => !PARTS_OF_CUES.has(said[at]?.key ?? ''));
  if (!isReal || !corrected || to >= said.length || lost.some((at) => at > end)) return false;

  const taken = lost.filter((at) => at < start).length;
  const isFact = corrected.digits !== '' || corrected.isDate;
  if (taken === 0 || taken > (isFact ? 1 : Math.max(FEW_WORDS, repairLength(said, end + 1)))) return false;
  const isPaused = said[start]?.pause !== 'none' || said[end + 1]?.pause !== 'none';
  // "Fever no cough" corrects nothing, and "Tuesday no Wednesday" does.
  const replaces = ({ digits, isDate }: Unit) =>
    isFact && isDate === corrected.isDate && (isDate || digits !== '');
  return cue.length > 1 || isPaused || said.slice(to, to + LONGEST_WAY_BACK).some(replaces);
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

/** "Turn left sorry turn right": the clause is said again from its first word on. "I ate it sorry I was late" says two. */
export function isSaidAnew(said: readonly Unit[], { said: range }: Stretch): boolean {
  const [from, to] = withFirstCopy(said, range);
  const units = said.slice(from, to);
  const cue = units.slice(units.findLastIndex(({ key }) => !CORRECTING_WORDS.has(key)) + 1);
  const [first] = units;
  const isReal = cue.some(({ key }) => !PARTS_OF_CUES.has(key));
  const isSmall = JOINING_WORDS.has(first?.key ?? '') || SMALL_WORDS.has(first?.key ?? '');
  return isReal && cue.length < units.length && !isSmall && first?.key === said[to]?.key;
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
