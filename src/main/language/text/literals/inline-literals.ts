// Joins the literal pieces inside a sentence of prose: "open index dot html" holds the file name index.html.
import { collapseBlanks, wordAfter, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyPhrase, wordSet } from '../../../../shared/text/word-sets.ts';
import { timeWords } from '../../../../shared/times/words/lexicon.ts';
import { pieceAt } from '../tidy/corrections/pieces.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { isCommonWord } from '../words/common-words.ts';
import { DESCRIBING_WORDS, TERMS } from '../words/describing-words.ts';
import { frequencyRank } from '../words/frequency.ts';
import { isParticiple } from '../words/irregular-verbs.ts';
import { CLASS, hasClass, isClosedClass } from '../words/word-classes.ts';
import { canBeAdjective } from '../words/word-forms.ts';
import { writeSpokenAddresses } from './addresses.ts';
import { longOption } from './command-line.ts';
import { endsWithExtension, isKnownExtension } from './extensions.ts';

/** Notes a joined string as a literal, and gives it back. */
type Remember = (literal: string) => string;

interface Link {
  /** The joiner as said, in lower case and without spaces. */
  joiner: string;
  /** The words on its two sides. */
  stem: string;
  word: string;
}

/** The joiners that make a "." are weak: they are ordinary words more often than not. */
const JOINERS = new Map([
  ['underscore', '_'],
  ['forwardslash', '/'],
  ['backslash', '\\'],
  ['slash', '/'],
  ['hyphen', '-'],
  ['dash', '-'],
  ['dot', '.'],
  ['point', '.'],
  ['period', '.'],
]);

/** Words with joiners between them, and the word on either side */
interface Chain {
  first: string;
  links: Link[];
  said: string;
  before: string;
  after: string;
}

const NEVER_A_STEM = wordSet(`
  the a an this that these those each every any one some my your his her its our their and or of to in on at for with
  is was are were it`);
/** "They slash the price", "these underscore that", "this hyphen is wrong" */
const NEVER_JOINED_ON = wordSet('of the that to for from a an and or between is was command commands');
/** "These figures underscore how far behind we are" */
const UNDERSCORED = wordSet('how why what where when who our my his her its your their these those this it');
const ALTERNATIVES = wordSet('and/or or/and a/an');
/** "We need to slash prices". But "he slash she" is joined. */
const BEFORE_A_VERB = wordSet('to i we they he she you can could will would should may might must');
const PAIRED_WITH_IT = wordSet('he she they');
/** After "point" or "period" these are the next word of the sentence: "good point so let's start". */
const EXTENSIONS_THAT_ARE_WORDS = wordSet('so go less log lock bash dart');
const LONGEST_PLAUSIBLE_EXTENSION = 5;
const COMMON_ENOUGH_TO_BE_PROSE = 8000;

const WORD = String.raw`[a-z0-9][a-z0-9+#-]*(?:\.[a-z0-9]+)*`;
const JOINER = anyPhrase(
  [...JOINERS.keys(), 'under score', 'forward slash', 'back slash'],
  String.raw`[\s-]+`,
);
const LINK = new RegExp(String.raw`\s+(${JOINER})\s+(${WORD})`, 'gi');
const CHAIN = new RegExp(String.raw`(?<![\p{L}\p{N}+#'’-])(${WORD})((?:\s+${JOINER}\s+${WORD})+)`, 'giu');

const LONG_OPTION = /(?<!\S)dash\s+dash\s+([a-z]\w*(?:\s+dash\s+[a-z]\w*)*)/gi;

function isWeak({ joiner }: Link): boolean {
  return JOINERS.get(joiner) === '.';
}

function isVerb({ joiner, stem, word }: Link): boolean {
  const isPaired = word.length === 1 || PAIRED_WITH_IT.has(word.toLowerCase());
  return joiner === 'slash' && BEFORE_A_VERB.has(stem.toLowerCase()) && !isPaired;
}

/** Part of a number or of a code: "555-1234", "INV-204" */
const CODE = /^(?!I$|a$)(?:\d+|[A-Z]+|[a-z])$/;

/** They are hardly words of their own. */
const PREFIX = /^(?:self|non|ex|co|pre|post|anti|semi|mid)$/i;
const kindOf = (word: string) => pieceAt(timeWords(word), 0)?.kind;
const describes = (word: string) => DESCRIBING_WORDS.has(word) || canBeAdjective(word) || isNumberWord(word);

/**
 * Whoever says "dash" mostly means one: "it's raining dash bring a coat". It joins what is also written as one word, as
 * "half-life" is, and codes, small words between others ("not-for-profit", "ten-year-old"), two days or numbers, file
 * names, and what describes the word behind it: "a well-known fact", "a two-bedroom flat".
 */
