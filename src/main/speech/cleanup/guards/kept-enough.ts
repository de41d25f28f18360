// The last, coarse check on a finished clean-up: is most of the dictation still there?
import { countWords } from '../../../../shared/text/letters.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { fillersAt } from './merge/fillers.ts';
import { type Unit, unitsOf } from './merge/units.ts';

/** A shorter dictation can be mostly fillers. */
const MIN_JUDGED_WORDS = 12;
/** "Could you, could you check": what was said again so soon counts once. */
const SAID_AGAIN_WITHIN = 4;

/** What the text says, in words. A number counts by its digits, however it was written. */
function substanceOf(text: string): number {
  const meant: Unit[] = [];
  const units = unitsOf(text);
  for (let at = 0; at < units.length;) {
    const fillers = fillersAt(units, at);
    if (fillers === 0) meant.push(...units.slice(at, at + 1));
    at += fillers || 1;
  }
  return sum(
    meant.map(({ key, digits }, at) => {
      const isSaidAgain = meant
        .slice(Math.max(0, at - SAID_AGAIN_WITHIN), at)
        .some((unit) => unit.key === key);
      return digits.length || Number(!isSaidAgain);
    }),
  );
}

export function cleanupKeptEnough(
  said: string,
  cleaned: string,
  minShare = 0.6,
): { ok: boolean; share: number } {
  const substance = substanceOf(said);
  const share = substance === 0 ? 1 : substanceOf(cleaned) / substance;
  return { ok: countWords(said) < MIN_JUDGED_WORDS || share >= minShare, share };
}
