// Whom a verb speaks of, and whether that is one or several: "my new phone", "the old windows", "they". Told by the
// shape of the words before the verb; where it is not beyond doubt, nothing is said.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { frequencyRank, UNRANKED } from '../words/frequency.ts';
import { isPast } from '../words/irregular-verbs.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';

export type Count = 'one' | 'several';

/** Nobody puts them before another noun, as in "the customer help centre": what follows is their verb. */
export const KIN = wordSet(`
  brother sister mother father mom mum dad son daughter wife husband uncle aunt cousin friend neighbour neighbor boss`);
export const SURELY_SEVERAL = wordSet('children people men women police parents kids');
/** They end like several, and are one, or either. */
const ONE_LIKE_SEVERAL = wordSet('news series species means maths headquarters communications');
/** Of these there are never several. */
export const NEVER_SEVERAL = wordSet(
  'information advice furniture equipment homework luggage baggage knowledge feedback software hardware',
);
/** One, though there is hardly a form with "s" that would tell. */
export const UNCOUNTED = new Set([
  ...NEVER_SEVERAL,
  ...wordSet('weather money food work traffic music water milk rain bread coffee tea rice meat news'),
]);
const SURELY_ONE = wordSet('child man woman person patient wound');
/** One word that many take for several: "the team have won", "a lot are late", "the rich have". */
const GROUPS = wordSet(`
  team staff family group crew squad gang panel cast faculty population army audience jury board band class club crowd public press media company committee council
  government department management party bank school lot couple number pair rest half handful dozen variety range rich blind
  hundred thousand million billion majority minority total bunch set kind sort type fish deer sheep dice aircraft data media`);
/** "This weekend are the kids home?" */
export const TIMES = wordSet('day night morning afternoon evening week weekend month year time');
/** "Documents" beside "document". "Gas", "lens" and "canvas" are far more common than what they would be several of. */
const RARER_THAN_SEVERAL = 4;
/** "Kitchens" beside "kitchen". What has no such form, or hardly one, cannot be counted: "firsts", "deads". */
const RARER_THAN_ONE = 20;

const rankOfAny = (forms: readonly string[]) => Math.min(...forms.map(frequencyRank));

