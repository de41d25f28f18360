// Finds the words that only fill a pause. "Right" and "so" can also mean what they say.
import { keySet } from '../tokens.ts';
import type { Unit } from './units.ts';
import { SUBJECTS } from './words.ts';

const HESITATION = /^(?:u[hm]+|er+m*|a+h+|m*hm+|mm+|ehm*|oh|huh|uhhuh|ا?ه+|اا+ه*|ا?م{2,}|ا{2,}م+)$/;
const FILLERS = keySet(
  `okay basically actually literally just like anyway anyways really very so yeah haha ha`,
  'يعني طب كده كدا بقى بقا ايوه أيوه يا خلاص بس اصلا أصلا طيب ماشي تمام ده دي دا والله',
);
/** Only where a clause opens, and goes on: "Right, we can go", but not "right, left, then right again". */
const OPENING_FILLERS = keySet('right well now look see');
const PHRASES = ['you know what i mean', 'you know', 'i mean', 'kind of', 'sort of', 'i guess'].map(
  (phrase) => phrase.split(' '),
);
/** Only between two commas: "It was, I don't know, quite late". */
const NOT_SURE = ['i', 'do', 'not', 'know'];
const ANSWER = /^(?:yes|yeah|نعم|ايوه)$/;

export const isHesitation = ({ key }: Unit) => HESITATION.test(key);

/** How many of the words that begin at a place only fill a pause. */
export function fillersAt(said: readonly Unit[], at: number): number {
  const [unit, next] = [said[at], said[at + 1]];
  if (!unit) return 0;
  const { key, pause } = unit;
  const opens = at === 0 || pause === 'stop';
  const isSaid = (phrase: readonly string[]) =>
    phrase.every((word, offset) => said[at + offset]?.key === word);

  // "Um Ahmed" is a name.
  if (HESITATION.test(key)) return /^um+$/.test(key) && next?.isName && next.pause === 'none' ? 0 : 1;
  // "Yeah." answers something.
  if (ANSWER.test(key) && opens && (!next || next.pause === 'stop')) return 0;
  const phrase = PHRASES.find(isSaid);
  if (phrase) return phrase.length;
  if (pause === 'comma' && isSaid(NOT_SURE) && said[at + NOT_SURE.length]?.pause === 'comma') {
    return NOT_SURE.length;
  }
  // "The food was so so"
  const isSoSo = key === 'so' && [said[at - 1], next].some((unit) => unit?.key === key);
  if (FILLERS.has(key)) return isSoSo ? 0 : 1;
  const opensClause = opens || pause === 'comma' || fillersAt(said, at - 1) > 0;
  const goesOn = SUBJECTS.has(next?.key ?? '') || FILLERS.has(next?.key ?? '');
  return OPENING_FILLERS.has(key) && opensClause && goesOn ? 1 : 0;
}
