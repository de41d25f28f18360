// A verb whose form does not fit its subject or its auxiliary, where the grammar checker misses it: "the printer don't
// work", "my father own a shop", "she didn't told me". Only where the subject's number is beyond doubt.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { frequencyRank } from '../words/frequency.ts';
import { IRREGULAR_VERBS } from '../words/irregular-verbs.ts';
import { CLASS, hasClass, isClosedClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective, canBeVerb, ingForm } from '../words/word-forms.ts';
import type { Surroundings } from './clause.ts';
import { countNoun, KIN, opensClause, type Count } from './subject.ts';
import { runsOn } from './tokens.ts';

/** Written for one, and for several. */
const FORMS: readonly (readonly [one: string, several: string])[] = [
  ['has', 'have'],
  ['does', 'do'],
  ["doesn't", "don't"],
  ['is', 'are'],
  ['was', 'were'],
  ["isn't", "aren't"],
  ["wasn't", "weren't"],
];
const bare = (form: string) => form.replace("'", '');
const SINGULAR = new Map(FORMS.map(([one, several]) => [bare(several), one]));
const PLURAL = new Map(FORMS.map(([one, several]) => [bare(one), several]));

const BASE_OF_PAST = new Map(IRREGULAR_VERBS.map(([base = '', past = '']) => [past, base]));
/** "We have rose wine": these are also nouns. */
const PARTICIPLE_OF_PAST = new Map(
  IRREGULAR_VERBS.filter(([, past]) => past !== 'rose' && past !== 'lay').map(
    ([, past = '', participle = past]) => [past, participle],
  ),
);

/** Verbs that are hardly ever nouns: behind a noun they are its verb. */
const SURE_VERBS = wordSet(`
  want know think say tell go get give take make live speak eat learn teach own depend happen seem believe remember forget
  understand agree begin start arrive enjoy prefer belong contain include mean become come carry bring send write pass fail
  require explain receive provide keep lose sit need like love hate`);
/** "The bus pass in my bag", "the customer need": of one these can be nouns all the same. */
const ALSO_NOUNS = wordSet('start pass need love hate own send write');
/** They stand behind a subject, and "nearing" and "sorting" make them look like verbs: "it sort of works". */
const NO_VERBS = wordSet('near past beside inside outside opposite then sort kind');

const isVerb = (word: string) => !NO_VERBS.has(word) && (SURE_VERBS.has(word) || canBeVerb(word));
/** Not "he put" and "she read", which can be past. */
const isPresent = (word: string) => !BASE_OF_PAST.has(word) && !/[^s]s$|[^e]ed$/.test(word) && isVerb(word);

function thirdPerson(verb: string): string {
  if (/[^aeiou]y$/.test(verb)) return `${verb.slice(0, -1)}ies`;
  return verb + (/(?:[sxzo]|[cs]h)$/.test(verb) ? 'es' : 's');
}

/** "Go" of "goes"; nothing for a word that is no such form. */
function plainOf(form: string): string | undefined {
  if (!/[^su]s$/.test(form)) return undefined;
  const verbs = [form.slice(0, -1), form.slice(0, -2), `${form.slice(0, -3)}y`].filter(
    (verb) => verb.length > 1 && thirdPerson(verb) === form && isVerb(verb),
  );
  // "Passes" is of "pass", and not of "passe".
  return verbs.toSorted((one, other) => frequencyRank(one) - frequencyRank(other))[0];
}

function formFor(count: Count, form: string): string | undefined {
  if (count === 'several') return PLURAL.get(form) ?? plainOf(form);
  return (
    SINGULAR.get(form) ?? (isPresent(form) && !hasClass(form, CLASS.AUX) ? thirdPerson(form) : undefined)
  );
}

/** Most words need no further look. */
export function mayDisagree(form: string): boolean {
  return (
    SINGULAR.has(form) ||
    PLURAL.has(form) ||
    BASE_OF_PAST.has(form) ||
    isVerb(form) ||
    plainOf(form) !== undefined
  );
}

/** "There is ten percent off": an amount is one thing. */
const AMOUNTS = wordSet(`
  percent hundred thousand million minutes hours days weeks months years feet inches miles metres meters kilos pounds
  dollars euros cents`);
const MANY = wordSet('many several two three four five six seven eight nine ten');
const EVERYONE = wordSet('everyone everybody someone somebody anyone anybody nobody');
/** "Everybody come in" asks, and "everybody know" cannot. */
const NEVER_ASKED_FOR = wordSet('need want like know think love hate hope seem');
const MODAL = /^(?:must|should|can|could|will|would|might)$/;
const BEFORE_PLAIN_FORM = wordSet(`
  can could will would should must may doesnt didnt dont cant couldnt wont wouldnt shouldnt`);
const ASKS = wordSet('do does did can could will would should');
const HAVE = wordSet('have has ive weve youve theyve hes shes');
const BETWEEN = wordSet('never already just not ever always');