export function isSeveral(noun: string, written = ''): boolean {
  if (SURELY_SEVERAL.has(noun)) return true;
  // "Theirs is a strength"
  if (
    isClosedClass(noun) ||
    noun === 'others' ||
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

export function isOne(noun: string): boolean {
  if (KIN.has(noun) || SURELY_ONE.has(noun) || UNCOUNTED.has(noun)) return true;
  const isCounted = noun.length > 2 && !isNumberWord(noun) && !isPast(noun);
  if (
    !isCounted ||
    isClosedClass(noun) ||
    GROUPS.has(noun) ||
    // "The new", "a live session"
    DESCRIBING_WORDS.has(noun) ||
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
const SAYS = /^(?:thinks?|hopes?|said|says?|know|knows|believe|guess|heard|told|sure|glad)$/;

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
  // "Every morning he wakes up"
  const isTime = TIMES.has(before) || /^(?:mon|tues|wednes|thurs|fri|satur|sun)days?$/.test(before);
  if (isTime && /^(?:every|this|last|next|on|in|at)?$/.test(earlier[0] ?? ''))
    return earlier.length < 2 || earlier[0] === 'every';
  // "Fortunately the weather was good"
  if (before.endsWith('ly') && hasClass(before, CLASS.ADV)) return earlier.length === 0;
  return (
    before === '' || SAYS.test(before) || /^(?:because|when|if|but|so|although|while|now|today)$/.test(before)
  );
}

const isDescribing = (word: string) => DESCRIBING_WORDS.has(word) || canBeAdjective(word);
const isDeterminer = (word: string) => hasClass(word, CLASS.DET | CLASS.NUM) && !hasClass(word, CLASS.WH);
const FOR_ONE = /^(?:an?|another|each|every|this|that|one)$/;
const MOST_WORDS = 3;
/** They join a noun to the one before it: "the results of the test", "the man in the shop". */
const JOINS = /^(?:of|in|on|at|for|from|with)$/;

interface Phrase {
  count: Count | undefined;
  determiner: string;
  /** What stands before it, nearest first */
  rest: readonly string[];
}

/** "My new phone" or "the old windows" at the end of these words, which come nearest first. */
function nounPhrase([noun = '', ...rest]: readonly string[], written = ''): Phrase | undefined {
  const length = rest.findIndex(isDeterminer);
  if (length < 0 || length > MOST_WORDS || isClosedClass(noun)) return undefined;
  const describing = rest.slice(0, length);
  const determiner = rest[length] ?? '';
  const phrase = { determiner, rest: rest.slice(length + 1) };
  // "No steps means no plan"
  if (determiner === 'no' || describing.some((word) => isClosedClass(word) || isSeveral(word)))
    return { ...phrase, count: undefined };
  // "Two hours is enough", "while another runs", "the email Sara sends"
  if (isSeveral(noun, written)) {
    const isSure =
      // "The two ideas"
      (!hasClass(determiner, CLASS.NUM) || isDeterminer(rest[length + 1] ?? '')) &&
      !FOR_ONE.test(determiner) &&
      describing.every(isDescribing);
    return { ...phrase, count: isSure ? 'several' : undefined };
  }
  return { ...phrase, count: isOne(noun) && describing.slice(1).every(isDescribing) ? 'one' : undefined };
}

/** The phrase before one that is joined to it. There a verb would look like a noun: "the baby sleeps and the dog is". */
function joinedPhrase(words: readonly string[]): Phrase | undefined {
  const phrase = nounPhrase(words);
  const describing = words.slice(1, words.length - (phrase?.rest.length ?? 0) - 1);
  return phrase?.count && describing.every(isDescribing) ? phrase : undefined;
}

/** The number of those of whom the words before a verb speak, nearest first. */
export function countNoun(before: readonly string[], written = ''): Count | undefined {
  const [noun = '', joint = '', ...others] = before;
  // "My colleague and I"
  if (noun === 'i' && joint === 'and') {
    const other = joinedPhrase(others);
    return other && opensClause(other.rest) ? 'several' : undefined;
  }
  const phrase = nounPhrase(before, written);
  // "Students", "because people": without an article few can be told.
  if (!phrase) {
    const start = before.findIndex((word, at) => at > 0 && !DESCRIBING_WORDS.has(word));
    if (!opensClause(start < 0 ? [] : before.slice(start))) return undefined;
    return isSeveral(noun, written)
      ? 'several'
      : NEVER_SEVERAL.has(noun) && !/^\p{Lu}{2}/u.test(written)
        ? 'one'
        : undefined;
  }
  const { count, rest } = phrase;
  const [join = '', ...earlier] = rest;
  // "One of my friends"
  if (join === 'of' && /^(?:one|each)$/.test(earlier[0] ?? ''))
    return count === 'several' && opensClause(earlier.slice(1)) ? 'one' : undefined;
  // "People in my country"
  if (JOINS.test(join) && SURELY_SEVERAL.has(earlier[0] ?? '') && opensClause(earlier.slice(1)))
    return 'several';
  const head = join === 'and' || JOINS.test(join) ? joinedPhrase(earlier) : undefined;
  if (head && opensClause(head.rest)) {
    // "My wife and my son", "each man and each woman"
    if (join === 'and') return !count || FOR_ONE.test(head.determiner) ? undefined : 'several';
    // "The students in my class", "the price of the tickets"
    return head.count === 'several' || (count && head.rest[0] !== 'and') ? head.count : undefined;
  }
  // "The milk, the eggs, and the bread are"
  const isJoined = count === 'one' && (join === 'and' || join === 'or');
  return opensClause(rest) && !isJoined ? count : undefined;
}

/** The number of those behind whom "who" stands: "people who work", "a friend who has", but "one of those who has" */
export function countBeforeWho(before: readonly string[]): Count | undefined {
  if (before.includes('of')) return undefined;
  const phrase = nounPhrase(before);
  // "People in this world who"
  if (phrase && JOINS.test(phrase.rest[0] ?? '')) return undefined;
  return phrase ? phrase.count : SURELY_SEVERAL.has(before[0] ?? '') ? 'several' : undefined;
}
