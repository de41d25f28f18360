// A verb whose form does not fit its subject or its auxiliary, where the grammar checker misses it: "there is many people",
// "my brother work here", "she didn't told me". Only subjects whose number is beyond doubt are looked at.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { frequencyRank, UNRANKED } from '../words/frequency.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { canBeAdjective, canBeVerb, ingForm } from '../words/word-forms.ts';
import type { Surroundings } from './clause.ts';

/** Verbs whose plain form is neither past nor often another word: "he work" can only be "he works". */
const PLAIN_VERBS = splitWords(`
  need want like know think say tell go get give take make work live speak eat drink sleep study learn teach love hate
  help ask write send buy pay sell wait depend rain happen seem believe remember forget understand agree start begin try
  use travel drive arrive leave hope enjoy prefer belong contain include mean become come carry bring pass fail`);
const thirdPerson = (verb: string) =>
  /[^aeiou]y$/.test(verb) ? `${verb.slice(0, -1)}ies` : verb + (/(?:[sxzo]|[cs]h)$/.test(verb) ? 'es' : 's');

/** Written for one, and for several. */
const FORMS: readonly (readonly [one: string, several: string])[] = [
  ['has', 'have'],
  ["doesn't", "don't"],
  ['is', 'are'],
  ['was', 'were'],
  ["isn't", "aren't"],
  ["wasn't", "weren't"],
];
const bare = (form: string) => form.replace("'", '');
const SINGULAR = new Map(FORMS.map(([one, several]) => [bare(several), one]));
const PLURAL = new Map(FORMS.map(([one, several]) => [bare(one), several]));
const THIRD_PERSON = new Map(PLAIN_VERBS.map((verb) => [verb, thirdPerson(verb)]));
const PLAIN = new Map(PLAIN_VERBS.map((verb) => [thirdPerson(verb), verb]));

/** Each with its past and its participle. */
const IRREGULAR = `
  go went gone, see saw seen, eat ate eaten, write wrote written, do did done, take took taken, give gave given,
  come came come, begin began begun, break broke broken, speak spoke spoken, drink drank drunk, know knew known,
  drive drove driven, choose chose chosen, forget forgot forgotten, fall fell fallen, become became become, run ran run,
  grow grew grown, fly flew flown, throw threw thrown, tell told told, say said said, hear heard heard, think thought thought,
  find found found, leave left left, keep kept kept, make made made, pay paid paid, send sent sent, buy bought bought,
  bring brought brought, teach taught taught, catch caught caught, meet met met, sell sold sold, sleep slept slept,
  understand understood understood, lose lost lost, feel felt felt, have had had, get got got`
  .split(',')
  .map(splitWords);
const BASE_OF_PAST = new Map(IRREGULAR.map(([base = '', past = '']) => [past, base]));
const PARTICIPLE_OF_PAST = new Map(IRREGULAR.map(([, past = '', participle = '']) => [past, participle]));

/** "Everybody come in" asks, and "everybody know" cannot. */
const NEVER_ASKED_FOR = wordSet('need want like know think love hate hope seem');
const EVERYONE = wordSet('everyone everybody someone somebody anyone anybody nobody');
/** One person, whatever else the word can mean. */
const PERSON = wordSet(`
  brother sister mother father mom mum dad son daughter wife husband uncle aunt cousin boss manager teacher doctor
  nurse friend neighbour neighbor colleague client customer patient lawyer boyfriend girlfriend`);
const PEOPLE = wordSet(
  'children people parents friends students patients customers colleagues kids men women',
);
/** They end like several, and are one. */
const ONE_LIKE_SEVERAL = wordSet('news series species means maths headquarters');
/** "Documents" beside "document". "Gas", "lens" and "canvas" are far more common than what they would be several of. */
const RARER_THAN_SEVERAL = 4;

export function isSeveral(noun: string, written = ''): boolean {
  if (PEOPLE.has(noun)) return true;
  if (
    !/[^sui]s$/.test(noun) ||
    noun.endsWith('ics') ||
    ONE_LIKE_SEVERAL.has(noun) ||
    /^\p{Lu}/u.test(written)
  )
    return false;
  const rank = Math.min(
    ...[noun.slice(0, -1), noun.replace(/es$/, ''), noun.replace(/ies$/, 'y')]
      .filter((one) => one !== noun && one.length > 2)
      .map(frequencyRank),
  );
  return rank !== UNRANKED && rank < RARER_THAN_SEVERAL * frequencyRank(noun);
}

const OWNER = wordSet('my your his her our their the');
const MANY = wordSet('many several two three four five six seven eight nine ten');
/** "There is ten percent off": an amount is one thing. */
const MEASURES = wordSet(`
  percent hundred thousand million minutes hours days weeks months years feet inches miles metres meters kilos pounds
  dollars euros cents`);
const BEFORE_PLAIN_FORM = wordSet(`
  can could will would should must may doesnt didnt dont cant couldnt wont wouldnt shouldnt`);
