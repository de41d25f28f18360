// Writes spoken web domains and e-mail addresses as addresses: "sales at example dot com" becomes one word.
import { wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { digitsReadOut, ENGLISH_NUMBERS, spokenNumber } from '../../../../shared/language/english-numbers.ts';
import { anyPhrase, wordSet } from '../../../../shared/text/word-sets.ts';
import { isCommonWord } from '../words/common-words.ts';
import { isClosedClass } from '../words/word-classes.ts';

interface AddressResult {
  text: string;
  /** Each is the spoken form, an arrow and the written form. */
  changes: string[];
}

interface Rule {
  pattern: RegExp;
  /** The written form, or nothing to leave the words. `before` and `after` are the neighbouring words. */
  write(groups: string[], around: { before: string; after: string }): string | undefined;
}

const TOP_LEVEL_DOMAINS = wordSet(`
  com net org io ai app dev co me us uk eg sa ae info biz edu gov xyz tech so gg tv fm de fr es it nl ca au in ly sh to
  cloud site online store email page link`);
/** Top-level domains that may just as well be the next word of the sentence. */
const ALSO_FUNCTION_WORDS = wordSet('me us so it in to');

const NEVER_A_MAILBOX = wordSet(`
  i i'm im me you you're we we're they they're he she it it's us them him her look looking looked meet meeting met
  arrive arrived be am is was are were being been someone somebody everyone everybody people now still already
  currently hired stay stayed work works working worked job apply applied go went visit visited sign signed log logged
  live lives lived here there that this the a an and or but so not no yes come came start started home points point
  aim aimed laugh laughed stare staring good bad best great
  up out in on off over back more again available today tomorrow tonight registered read find found see check checked
  buy bought sold hosted listed posted published running`);
const NEVER_A_DOMAIN_STEM = wordSet('the a an this that my your our their its his her');
const ARTICLES = wordSet('the an a this that');

const TOP_LEVEL = anyPhrase(TOP_LEVEL_DOMAINS);
const LABEL = '[a-z0-9][a-z0-9-]*';
/** "North dash bank" */
const SPOKEN_LABEL = String.raw`${LABEL}(?:\s+(?:dash|hyphen)\s+${LABEL}){0,4}`;
const DOMAIN = String.raw`(?:${LABEL}\.)+${TOP_LEVEL}(?![.-]?[a-z0-9])`;
const MAILBOX = String.raw`[a-z0-9][\w.+-]*`;
/** An Arabic recogniser writes "khalid آت gmail دوت com". */
const SPOKEN_DOT = String.raw`\s+(?:dot|دوت|نقطة)\s+`;
/** In a mailbox: "sara underscore ali at example dot com" */
const MAILBOX_JOINERS = new Map([
  ['underscore', '_'],
  ['dash', '-'],
  ['hyphen', '-'],
]);
const SPOKEN_JOINER = String.raw`(?:${SPOKEN_DOT}|\s+${anyPhrase(MAILBOX_JOINERS.keys())}\s+)`;
const SPOKEN_AT = String.raw`\s+(?:at|[آأا]ت)\s+`;
/** Bounded, so that a long run of "dot" is not rescanned from each of its words. */
const MORE_PARTS = '{0,8}';
const ENDS_AS_A_DOMAIN = new RegExp(String.raw`\.${TOP_LEVEL}$`, 'i');

function pattern(source: string): RegExp {
  return new RegExp(source, 'gi');
}

/** "J-o-h-n", read out letter by letter */
const SPELLED = /(?<![a-z0-9])[a-z0-9](?:[- ][a-z0-9]){2,}(?![a-z0-9])/gi;
const LETTERS_BEFORE = String.raw`(?:(?:[a-z0-9]\s+){2,15}(?=[a-z0-9]\s))?`;
const NUMBER_WORD = anyPhrase([...ENGLISH_NUMBERS.keys(), 'oh', 'double']);
const NUMBER = String.raw`(?:\d{1,4}|${NUMBER_WORD}(?:[\s-]+${NUMBER_WORD}){0,7})`;
/** "Sara 90" and "Sara ninety two" are one mailbox, while "I paid 50 at example dot com" names none. */
const NAMED = String.raw`(?:(?!${NUMBER_WORD}\b)([a-z]{2,})\s+(${NUMBER})(?=\s+(?:at|[آأا]ت)\s))`;
/** Nobody buys anything there. */
const MAIL_SERVICE = /^(?:gmail|outlook|hotmail|yahoo|icloud|proton)\b/i;

/** Every other word is a joiner. */
function joinParts(spoken: string): string {
  return splitWords(spoken)
    .map((word, at) =>
      at % 2 === 0
        ? (ENGLISH_NUMBERS.get(at > 0 ? word.toLowerCase() : '') ?? word)
        : (MAILBOX_JOINERS.get(word.toLowerCase()) ?? '.'),
    )
    .join('');
}

const AT_SIGN: Rule = {
  pattern: /\bat[\s-]+(?:sign|symbol)\b/gi,
  write: (_, { before }) => (ARTICLES.has(before) ? undefined : '@'),
};

const SPOKEN_DOMAIN: Rule = {
  pattern: pattern(
    String.raw`(?<![a-z0-9.'’-])(${SPOKEN_LABEL})((?:${SPOKEN_DOT}${SPOKEN_LABEL})${MORE_PARTS}${SPOKEN_DOT}(${TOP_LEVEL}))\b`,
  ),
  write([first = '', rest = '', ending = ''], { before, after }) {
    // "the dot com era", "the red dot in the corner"
    const isNoun =
      NEVER_A_DOMAIN_STEM.has(before) && ALSO_FUNCTION_WORDS.has(ending.toLowerCase()) && after !== '';
    return isNoun || NEVER_A_DOMAIN_STEM.has(first.toLowerCase()) ? undefined : joinParts(first + rest);
  },
};

const SPOKEN_EMAIL: Rule = {
  pattern: pattern(
    String.raw`(?<=^|[\s(<"“‘]|(?:^|\s)')(?:${NAMED}|(${LETTERS_BEFORE}${MAILBOX}(?:${SPOKEN_JOINER}${MAILBOX})${MORE_PARTS}))${SPOKEN_AT}(${DOMAIN})`,
  ),
  write([name = '', number = '', spoken = '', domain = ''], { before }) {
    if (name && (isClosedClass(name) || (isCommonWord(name) && !MAIL_SERVICE.test(domain)))) return undefined;
    // Of a number that stands behind other words, this would be the end.
    if (!name && ENGLISH_NUMBERS.has(spoken.toLowerCase()) && before) return undefined;
    const digits = number && (digitsReadOut(number) ?? spokenNumber(number));
    if (digits === undefined) return undefined;
    const written = spoken.replace(SPELLED, (letters) => letters.replace(/[- ]/g, ''));
    const mailbox = (name + digits + joinParts(written)).toLowerCase();
    const isPlace = NEVER_A_MAILBOX.has(mailbox) || NEVER_A_DOMAIN_STEM.has(before);
    return isPlace ? undefined : `${mailbox}@${domain.toLowerCase()}`;
  },
};

const SPLIT_ENDING: Rule = {
  pattern: pattern(String.raw`(@${LABEL}(?:\.${LABEL})*)\.\s+(${TOP_LEVEL})\b`),
  write([domain = '', ending = '']) {
    // After a complete address, "It" or "Email" begins the next sentence.
    const isNextSentence =
      ENDS_AS_A_DOMAIN.test(domain) && (/^[A-Z][a-z]/.test(ending) || ALSO_FUNCTION_WORDS.has(ending));
    return isNextSentence ? undefined : `${domain}.${ending}`.toLowerCase();
  },
};

const SPACED_AT_SIGN: Rule = {
  pattern: pattern(String.raw`(?<![\w.+-])(${MAILBOX})\s+@\s+(${DOMAIN})`),
  write: (halves) => halves.join('@').toLowerCase(),
};

const DOUBLED_DOMAIN: Rule = {
  pattern: pattern(String.raw`(?<![a-z0-9-])(${LABEL}\.(${TOP_LEVEL}))(?:\.\2)+\b`),
  write: ([domain]) => domain,
};

function applyRule({ text, changes }: AddressResult, rule: Rule): AddressResult {
  const made: string[] = [];
  let result = '';
  let copied = 0;
  for (const match of text.matchAll(rule.pattern)) {
    const end = match.index + match[0].length;
    const written = rule.write(match.slice(1), {
      before: wordBefore(text, match.index),
      after: wordAfter(text, end),
    });
    if (written === undefined) continue;
    made.push(`${match[0]} → ${written}`);
    result += text.slice(copied, match.index) + written;
    copied = end;
  }
  return { text: result + text.slice(copied), changes: [...changes, ...made] };
}

export function writeSpokenAddresses(text: string): AddressResult {
  const rules = [AT_SIGN, SPOKEN_DOMAIN, SPOKEN_EMAIL, SPLIT_ENDING, SPACED_AT_SIGN, DOUBLED_DOMAIN];
  return rules.reduce(applyRule, { text, changes: [] });
}

/** "example.com.com" becomes "example.com". */
export function collapseDoubledDomains(text: string): AddressResult {
  return applyRule({ text, changes: [] }, DOUBLED_DOMAIN);
}
