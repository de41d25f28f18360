// Puts right a verb or a noun whose form does not fit its clause: "the printer don't work", "every days". A clause is read
// as one letter for each word, and the rules are patterns over these letters. A word that may be several things has none
// of them, so that it is left as it was said, and so is whatever depends on it.
import { splitWords } from '../../../../shared/text/strings.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { IRREGULAR_VERBS } from '../words/irregular-verbs.ts';
import { PLAIN_VERBS } from '../words/plain-verbs.ts';
import { isClosedClass } from '../words/word-classes.ts';
import { canBeVerb, thirdPerson } from '../words/word-forms.ts';
import { isOne, isSeveral, pluralOf, singularOf } from './noun-count.ts';
import { formOf, startsWithCapital, type Token } from './tokens.ts';

const PLAIN_OF_THIRD = new Map(Array.from(PLAIN_VERBS, (verb) => [thirdPerson(verb), verb]));
const PLAIN_OF_PAST = new Map(
  IRREGULAR_VERBS.flatMap(([plain = '', past = '']) => (past === plain ? [] : [[past, plain] as const])),
);

/** Written for several, and for one. */
const FORMS = [
  ['have', 'has'],
  ['do', 'does'],
  ["don't", "doesn't"],
  ['are', 'is'],
  ["aren't", "isn't"],
  ['were', 'was'],
  ["weren't", "wasn't"],
] as const;
const bare = (form: string) => form.replace("'", '');
const FORM_OF_ONE = new Map<string, string>(FORMS.map(([several, one]) => [bare(several), one]));
const FORM_OF_SEVERAL = new Map<string, string>(FORMS.map(([several, one]) => [bare(one), several]));

/** The words that are listed. Of verbs and nouns, the capital stands for several: "has" is b, and "have" B. */
const LETTERS = new Map(
  Object.entries({
    i: 'i',
    h: 'he she',
    u: 'it',
    w: 'we they you',
    B: 'have are arent',
    b: 'has is isnt was wasnt',
    D: 'do dont',
    d: 'does doesnt',
    m: 'can could will would should must might cant couldnt wont wouldnt shouldnt did',
    M: 'didnt',
    a: 'a an this',
    e: 'every',
    t: 'the my your his her our their',
    s: 'these those',
    l: 'many several',
    c: 'two three four five six seven eight nine ten',
    o: 'one',
    f: 'of',
    p: 'in on for from with',
    g: 'at',
    r: 'always never often usually still sometimes really also even',
    q: `brother sister mother father mom mum dad son daughter wife husband uncle aunt cousin friend neighbour neighbor boss`,
    K: 'people children men women kids parents police',
    y: 'there',
    k: 'because but so although while when if now today yesterday think hope know knows said says sure',
    z: 'and or',
    Z: 'that',
    x: 'like',
  }).flatMap(([letter, words]) => splitWords(words).map((word) => [word, letter] as const)),
);

