// Words that sound alike ("their" and "there", "to" and "too"), settled by the words around them. Each rule also
// names the correct sentences that it must leave alone: changing a right word is worse than missing a wrong one.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { CLASS, hasClass, isClosedClass, MODALS, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import type { Surroundings } from './clause.ts';
import { startsWithCapital } from './tokens.ts';

export interface Confusable {
  heard: string;
  written: string;
  when(around: Surroundings): boolean;
}

const EXISTENTIAL = wordSet('is are was were isnt arent wasnt werent will would has have had');
const PREDICATES = wordSet(`
  not going coming gonna doing trying looking getting waiting making taking all just still also already probably
  definitely actually really always never here`);
const CLOSING_PREDICATES = wordSet('right wrong good bad fine ok okay sure done ready late early close');
const IT_IS = wordSet(`
  not a an the just also already probably definitely actually really too been going gonna my your our their his her
  this that because since always never`);
const CLOSING_IT_IS = wordSet('fine ok okay good bad great easy hard true false done ready');
const YOU_ARE = wordSet(`
  not going coming gonna kidding joking already just still probably definitely actually the a an my our their his her
  this that`);
const CLOSING_YOU_ARE = wordSet(
  'welcome right wrong good bad fine ok okay sure great awesome amazing lucky late early',
);
const WHO_IS = wordSet(`
  going coming gonna the a an not in on at here there that this your my our their his her been already just still got`);
const EXCESSIVE = wordSet(`
  much many late early big small large short long hard easy far fast quick expensive cheap old young busy tired hot
  cold heavy difficult complicated simple strong weak loud high low deep tight soon often`);
const PERFECT_MODALS = wordSet('could would should must might may cant couldnt wouldnt shouldnt');
const ALTERNATIVES = wordSet('or we you they it he she i to that this there');
const VERB_LEADS = wordSet(
  'to will would could might may can cant cannot dont doesnt didnt not gonna going never always',
);
const NOUN_LEADS = wordSet('the a an this that no any little big real same side desired net full');
const SEQUENCE_LEADS = wordSet('and but so okay ok right first second next well because since');

const COPULAS = wordSet('is are was were am be been being its thats im youre theyre isnt arent wasnt');
const DEGREE_LEADS = wordSet(
  'way far much bit little not just still also all seems feels looks sounds got gets',
);
const QUANTITY_LEADS = wordSet('have has had having cost costs spend spent take takes took eat ate');
const ADVERBIAL_EXCESS = wordSet('much late early soon often far long hard');
const ASKS_WHETHER = wordSet(`
  know knows knew wonder wondering wondered ask asks asked asking decide decided deciding see check checking sure unsure
  unclear tell me us him her them out matter matters care doubt confirm determine consider discuss question is and but`);
const TIME_WORDS = wordSet(
  'week weekend month year morning afternoon evening time spring summer autumn fall winter',
);
const COMPOUND_NOUNS = new Set(['waiting room', 'waiting list', 'waiting time', 'going rate', 'still life']);

const { PREP, CONJ, DET, PRON, ADV, NUM, NOUN, WH } = CLASS;

/** Whether a subject and its verb could begin here. They cannot in "on your right" or "it is their doing". */
function mayOpenClause({ before: [previous = ''], after }: Surroundings): boolean {
  const governed = previous === 'for' || (hasClass(previous, PREP) && !hasClass(previous, CONJ));
  return (
    !governed &&
    !(COPULAS.has(previous) && after.length === 1) &&
    !COMPOUND_NOUNS.has(after.slice(0, 2).join(' '))
  );
}

function settles(followers: ReadonlySet<string>, closing?: ReadonlySet<string>): Confusable['when'] {
  return (around) => {
    const [next = '', further] = around.after;
    return (followers.has(next) || (!further && closing?.has(next) === true)) && mayOpenClause(around);
  };
}

function nextIs(...words: string[]): Confusable['when'] {
  return ({ after: [next = ''] }) => words.includes(next);
}

function endsItsClause({ after }: Surroundings): boolean {
  return after.length === 0;
}

/** Not "against their will". */
function isExistential({ after: [next = '', further = ''] }: Surroundings): boolean {
  return (
    EXISTENTIAL.has(next) && (next !== 'will' || /^(?:be|have|not|never|always|also|probably)$/.test(further))
  );
}

/** Not "May of 2020", "the might of the army" or "should of course". */
function isPerfect({
  previous,
  before: [modal = '', earlier = ''],
  after: [next = ''],
}: Surroundings): boolean {
  if (!PERFECT_MODALS.has(modal) || next === 'course' || next === 'necessity') return false;
  if (!/^(?:may|might|must)$/.test(modal)) return true;
  const isNoun = startsWithCapital(previous) || (hasClass(earlier, PREP | DET) && !hasClass(earlier, PRON));
  return !isNoun && !hasClass(next, DET | NUM) && next !== 'last' && next !== 'next';
}

