// A verb whose form does not fit its subject or its auxiliary, where the grammar checker misses it: "the printer don't
// work", "my father own a shop", "she didn't told me". Only where the subject's number is beyond doubt.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { isCommonWord } from '../words/common-words.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { frequencyRank } from '../words/frequency.ts';
import { IRREGULAR_VERBS } from '../words/irregular-verbs.ts';
import { PLAIN_VERBS } from '../words/plain-verbs.ts';
import { CLASS, hasClass, isClosedClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { canBeAdjective, canBeVerb, ingForm, thirdPerson } from '../words/word-forms.ts';
import type { Surroundings } from './clause.ts';
import {
  countBeforeWho,
  countNoun,
  isOne,
  KIN,
  opensClause,
  SURELY_SEVERAL,
  TIMES,
  type Count,
} from './subject.ts';
import { runsOn, startsWithCapital } from './tokens.ts';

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

const PARTICIPLE_OF_PLAIN = new Map(
  IRREGULAR_VERBS.map(([base = '', past = '', participle = past]) => [base, participle]),
);
/** Not "broke" and "saw", which can follow "was" all the same */
const DONE_TO_THINGS = wordSet('gave took wrote stole chose ate drove threw spoke forgot drew');

/** "The bus pass in my bag", "the customer need": of one these can be nouns all the same. */
const ALSO_NOUNS = wordSet('start pass need love hate own send write cost');
/** They stand behind a subject, and "nearing" and "sorting" make them look like verbs: "it sort of works". */
const NO_VERBS = wordSet('near past beside inside outside opposite then sort kind even');

const isVerb = (word: string) => !NO_VERBS.has(word) && (PLAIN_VERBS.has(word) || canBeVerb(word));
/** Not "he put" and "she read", which can be past. */
const isPresent = (word: string) => !BASE_OF_PAST.has(word) && !/[^s]s$|[^e]ed$/.test(word) && isVerb(word);

/** "Go" of "goes"; nothing for a word that is no such form. */
export function plainOf(form: string): string | undefined {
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

const REGULAR_PAST = /[^e]ed$/;

/** "Receive" of "received"; nothing for "embed" */
function baseOfRegular(form: string): string | undefined {
  if (!REGULAR_PAST.test(form)) return undefined;
  const stem = form.slice(0, -2);
  return [`${stem}e`, stem, stem.replace(/(.)\1$/, '$1'), stem.replace(/i$/, 'y')].find(
    (verb) => verb.length > 2 && regularPast(verb) === form && isVerb(verb),
  );
}

/** "Fixed", "stopped", "tried" */
function regularPast(verb: string): string {
  const forms = [`${verb}ed`, `${verb}d`, `${verb}${verb.at(-1)}ed`, `${verb.replace(/y$/, 'i')}ed`];
  return forms.toSorted((one, other) => frequencyRank(one) - frequencyRank(other))[0] ?? verb;
}

/** Most words need no further look. */
export function mayDisagree(form: string): boolean {
  return (
    SINGULAR.has(form) ||
    PLURAL.has(form) ||
    MODAL.test(form) ||
    BASE_OF_PAST.has(form) ||
    isVerb(form) ||
    REGULAR_PAST.test(form) ||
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
  can could will would should must may doesnt didnt dont cant couldnt wont wouldnt shouldnt youll theyll`);
const ASKS = wordSet('do does did can could will would should');
const HAVE = wordSet('have has ive weve youve theyve hes shes');
const BETWEEN = wordSet('never already just not ever always');

/** The form that the verb takes behind an auxiliary: "she can speaks", "he didn't told", "I have never saw" */
function afterAuxiliary(
  form: string,
  before: readonly string[],
  after: readonly string[],
): string | undefined {
  const [auxiliary = '', earlier = ''] = before;
  const [next = '', further = ''] = after;
  const plain = plainOf(form);
  const isSure = PLAIN_VERBS.has(plain ?? '');
  // "Does she has a car?", but "do you kids want"
  if (SUBJECT_PRONOUNS.has(auxiliary) && ASKS.has(earlier))
    return form === 'has' ? 'have' : isSure || /^(?:he|she|it)$/.test(auxiliary) ? plain : undefined;
  // "Does your son needs help?"
  const [, determiner = '', asks = '', ...others] = before;
  const asksOfOne = /^(?:does|did)$/.test(asks) && hasClass(determiner, CLASS.DET) && others.length === 0;
  if (asksOfOne && plain && (KIN.has(auxiliary) || (isSure && isOne(auxiliary)))) return plain;
  // "The will provides", "this can contains water"
  if (BEFORE_PLAIN_FORM.has(auxiliary) && !hasClass(earlier, CLASS.DET)) {
    const past = auxiliary === 'didnt' ? (BASE_OF_PAST.get(form) ?? baseOfRegular(form)) : undefined;
    if (form === 'has') return 'have';
    // "In may sales rise"
    return (isSure || SUBJECT_PRONOUNS.has(earlier) ? plain : undefined) ?? past;
  }
  const hasHave = HAVE.has(auxiliary) || (BETWEEN.has(auxiliary) && HAVE.has(earlier));
  const participle = PARTICIPLE_OF_PAST.get(form);
  // "The pills was gave at noon", but "I was broke"
  const isDone = /^(?:was|were|been|being)$/.test(auxiliary) && DONE_TO_THINGS.has(form);
  if ((hasHave || isDone) && participle !== form && participle) return participle;
  // "The patient was admit yesterday", but "all he did was admit it"
  const isDoneTo = /^(?:was|were|been)$/.test(auxiliary) && PLAIN_VERBS.has(form) && !ALSO_NOUNS.has(form);
  const isWhole = next === '' || hasClass(next, CLASS.PREP) || /^(?:yesterday|today|last)$/.test(next);
  if (isDoneTo && isWhole && !before.some((word) => /^(?:d(?:o|id|oes|one)|all|what)$/.test(word)))
    return PARTICIPLE_OF_PLAIN.get(form) ?? regularPast(form);
  // "I have fix the bug", but "they have work the next day" and "double the work"
  const hasSubject =
    SUBJECT_PRONOUNS.has(earlier) ||
    /^(?:ive|weve|youve|theyve)$/.test(auxiliary) ||
    // "My brother has buy a car", but "the shop has work the next day"
    (PLAIN_VERBS.has(form) && countNoun(before.slice(1)) !== undefined);
  const takesObject = OBJECT.test(next) || (next === 'you' && PARTICIPLE_OF_PLAIN.has(form));
  const hasObject = takesObject && !TIMES.has(further) && !/^(?:next|same|following|whole)$/.test(further);
  const isBare =
    hasHave && hasSubject && hasObject && isPresent(form) && !isClosedClass(form) && !isNumberWord(form);
  return isBare ? (PARTICIPLE_OF_PLAIN.get(form) ?? regularPast(form)) : undefined;
}

/** "Is they coming", "do she like it", "do your brother live here", "do you can help" */
function beforeSubject(
  form: string,
  [subject = '', noun = '', next = '']: readonly string[],
): string | undefined {
  // "Do it will help" tells somebody to.
  const asks =
    /^(?:do|does)$/.test(form) && SUBJECT_PRONOUNS.has(subject) && !(form === 'do' && subject === 'it');
  if (asks && MODAL.test(noun) && canBeVerb(next)) return noun;
  if (/^(?:you|we|they)$/.test(subject)) return PLURAL.get(form);
  if (/^(?:he|she)$/.test(subject)) return form.startsWith('were') ? undefined : SINGULAR.get(form);
  // "Does your parents live here?", "are your sister coming?"
  const count = KIN.has(noun) ? 'one' : SURELY_SEVERAL.has(noun) ? 'several' : undefined;
  const asksOfPeople = hasClass(subject, CLASS.DET) && next !== 'and' && form !== 'were';
  if (count && asksOfPeople && (/^(?:is|are|was)$/.test(form) || (form.startsWith('do') && isPresent(next))))
    return formFor(count, form);
  return undefined;
}

/** What is said or thought has a verb of its own. */
const SAYS_SOMETHING = wordSet('say think know believe tell');
/** What only a verb has behind it. Not "the meeting this week" and "the price list that we sent". */
const OBJECT = /^(?:the|an?|my|your|his|her|our|their|me|him|it|us|them)$/;

/** Whether a word behind a noun is its verb, and no noun itself: "the client work is late", "the project plan for March". */
function isVerbOfNoun(form: string, { token, before, after }: Surroundings, count: Count): boolean {
  const [next = '', further = ''] = after;
  // "My brother like me"
  if (form === 'like') return false;
  // "The customer need of help", but "the patient complain of pain"
  if (next === 'of' && (!PLAIN_VERBS.has(form) || ALSO_NOUNS.has(form))) return false;
  if (SINGULAR.has(form) || PLURAL.has(form)) return !SUBJECT_PRONOUNS.has(next);
  const end = after.findIndex((word) => hasClass(word, CLASS.CONJ | CLASS.WH));
  const clause = end < 0 ? after : after.slice(0, end);
  // "The bus stop the driver missed"
  const isOtherVerb = (word: string, at: number) =>
    // "The left knee"
    !hasClass(clause[at - 1] ?? '', CLASS.DET) &&
    ((hasClass(word, CLASS.AUX) && word !== 'to') || BASE_OF_PAST.has(word) || /[^e]ed$/.test(word));
  // "The lawyer say the contract is not valid"
  if (SAYS_SOMETHING.has(plainOf(form) ?? form) && next !== 'how') return true;
  if (clause.some(isOtherVerb)) return false;
  const plain = plainOf(form) ?? form;
  // "The old man still walk"
  if (OFTEN.has(before[0] ?? '') && !canBeAdjective(form)) return true;
  const isKin = KIN.has(before[0] ?? '');
  if (PLAIN_VERBS.has(plain) && (count === 'several' || isKin || !ALSO_NOUNS.has(plain))) return true;
  // "The state it reports"
  const hasObject = OBJECT.test(next) && !(SUBJECT_PRONOUNS.has(next) && further !== '' && isVerb(further));
  // "The soup taste strange"
  const isDescribed =
    DESCRIBING_WORDS.has(next) &&
    !next.endsWith('ing') &&
    /^(?:and|but|because|when|if|so|here|today)?$/.test(further);
  // "The app crash when I open it"
  const opensReason =
    /^(?:whenever|because)$/.test(next) || (next === 'when' && SUBJECT_PRONOUNS.has(further));
  const isWhole = (opensReason || (next === 'every' && further === 'time')) && isVerb(plain);
  if (runsOn(token) && (hasObject || isDescribed || isWhole)) return true;
  const goesOn = next === '' || isClosedClass(next) || hasClass(next, CLASS.ADV) || canBeAdjective(next);
  return isKin && goesOn;
}

/** They stand between a subject and its verb. */
const OFTEN = wordSet('always never often usually still sometimes really');

const isMainVerb = (word: string) =>
  !isClosedClass(word) &&
  (/[^e]ed$/.test(word) || BASE_OF_PAST.has(word) || PLAIN_VERBS.has(plainOf(word) ?? word));
const LETS =
  /^(?:let|lets|make|makes|made|help|helps|helped|see|sees|saw|hear|hears|heard|watch\w*|to|think|hope|know|says?)$/;

/** Where a new clause begins behind "and", since a verb stands before it: "he lives in Cairo and his wife have two kids" */
function clauseOf(before: string[]): string[] {
  const and = before.indexOf('and');
  const earlier = before.slice(and + 1);
  const isStatement =
    !hasClass(earlier.at(-1) ?? '', CLASS.AUX) &&
    !earlier.some((word) => LETS.test(word) || word === 'that' || hasClass(word, CLASS.WH));
  const isVerbOfPerson = (word: string, at: number) => {
    const subject = earlier[at + 1] ?? '';
    const isVerb = isMainVerb(word) || /^(?:is|am|are|was|were|has|have|had)$/.test(word);
    return (SUBJECT_PRONOUNS.has(subject) || KIN.has(subject)) && isVerb;
  };
  // "I am sure he and she have time"
  const isJoined = SUBJECT_PRONOUNS.has(earlier[0] ?? '');
  return and > 0 && isStatement && !isJoined && earlier.some(isVerbOfPerson) ? before.slice(0, and) : before;
}

/** "She works in a bank and live with her parents" */
function isSecondVerb(form: string, [joint = '', ...earlier]: readonly string[]): boolean {
  if (joint !== 'and' || !PLAIN_VERBS.has(form) || ALSO_NOUNS.has(form)) return false;
  if (earlier.some((word) => LETS.test(word))) return false;
  const first = earlier.findIndex(
    (word, at) =>
      /^(?:he|she)$/.test(earlier[at + 1] ?? '') ||
      isMainVerb(word) ||
      hasClass(word, CLASS.AUX | CLASS.CONJ | CLASS.WH),
  );
  const verb = earlier[first] ?? '';
  const subject = earlier.slice(first + 1);
  const isOfOne = /^(?:he|she)$/.test(subject[0] ?? '')
    ? opensClause(subject.slice(1))
    : countNoun(subject) === 'one';
  const isNow =
    /^(?:is|has|have)$/.test(verb) ||
    (!isClosedClass(verb) && (plainOf(verb) ?? (isPresent(verb) || undefined)));
  return first >= 0 && isOfOne && Boolean(isNow);
}

/** "The new documents", with nothing before them; nearest first */
function isNounAlone(words: readonly string[]): boolean {
  const describing = words.slice(0, -1);
  return describing.length > 0 && hasClass(words.at(-1) ?? '', CLASS.DET) && !describing.some(isClosedClass);
}

/** "What can you can do", but "as soon as I can you can start" */
function isAskedTwice(modal: string, [subject = '', asks, ...earlier]: readonly string[]): boolean {
  const opens = earlier.length === 0 || (earlier.length === 1 && hasClass(earlier[0] ?? '', CLASS.WH));
  return asks === modal && SUBJECT_PRONOUNS.has(subject) && opens;
}

/** The verb as the words around it ask for it, given its normalised form. Empty for a word that is too many. */
export function agreeingVerb(form: string, around: Surroundings): string | undefined {
  const { previous, after } = around;
  const before = clauseOf(around.before);
  const [subject = '', ...others] = OFTEN.has(before[0] ?? '') ? before.slice(1) : before;
  const [next = ''] = after;
  // "I must to go"
  if (form === 'to')
    return MODAL.test(subject) &&
      SUBJECT_PRONOUNS.has(others[0] ?? '') &&
      opensClause(others.slice(1)) &&
      canBeVerb(next)
      ? ''
      : undefined;
  if (MODAL.test(form)) return isAskedTwice(form, before) && canBeVerb(next) ? '' : undefined;
  // "I look forward to hear from you", but "to lunch with you" and "came forward to serve him"
  const isAwaited = subject === 'to' && others[0] === 'forward' && (others[1] ?? '').startsWith('look');
  const hasObject = hasClass(next, CLASS.PRON) || /^(?:from|with)$/.test(next);
  if (isAwaited && hasObject && canBeVerb(form) && !form.endsWith('ing')) return ingForm(form);
  // "Our customers' needs", "the title 'Pick a goal'"
  if (previous && before.length > 0 && !runsOn(previous)) return undefined;
  if (subject === 'who' && others.length > 0) {
    const count = countBeforeWho(others);
    return count && !SUBJECT_PRONOUNS.has(next) ? formFor(count, form) : undefined;
  }
  // "The documents that was sent", but "I told the boys that was enough"
  if (subject === 'that' && isNounAlone(around.before.slice(1))) {
    const count = countNoun(others);
    const fitting = (count === 'several' ? PLURAL : SINGULAR).get(form);
    if (count && fitting && !SUBJECT_PRONOUNS.has(next)) return fitting;
  }
  if (subject === '' || hasClass(subject, CLASS.WH)) return beforeSubject(form, after);
  if (subject === 'there') {
    const areMany = MANY.has(next) && !/^an?$/.test(after[1] ?? '') && !AMOUNTS.has(after[1] ?? '');
    if (!opensClause(others)) return undefined;
    if (/^(?:is|was)/.test(form)) return areMany ? PLURAL.get(form) : undefined;
    // "There are a problem", but "there are a few"
    const noun = after.slice(1).find((word) => !DESCRIBING_WORDS.has(word)) ?? '';
    return /^an?$/.test(next) && isOne(noun) ? SINGULAR.get(form) : undefined;
  }
  // "If the bus were late"
  if (form.startsWith('were') && /\b(?:if|though|unless)\b/.test(before.join(' '))) return undefined;
  // "This are my friends"
  if (subject === 'this' && others.length === 0 && /^(?:are|were|have)$/.test(form))
    return SINGULAR.get(form);
  if (/^(?:these|those)$/.test(subject) && others.length === 0) return PLURAL.get(form);
  // "Sara want to come"
  const isName =
    startsWithCapital(previous) &&
    before[0] === subject &&
    !isClosedClass(subject) &&
    !/(?:s|men)$/.test(subject) &&
    (others.length > 0 || !isCommonWord(subject));
  if (isName && opensClause(others) && NEVER_ASKED_FOR.has(form) && form !== 'love') return thirdPerson(form);
  if (EVERYONE.has(subject) && opensClause(others))
    return /^(?:every|no)/.test(subject) && NEVER_ASKED_FOR.has(form)
      ? thirdPerson(form)
      : SINGULAR.get(form);
  if (isSecondVerb(form, around.before)) return thirdPerson(form);
  if (/^(?:he|she|it)$/.test(subject) && opensClause(others))
    return next === 'not' && !SINGULAR.has(form) ? undefined : formFor('one', form);
  const count = countNoun([subject, ...others], before[0] === subject ? previous?.text : '');
  // "The traffic was bad and we was late": with another subject before "and" they are several all the same.
  const areSeveral = /^(?:we|they)$/.test(subject) && others[0] === 'and';
  if (areSeveral || (/^(?:we|they|you|i)$/.test(subject) && opensClause(others))) {
    if (subject === 'i' && /^(?:is|was|were)/.test(form))
      return form === 'were' && others[0] !== 'and' ? 'was' : undefined;
    // "You kids"
    return (
      PLURAL.get(form) ??
      (/^(?:we|you)$/.test(subject) &&
      !(subject === 'we' && next === '') &&
      !PLAIN_VERBS.has(plainOf(form) ?? '')
        ? undefined
        : plainOf(form))
    );
  }
  if (count && isVerbOfNoun(form, around, count)) return formFor(count, form);
  return afterAuxiliary(form, before, after);
}