const ASKS = wordSet('do does did can could will would should');
const HAVE = wordSet('have has ive weve youve theyve hes shes');
const BETWEEN = wordSet('never already just not ever always');
/** "I suggest that he go", "it is important that she come" */
const WISHES =
  /^(?:suggest\w*|recommend\w*|insist\w*|demand\w*|ask\w*|propos\w*|request\w*|important|essential|vital|lest)$/;

/** Whether nothing before the subject can change its verb, as "let everyone have" and "does my brother have" do. */
function opensClause(words: readonly string[]): boolean {
  const [before = ''] = words;
  if (words.some((word) => WISHES.test(word))) return false;
  // "Tom and everyone have": there "and" joins two subjects.
  if (before === '' || (words.length === 1 && /^(?:and|or)$/.test(before))) return true;
  return /^(?:that|because|when|but|so|think|thinks|hope|hopes|said|says|now|today)$/.test(before);
}

/** The form that the verb takes behind an auxiliary: "she can speaks", "he didn't told", "I have never saw" */
function afterAuxiliary(form: string, before: readonly string[]): string | undefined {
  const [auxiliary = '', earlier = ''] = before;
  // "Does she has a car?"
  if (/^(?:i|you|he|she|it|we|they)$/.test(auxiliary) && ASKS.has(earlier))
    return form === 'has' ? 'have' : PLAIN.get(form);
  if (BEFORE_PLAIN_FORM.has(auxiliary)) {
    const past = auxiliary === 'didnt' ? BASE_OF_PAST.get(form) : undefined;
    return PLAIN.get(form) ?? past;
  }
  const hasHave = HAVE.has(auxiliary) || (BETWEEN.has(auxiliary) && HAVE.has(earlier));
  const participle = PARTICIPLE_OF_PAST.get(form);
  return hasHave && participle !== form ? participle : undefined;
}

/** Behind a noun each of these can be one too: "our client work is late", "the customer help centre". */
const ALSO_NOUNS = wordSet(`
  need needs want wants work works drink drinks sleep study studies love loves hate help helps ask asks buy buys pay
  wait waits start starts try use uses travel travels drive drives leave hope hopes pass passes`);

/** Whether a word behind a noun is its verb: "my brother work here", "the customer want a refund". */
function isVerbOfNoun(form: string, after: readonly string[]): boolean {
  const [next = ''] = after;
  // "My brother like me", "a friend like you"
  if (form === 'like') return false;
  const goesOn = next === '' || hasClass(next, CLASS.DET | CLASS.PRON | CLASS.PREP | CLASS.ADV);
  const hasOtherVerb = after.some((word) => hasClass(word, CLASS.AUX) && word !== 'to');
  return !ALSO_NOUNS.has(form) || ((goesOn || canBeAdjective(next)) && !hasOtherVerb);
}

const forOne = (form: string) => SINGULAR.get(form) ?? THIRD_PERSON.get(form);
const forSeveral = (form: string) => PLURAL.get(form) ?? PLAIN.get(form);

/** Most words need no further look. */
export function mayDisagree(form: string): boolean {
  return (forOne(form) ?? forSeveral(form) ?? BASE_OF_PAST.get(form)) !== undefined;
}

/** The verb as the words before it ask for it, given its normalised form. */
export function agreeingVerb(form: string, { previous, before, after }: Surroundings): string | undefined {
  // "I look forward to hear from you", but "to lunch with you"
  const isAwaited = before[0] === 'to' && before[1] === 'forward';
  const hasObject = hasClass(after[0] ?? '', CLASS.PRON) || /^(?:from|with)$/.test(after[0] ?? '');
  if (isAwaited && hasObject && canBeVerb(form) && !form.endsWith('ing')) return ingForm(form);
  // "Our customers' needs"
  if (/^['’]/.test(previous?.after ?? '')) return undefined;
  const [subject = '', ...others] = before;
  const [owner = '', ...earlier] = others;
  if (subject === 'there') {
    const isSeveral =
      MANY.has(after[0] ?? '') && !/^an?$/.test(after[1] ?? '') && !MEASURES.has(after[1] ?? '');
    return isSeveral && opensClause(others) && /^(?:is|was)/.test(form) ? PLURAL.get(form) : undefined;
  }
  if (EVERYONE.has(subject) && opensClause(others))
    return /^(?:every|no)/.test(subject) && NEVER_ASKED_FOR.has(form) ? forOne(form) : SINGULAR.get(form);
  if (PERSON.has(subject) && OWNER.has(owner) && opensClause(earlier))
    return isVerbOfNoun(form, after) ? forOne(form) : undefined;
  if (/^(?:he|she|it)$/.test(subject) && (opensClause(others) || owner === 'if'))
    return THIRD_PERSON.get(form);
  if (/^(?:we|they|you|i)$/.test(subject) && opensClause(others))
    return subject === 'i' && /^(?:is|was)/.test(form) ? undefined : forSeveral(form);
  const isOwned = OWNER.has(owner);
  if (
    (isOwned ? isSeveral(subject, previous?.text) : PEOPLE.has(subject)) &&
    opensClause(isOwned ? earlier : others)
  )
    return isVerbOfNoun(form, after) ? forSeveral(form) : undefined;
  return afterAuxiliary(form, before);
}