/** Not "went to high school", "talked to many people" or "from early to late". */
function isExcess({ before, after: [next = '', further] }: Surroundings): boolean {
  const [previous] = before;
  if (!EXCESSIVE.has(next) || before.includes('from')) return false;
  if (previous === undefined) return further === undefined || (next !== 'many' && isClosedClass(further));
  const afterDegree = COPULAS.has(previous) || DEGREE_LEADS.has(previous);
  if (next === 'much' || next === 'many') {
    if (afterDegree || QUANTITY_LEADS.has(previous)) return true;
  } else if (afterDegree) {
    return (
      further === undefined ||
      isClosedClass(further) ||
      TIME_WORDS.has(further) ||
      /^(?:now|today)$/.test(further)
    );
  }
  return further === undefined && ADVERBIAL_EXCESS.has(next) && !previous.startsWith('amount');
}

/** Not "more so than" or "better first than last". */
function isSequence({ before }: Surroundings): boolean {
  const compares = before.slice(1).some((word) => /^(?:more|less|worse|\w{2,}er)$/.test(word));
  const [lead = ''] = before;
  // "From the bottom of a well than …"
  const leads = hasClass(lead, CONJ) || before.length === 1;
  return SEQUENCE_LEADS.has(lead) && leads && !compares;
}

/** Not "it is not loose" or "due to loose screws". */
function isLose({ before: [previous = ''], after: [next = ''] }: Surroundings): boolean {
  const mayBeAdjective = /^(?:to|not|never|always|going)$/.test(previous);
  const takesObject =
    hasClass(next, DET | PRON) || /^(?:weight|money|time|track|sight|hope|control)$/.test(next);
  return VERB_LEADS.has(previous) && (!mayBeAdjective || takesObject || (previous === 'to' && next === ''));
}

/** Not "changes that affect us" or "how does this affect sales". */
function isEffect({ before: [previous = ''], after: [next = ''] }: Surroundings): boolean {
  const mayBeSubject = previous === 'this' || previous === 'that';
  return NOUN_LEADS.has(previous) && (!mayBeSubject || /^(?:on|of|is|was|has)$/.test(next));
}

/** Not "to effect change" or "from cause to effect". */
function isAffect({ before, after }: Surroundings): boolean {
  const bringsAbout = after.slice(0, 2).some((word) => word.startsWith('change'));
  return VERB_LEADS.has(before[0] ?? '') && !bringsAbout && !before.includes('cause');
}

/** Not "the weather this week" or "we will weather it". */
function isWhether({ before: [previous], after: [next = '', further = ''] }: Surroundings): boolean {
  if (next === 'or') return further === 'not' && !hasClass(previous ?? '', DET);
  if (!ALTERNATIVES.has(next) || TIME_WORDS.has(further)) return false;
  return previous === undefined ? SUBJECT_PRONOUNS.has(next) : ASKS_WHETHER.has(previous);
}

/** Not "the people I work with are nice", where the preposition closes a clause and "are" is the verb. */
function isOur({ before: [previous = '', ...earlier], after: [next = '', further] }: Surroundings): boolean {
  if (!hasClass(previous, PREP) || /^(?:to|as|than|before|after)$/.test(previous)) return false;
  if (!hasClass(next, NOUN) || isClosedClass(next) || (next.endsWith('ing') && further !== undefined))
    return false;
  const closesAClause =
    earlier.some((word) => hasClass(word, WH) || word === 'those') ||
    earlier.slice(1, -1).some((word) => SUBJECT_PRONOUNS.has(word) || word === 'that');
  const closesAVerb = hasClass(previous, ADV) && earlier.length > 1 && !earlier.some(isSubjectOrVerb);
  return !closesAClause && !closesAVerb;
}

function isSubjectOrVerb(word: string): boolean {
  return SUBJECT_PRONOUNS.has(word) || COPULAS.has(word) || MODALS.has(word);
}

function hasApostrophe({ token }: Surroundings): boolean {
  return /['’]/.test(token.text);
}

const isOwn = nextIs('own');
const isItIs = settles(IT_IS, CLOSING_IT_IS);

/** `heard` is a normalised form. For each word, the first row whose condition holds wins. */
export const CONFUSABLES: readonly Confusable[] = [
  { heard: 'of', written: 'have', when: isPerfect },
  { heard: 'their', written: 'there', when: isExistential },
  { heard: 'their', written: "they're", when: settles(PREDICATES, CLOSING_PREDICATES) },
  { heard: 'their', written: 'there', when: endsItsClause },
  { heard: 'there', written: 'their', when: isOwn },
  { heard: 'theyre', written: 'their', when: isOwn },
  { heard: 'theyre', written: 'there', when: isExistential },
  { heard: 'your', written: "you're", when: settles(YOU_ARE, CLOSING_YOU_ARE) },
  { heard: 'your', written: "you're", when: endsItsClause },
  { heard: 'its', written: 'its', when: (around) => hasApostrophe(around) && isOwn(around) },
  { heard: 'its', written: "it's", when: (around) => !hasApostrophe(around) && isItIs(around) },
  { heard: 'to', written: 'too', when: isExcess },
  { heard: 'than', written: 'then', when: isSequence },
  { heard: 'loose', written: 'lose', when: isLose },
  { heard: 'affect', written: 'effect', when: isEffect },
  { heard: 'effect', written: 'affect', when: isAffect },
  { heard: 'weather', written: 'whether', when: isWhether },
  { heard: 'whose', written: "who's", when: settles(WHO_IS) },
  { heard: 'are', written: 'our', when: isOur },
  { heard: 'our', written: 'are', when: nextIs('you', 'they', 'we') },
];