/** The form that the verb takes behind an auxiliary: "she can speaks", "he didn't told", "I have never saw" */
function afterAuxiliary(form: string, before: readonly string[]): string | undefined {
  const [auxiliary = '', earlier = ''] = before;
  const plain = plainOf(form);
  const isSure = SURE_VERBS.has(plain ?? '');
  // "Does she has a car?", but "do you kids want"
  if (SUBJECT_PRONOUNS.has(auxiliary) && ASKS.has(earlier))
    return form === 'has' ? 'have' : isSure || /^(?:he|she|it)$/.test(auxiliary) ? plain : undefined;
  if (BEFORE_PLAIN_FORM.has(auxiliary)) {
    const past = auxiliary === 'didnt' ? BASE_OF_PAST.get(form) : undefined;
    // "In may sales rise"
    return (isSure || SUBJECT_PRONOUNS.has(earlier) ? plain : undefined) ?? past;
  }
  const hasHave = HAVE.has(auxiliary) || (BETWEEN.has(auxiliary) && HAVE.has(earlier));
  const participle = PARTICIPLE_OF_PAST.get(form);
  return hasHave && participle !== form ? participle : undefined;
}

/** "Is they coming", "do she like it", "do your brother live here" */
function beforeSubject(
  form: string,
  [subject = '', noun = '', next = '']: readonly string[],
): string | undefined {
  if (/^(?:you|we|they)$/.test(subject)) return PLURAL.get(form);
  if (/^(?:he|she)$/.test(subject)) return form.startsWith('were') ? undefined : SINGULAR.get(form);
  const asksOfKin = form === 'do' && hasClass(subject, CLASS.DET) && KIN.has(noun) && isPresent(next);
  return asksOfKin ? 'does' : undefined;
}

/** What only a verb has behind it. Not "the meeting this week" and "the price list that we sent". */
const OBJECT = /^(?:the|an?|my|your|his|her|our|their|me|him|it|us|them)$/;

/** Whether a word behind a noun is its verb, and no noun itself: "the client work is late", "the project plan for March". */
function isVerbOfNoun(form: string, { token, before, after }: Surroundings, count: Count): boolean {
  const [next = ''] = after;
  // "My brother like me"
  if (form === 'like') return false;
  if (SINGULAR.has(form) || PLURAL.has(form)) return !SUBJECT_PRONOUNS.has(next);
  const end = after.findIndex((word) => hasClass(word, CLASS.CONJ | CLASS.WH));
  const clause = end < 0 ? after : after.slice(0, end);
  // "The bus stop the driver missed"
  const isOtherVerb = (word: string) =>
    (hasClass(word, CLASS.AUX) && word !== 'to') || BASE_OF_PAST.has(word) || /[^e]ed$/.test(word);
  if (clause.some(isOtherVerb)) return false;
  const plain = plainOf(form) ?? form;
  if (SURE_VERBS.has(plain) && !(count === 'one' && ALSO_NOUNS.has(plain))) return true;
  const goesOn = next === '' || isClosedClass(next) || hasClass(next, CLASS.ADV) || canBeAdjective(next);
  return (runsOn(token) && OBJECT.test(next)) || (KIN.has(before[0] ?? '') && goesOn);
}

/** The verb as the words around it ask for it, given its normalised form. Empty for a word that is too many. */
export function agreeingVerb(form: string, around: Surroundings): string | undefined {
  const { previous, before, after } = around;
  const [subject = '', ...others] = before;
  const [next = ''] = after;
  // "I must to go"
  if (form === 'to')
    return MODAL.test(subject) &&
      SUBJECT_PRONOUNS.has(others[0] ?? '') &&
      opensClause(others.slice(1)) &&
      canBeVerb(next)
      ? ''
      : undefined;
  // "I look forward to hear from you", but "to lunch with you"
  const isAwaited = subject === 'to' && others[0] === 'forward';
  const hasObject = hasClass(next, CLASS.PRON) || /^(?:from|with)$/.test(next);
  if (isAwaited && hasObject && canBeVerb(form) && !form.endsWith('ing')) return ingForm(form);
  // "Our customers' needs", "the title 'Pick a goal'"
  if (previous && before.length > 0 && !runsOn(previous)) return undefined;
  if (subject === '' || hasClass(subject, CLASS.WH)) return beforeSubject(form, after);
  if (subject === 'there') {
    const areMany = MANY.has(next) && !/^an?$/.test(after[1] ?? '') && !AMOUNTS.has(after[1] ?? '');
    return areMany && opensClause(others) && /^(?:is|was)/.test(form) ? PLURAL.get(form) : undefined;
  }
  // "If the bus were late"
  if (form.startsWith('were') && /\b(?:if|though|unless)\b/.test(before.join(' '))) return undefined;
  if (EVERYONE.has(subject) && opensClause(others))
    return /^(?:every|no)/.test(subject) && NEVER_ASKED_FOR.has(form)
      ? thirdPerson(form)
      : SINGULAR.get(form);
  if (/^(?:he|she|it)$/.test(subject) && opensClause(others))
    return next === 'not' ? undefined : formFor('one', form);
  if (/^(?:we|they|you|i)$/.test(subject) && opensClause(others)) {
    if (subject === 'i' && /^(?:is|was)/.test(form)) return undefined;
    // "You kids"
    return (
      PLURAL.get(form) ??
      (/^(?:we|you)$/.test(subject) && !SURE_VERBS.has(plainOf(form) ?? '') ? undefined : plainOf(form))
    );
  }
  const count = countNoun(around);
  if (count && isVerbOfNoun(form, around, count)) return formFor(count, form);
  return afterAuxiliary(form, before);
}