function letterOf(token: Token, place: number): string {
  const form = formOf(token);
  const listed = LETTERS.get(form);
  if (listed) return listed;
  const isName = place > 0 && startsWithCapital(token);
  if (isName || /[^\p{L}'’]/u.test(token.text)) return 'x';
  if (PLAIN_VERBS.has(form)) return 'v';
  if (PLAIN_OF_THIRD.has(form)) return 'V';
  if (PLAIN_OF_PAST.has(form)) return 'P';
  if (DESCRIBING_WORDS.has(form)) return 'j';
  if (isSeveral(form, token.text)) return 'N';
  return isOne(form) ? 'n' : 'x';
}

/** "She doesn't know, and he have a plan", but "both he and she have a plan" */
const OPENS = '(?:^|k|[dDbBmvV][^zbBdDhiwu]{0,6}z)';
/** Behind a comma "and" may also end a list: "the milk, the eggs, and the bread are". */
const OPENS_OR_JOINS = '(?:^z?|k)';
const ONE = '(?:[hu]|[aet]j*[nq]|oftj*N)';
const SEVERAL = '(?:w|(?:[slt]j*)?K|[slt]j*N)';
const ENDS = '(?=$|[bBdDmMpg])';
/** "The teacher explain the rules", but "the function get user" and "the button buy now is missing" */
const ONLY_VERB_BEHIND_NOUN = '(?<=n)v(?!n|.*[bBdDVPm])';

/** "He put" and "she read" can be past. */
const HAVE_ONE_FORM = new Set(
  IRREGULAR_VERBS.flatMap(([plain = '', past = '']) => (past === plain ? [past] : [])),
);

const forOne = (form: string) => FORM_OF_ONE.get(form) ?? thirdPerson(form);
const forOneIfVerb = (form: string) =>
  form !== 'like' &&
  canBeVerb(form) &&
  !isClosedClass(form) &&
  !HAVE_ONE_FORM.has(form) &&
  !/(?:[^s]s|ed|ing)$/.test(form)
    ? thirdPerson(form)
    : undefined;
const forSeveral = (form: string) => FORM_OF_SEVERAL.get(form) ?? PLAIN_OF_THIRD.get(form);
const plain = (form: string) => (form === 'has' ? 'have' : PLAIN_OF_THIRD.get(form));

/** "Doesn't works", but "it does works of art" */
function plainBehindNot(form: string, before: string): string | undefined {
  if (!before.endsWith('nt')) return undefined;
  const verbs = [form.slice(0, -1), form.slice(0, -2), form.replace(/ies$/, 'y')];
  return plain(form) ?? verbs.find((verb) => thirdPerson(verb) === form && canBeVerb(verb));
}

const THIS_OF_THESE = new Map([
  ['these', 'this'],
  ['those', 'that'],
]);

/** A pattern that matches the letter of the word to change, and how that is written behind the word before it. */
const RULES: readonly (readonly [RegExp, (form: string, before: string) => string | undefined])[] = [
  // "The printer don't work", "my father own a shop", "she never answer"
  [new RegExp(`(?<=${OPENS}${ONE}r?)(?:[BD]|(?<!n)v|${ONLY_VERB_BEHIND_NOUN})`, 'g'), forOne],
  // "She cook very well", "my sister work here", but "he sort of knows"
  [new RegExp(`(?<=(?:${OPENS_OR_JOINS}h|${OPENS}tq)r?)[nx](?!f)`, 'g'), forOneIfVerb],
  // "The old windows was open", "people is waiting", "they wants"
  [new RegExp(`(?<=${OPENS_OR_JOINS}${SEVERAL}Z?r?)[bdV]`, 'g'), forSeveral],
  // "She doesn't likes it", "he didn't told me", but not "what it does depends on you"
  [new RegExp(`(?<=${OPENS_OR_JOINS}[hiuw][dDmM])[Vk]`, 'g'), plain],
  // "Where did you went?"
  [/(?<=M|^[xz]?m[hiuw])P/g, (form) => PLAIN_OF_PAST.get(form)],
  // "My sister doesn't knows him", but "why don't tests run?"
  [/(?<=[hiuwqnNK][dDM])[VNk]/g, plainBehindNot],
  // "Does she has a car?", "can your son speaks French?"
  [new RegExp(`(?<=^z?[dDm](?:[iw]|${ONE}))[bVk]`, 'g'), plain],
  // "Is they home?", "does your parents live here?", "do your brother drive?"
  [/(?<=^z?)[bd](?=w|tKv)/g, forSeveral],
  [/(?<=^z?)D(?=(?:tq|h)[nvx])/g, forOne],
  // "There is many people", "there are a problem"
  [new RegExp(`(?<=${OPENS}y)b(?=[lc]j*[KN])`, 'g'), forSeveral],
  [new RegExp(`(?<=${OPENS}y)B(?=aj*n)`, 'g'), forOne],
  // "Every days", "one of my friend", "these three brother"
  [new RegExp(`(?<=e)N${ENDS}`, 'g'), singularOf],
  [new RegExp(`(?<=(?:^|[^x])oftj*)[nq]${ENDS}`, 'g'), pluralOf],
  // "Many problem", "three brother", "two ticket are", but "call me at ten mom" and "turn on two factor"
  [/(?<=(?:^|[bBvVPtkpz])lj*)[nq](?=$|[BDmMpg])/g, pluralOf],
  [/(?<=(?:^|[bBvVPtkpz])cj*)(?:q(?=$|[BDmMpg])|n(?=[BD]))/g, pluralOf],
  // "These test is", "this tests are"
  [/^s(?=j*n[bd])/g, (form) => THIS_OF_THESE.get(form)],
  [/^a(?=j*N[BD])/g, (form) => (form === 'this' ? 'these' : undefined)],
];

/** The words of a clause that are written otherwise, by their place in it. */
export function agreeing(clause: readonly Token[]): Map<number, string> {
  const changes = new Map<number, string>();
  const letters = clause.map(letterOf).join('');
  for (const [pattern, write] of RULES) {
    for (const { index } of letters.matchAll(pattern)) {
      const form = formOf(clause[index]);
      const written = write(form, formOf(clause[index - 1]));
      if (written && written !== form && !changes.has(index)) changes.set(index, written);
    }
  }
  return changes;
}
