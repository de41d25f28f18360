// Whom a verb speaks of, and whether that is one or several: "my new phone", "the old windows", "they". Told by the
// shape of the words before the verb; where it is not beyond doubt, nothing is said.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { frequencyRank, UNRANKED } from '../words/frequency.ts';
import { isPast } from '../words/irregular-verbs.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';
import type { Surroundings } from './clause.ts';

export type Count = 'one' | 'several';

/** Nobody puts them before another noun, as in "the customer help centre": what follows is their verb. */
export const KIN = wordSet(`
  brother sister mother father mom mum dad son daughter wife husband uncle aunt cousin friend neighbour neighbor boss`);
const MANY_WITHOUT_S = wordSet('children people men women');
/** They end like several, and are one. */
const ONE_LIKE_SEVERAL = wordSet('news series species means maths headquarters');
/** One word that many take for several: "the team have won", "a lot are late", "the rich have". */
const GROUPS = wordSet(`
  team staff family group crew army audience jury board band class club crowd public press media company committee council
  government department management party bank school lot couple number pair rest half handful dozen variety range rich blind
  hundred thousand million`);
/** "This weekend are the kids home?" */
const TIMES = wordSet('day night morning afternoon evening week weekend month year time');
/** "Documents" beside "document". "Gas", "lens" and "canvas" are far more common than what they would be several of. */
const RARER_THAN_SEVERAL = 4;
/** "Kitchens" beside "kitchen". What has no such form, or hardly one, cannot be counted: "firsts", "deads". */
const RARER_THAN_ONE = 20;

const rankOfAny = (forms: readonly string[]) => Math.min(...forms.map(frequencyRank));

export function isSeveral(noun: string, written = ''): boolean {
  if (MANY_WITHOUT_S.has(noun)) return true;
  if (
    !/[^sui]s$/.test(noun) ||
    noun.endsWith('ics') ||
    ONE_LIKE_SEVERAL.has(noun) ||
    /^\p{Lu}/u.test(written)
  )
    return false;
  const singulars = [noun.slice(0, -1), noun.replace(/es$/, ''), noun.replace(/ies$/, 'y')];
  const rank = rankOfAny(singulars.filter((one) => one !== noun && one.length > 2));
  return rank !== UNRANKED && rank < RARER_THAN_SEVERAL * frequencyRank(noun);
}

function isOne(noun: string): boolean {
  if (KIN.has(noun)) return true;
  const isCounted = noun.length > 2 && !isNumberWord(noun) && !isPast(noun);
  if (
    !isCounted ||
    isClosedClass(noun) ||
    GROUPS.has(noun) ||
    TIMES.has(noun) ||
    /(?:[^su]s|ing|ed)$/.test(noun)
  )
    return false;
  const rank = frequencyRank(noun);
  const several = rankOfAny(
    [`${noun}s`, `${noun}es`, noun.replace(/y$/, 'ies')].filter((form) => form !== noun),
  );
  return several !== UNRANKED && several < RARER_THAN_ONE * (rank + 1);
}

/** "I suggest that he go", "it is important that she come" */
const WISHES =
  /^(?:suggest\w*|recommend\w*|insist\w*|demand\w*|ask\w*|propos\w*|request\w*|important|essential|vital|lest|wish\w*)$/;
const SAYS = /^(?:thinks?|hopes?|said|says?|know|knows|believe|guess|heard|told)$/;

/**
 * Whether a subject begins behind these words, so that nothing before it can change its verb, as "let everyone have" and
 * "does my brother have" do.
 */
export function opensClause([before = '', ...earlier]: readonly string[]): boolean {
  if (WISHES.test(before) || earlier.some((word) => WISHES.test(word))) return false;
  // "The files that people send"
  if (before === 'that') return earlier.length === 0 || SAYS.test(earlier[0] ?? '');
  // "Tom and everyone have": there "and" joins two subjects.
  if (/^(?:and|or)$/.test(before)) return earlier.length === 0;
  return (
    before === '' || SAYS.test(before) || /^(?:because|when|if|but|so|although|while|now|today)$/.test(before)
  );
}

const isDeterminer = (word: string) => hasClass(word, CLASS.DET | CLASS.NUM) && !hasClass(word, CLASS.WH);
const FOR_ONE = /^(?:an?|another|each|every|this|that|one)$/;
const MOST_WORDS = 3;

/** The number of "my new phone" or "the old windows", given the words before the verb. */
export function countNoun({ before, previous }: Surroundings): Count | undefined {
  const [noun = '', ...rest] = before;
  const length = rest.findIndex(isDeterminer);
  // "Students", "because people": without an article only several can be told.
  if (length < 0 || length > MOST_WORDS)
    return isSeveral(noun, previous?.text) && opensClause(rest) ? 'several' : undefined;
  const describing = rest.slice(0, length);
  const determiner = rest[length] ?? '';
  const opener = rest.slice(length + 1);
  if (!opensClause(opener) || describing.some((word) => isClosedClass(word) || isSeveral(word)))
    return undefined;
  // "Two hours is enough", "while another runs", "the email Sara sends"
  if (isSeveral(noun, previous?.text))
    return !hasClass(determiner, CLASS.NUM) && !FOR_ONE.test(determiner) && describing.every(canBeAdjective)
      ? 'several'
      : undefined;
  // "The milk, the eggs, and the bread are"
  const isJoined = opener[0] === 'and' || opener[0] === 'or';
  return isOne(noun) && !isJoined && describing.slice(1).every(canBeAdjective) ? 'one' : undefined;
}