function joinsByDash({ stem, word }: Link, { first, links, before, after }: Chain): boolean {
  const isPhrase = links.length > 1 && (isClosedClass(links[0]?.word ?? '') || isNumberWord(first));
  if (
    isPhrase ||
    (!hasClass(stem, CLASS.ADV) && isCommonWord(stem + word)) ||
    [stem, word].every((part) => CODE.test(part))
  )
    return true;
  if ([stem, word].some(isClosedClass) || TERMS.has(`dash-${word}`) || links.length > 1) return false;
  const kind = kindOf(stem);
  const isBeforeNoun = after !== '' && !isClosedClass(after) && !hasClass(after, CLASS.ADV);
  return (
    PREFIX.test(stem) ||
    endsWithExtension(word) ||
    (kind !== undefined && kind === kindOf(word)) ||
    (isBeforeNoun &&
      (isParticiple(word) || (describes(stem.toLowerCase()) && /^(?:an?|the|my|your|our)$/.test(before))))
  );
}

function isWorthJoining(link: Link, chain: Chain): boolean {
  const { links } = chain;
  const word = link.word.toLowerCase();
  const isEmphasis = link.joiner === 'underscore' && UNDERSCORED.has(word);
  // "The slash command" and "the word slash", but "a slash b"
  if (/^(?:an?|the|word)$/i.test(chain.first) && word.length > 1) return false;
  if (links.every(({ joiner }) => joiner === 'dash')) return joinsByDash(link, chain);
  if (ALTERNATIVES.has(`${link.stem}${JOINERS.get(link.joiner)}${word}`.toLowerCase())) return true;
  if (!isWeak(link)) return links.length > 1 || !(NEVER_JOINED_ON.has(word) || isVerb(link) || isEmphasis);
  if (NEVER_A_STEM.has(link.stem.toLowerCase())) return false;
  if (isKnownExtension(word) && (link.joiner === 'dot' || !EXTENSIONS_THAT_ARE_WORDS.has(word))) return true;
  // "Great point Omar", "the trial period fees"
  const isRareAndShort =
    link.joiner === 'dot' &&
    word.length <= LONGEST_PLAUSIBLE_EXTENSION &&
    frequencyRank(word) > COMMON_ENOUGH_TO_BE_PROSE;
  return isRareAndShort || !links.every(isWeak);
}

function writeLink(link: Link): string {
  const word = isWeak(link) && isKnownExtension(link.word) ? link.word.toLowerCase() : link.word;
  return `${JOINERS.get(link.joiner)}${word}`;
}

/** "Git push dash dash force", also in a sentence */
function writeLongOptions(text: string, remember: Remember): string {
  return text.replace(LONG_OPTION, (_, name: string) => remember(longOption(name)));
}

/** "Ten days period follow hyphen up in May": such a period ends a sentence, and two names stand around it. */
function isFullStop({ joiner, word }: Link): boolean {
  return joiner === 'period' && !isKnownExtension(word);
}

function writeChain(chain: Chain, remember: Remember): string {
  const { first, links, said } = chain;
  if (links.length === 0) return said;
  // "It is slash api slash users": a path that begins at the root
  const isPath = links.length > 1 && links.every(({ joiner }) => JOINERS.get(joiner) === '/');
  if (isPath && hasClass(first, CLASS.PREP | CLASS.AUX))
    return `${first} ${remember(links.map(writeLink).join('').toLowerCase())}`;
  const joins = links.every((link) => isWorthJoining(link, chain));
  return joins ? remember(first + links.map(writeLink).join('')) : said;
}

function collapseJoinerChains(text: string, remember: Remember): string {
  return text.replace(CHAIN, (all: string, first: string, rest: string, start: number) => {
    const around = { before: wordBefore(text, start), after: wordAfter(text, start + all.length) };
    let written = '';
    let chain: Chain = { first, links: [], said: first, ...around };
    for (const [said, joiner = '', word = ''] of rest.matchAll(LINK)) {
      const link = {
        joiner: joiner.toLowerCase().replace(/[\s-]/g, ''),
        stem: chain.links.at(-1)?.word ?? chain.first,
        word,
      };
      if (isFullStop(link)) {
        written += writeChain(chain, remember) + said.slice(0, -word.length);
        chain = { first: word, links: [], said: word, ...around };
      } else {
        chain.links.push(link);
        chain.said += said;
      }
    }
    return written + writeChain(chain, remember);
  });
}

/** `literals` holds each joined string once. */
export function collapseInlineLiterals(text: string): { text: string; literals: string[] } {
  const literals = new Set<string>();
  const remember: Remember = (literal) => {
    literals.add(literal);
    return literal;
  };
  const joined = collapseJoinerChains(writeLongOptions(text, remember), remember);
  const addressed = writeSpokenAddresses(joined);
  const words = splitWords(addressed.text);
  const written = addressed.changes.map((change) => change.split(' → ')[1] ?? '');
  for (const address of written) if (words.some((word) => word.startsWith(address))) remember(address);
  return { text: collapseBlanks(addressed.text).trim(), literals: [...literals] };
}
