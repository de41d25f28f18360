// A noun whose number does not fit the word before it: "every days", "one of the printer", "this contracts is void".
// Where determiner, noun and verb disagree, the two that agree are right.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { frequencyRank } from '../words/frequency.ts';
import { PLAIN_VERBS } from '../words/plain-verbs.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { canBeVerb } from '../words/word-forms.ts';
import type { Surroundings } from './clause.ts';
import { isOne, isSeveral, NEVER_SEVERAL, TIMES, UNCOUNTED } from './subject.ts';
import { runsOn } from './tokens.ts';

const IRREGULAR = new Map([
  ['child', 'children'],
  ['person', 'people'],
  ['man', 'men'],
  ['woman', 'women'],
]);
const ONE_OF_IRREGULAR = new Map(Array.from(IRREGULAR, ([one, several]) => [several, one]));

const FOR_ONE = wordSet('each every another this');
const FOR_SEVERAL = wordSet(`
  these those many several two three four five six seven eight nine ten eleven twelve twenty thirty forty fifty`);
const VERB_OF_ONE = /^(?:is|was|has|isnt|wasnt|hasnt|does|doesnt)$/;
const VERB_OF_SEVERAL = /^(?:are|were|have|arent|werent|havent|dont)$/;
const OF_WHICH = /^(?:the|my|your|his|her|our|their|these|those)$/;

const mostCommon = (forms: readonly string[]) =>
  forms.toSorted((one, other) => frequencyRank(one) - frequencyRank(other))[0] ?? '';

function singularOf(noun: string): string {
  const forms = [noun.slice(0, -1), noun.replace(/es$/, ''), noun.replace(/ies$/, 'y')];
  return ONE_OF_IRREGULAR.get(noun) ?? mostCommon(forms.filter((form) => form !== noun));
}

function pluralOf(noun: string): string {
  const forms = [`${noun}s`, `${noun}es`, noun.replace(/y$/, 'ies')];
  return IRREGULAR.get(noun) ?? mostCommon(forms.filter((form) => form !== noun));
}

/** "Coffee" and "bread" are not counted, whatever stands before them. */
const isCounted = (noun: string) => isOne(noun) && !UNCOUNTED.has(noun);

/** "One of the printer", "most of the student are", "all my friend are" */
function isOutOfSeveral(
  [determiner = '', of = '', amount = '', earlier = '']: readonly string[],
  next: string,
): boolean {
  if (!OF_WHICH.test(determiner)) return false;
  if (of === 'of' && amount === 'one') return !hasClass(earlier, CLASS.DET);
  const quantity = of === 'of' ? amount : of;
  return /^(?:all|most|some|many|both|few)$/.test(quantity) && VERB_OF_SEVERAL.test(next);
}

/** Most words need no further look. */
export function mayBeCounted(form: string, previous: string): boolean {
  return (
    form === 'these' ||
    form === 'those' ||
    FOR_ONE.has(previous) ||
    FOR_SEVERAL.has(previous) ||
    OF_WHICH.test(previous)
  );
}

function agreeingNoun(form: string, { token, previous, before, after }: Surroundings): string | undefined {
  const [determiner = ''] = before;
  const [next = ''] = after;
  // "Every sales call", "a four drawer, metal cabinet": what it counts is still to come.
  const isBeforeTime = /^(?:this|last|every)$/.test(next) && TIMES.has(after[1] ?? '');
  const endsPhrase =
    isBeforeTime ||
    (next === '' && !token.after.startsWith(',')) ||
    PLAIN_VERBS.has(next) ||
    hasClass(next, CLASS.AUX | CLASS.PREP);
  if (/\W/.test(token.text) || PLAIN_VERBS.has(form) || (previous && !runsOn(previous))) return undefined;
  if (FOR_ONE.has(determiner)) {
    if (!isSeveral(form, token.text)) return undefined;
    const one = singularOf(form);
    // "This works", "each needs a key": the determiner may stand alone, and the word be its verb.
    if (PLAIN_VERBS.has(one)) return undefined;
    if (determiner === 'this') return VERB_OF_ONE.test(next) ? one : undefined;
    return endsPhrase && (determiner === 'every' || !canBeVerb(one)) ? one : undefined;
  }
  if (!endsPhrase || !isCounted(form)) return undefined;
  if (isOutOfSeveral(before, next)) return pluralOf(form);
  // "The two win the prize", "two by two"
  const isNoun = VERB_OF_SEVERAL.test(next) || !canBeVerb(form);
  return FOR_SEVERAL.has(determiner) && isNoun && !VERB_OF_ONE.test(next) ? pluralOf(form) : undefined;
}

/** "These test is" and "these informations are" speak of one thing. */
function agreeingDeterminer(form: string, { before, after }: Surroundings): string | undefined {
  const [noun = '', verb = ''] = after;
  const isUncounted = NEVER_SEVERAL.has(noun.replace(/s$/, ''));
  const isOfOne = isUncounted || (isOne(noun) && !PLAIN_VERBS.has(noun) && VERB_OF_ONE.test(verb));
  if (!isOfOne || before[0] === 'of') return undefined;
  return form === 'these' ? 'this' : 'that';
}

/** The noun or determiner in the number that the words around it ask for, given its normalised form */
export function agreeingNumber(form: string, around: Surroundings): string | undefined {
  return form === 'these' || form === 'those' ? agreeingDeterminer(form, around) : agreeingNoun(form, around);
}
