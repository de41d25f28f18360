// The text rules of what the agent learns about the user, and of how well documents ground an answer.
import { collapseSpaces, quotedList } from '../../../../shared/text/strings.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet as listOf } from '../../../../shared/text/word-sets.ts';
import { overlap } from '../text/measures.ts';

/** Two texts are about the same subject from this overlap of their words on. */
const SAME_SUBJECT = 0.6;
const NOT_SUPPORTED = "The documents don't support that.";

const LEARNABLE_CHARS = { min: 8, max: 240 };
const LEARNED_AT_ONCE = 3;

const TOP_SNIPPETS = 3;
const STRONG_SHARE = 0.6;
const STRONG_TERMS = 3;
const MISSING_SHOWN = 6;

const STOP = listOf(`
  a about actually ahead an and are as at be been being but by can could did do does dorvane dorvanes for from get go
  had has have hey how i in into is it its just know like make me my need of ok okay on or our please really right say
  should so stuff that the these thing this those to uh um want was we were what whatever when where who why will with
  work would yeah you your`);

const WORD = /[\p{L}\p{N}][\p{L}\p{N}'-]*/gu;

const UNLEARNABLE = wholeWords(
  'passwords?|passcodes?|passphrases?|pin|api[\\s-]?keys?|secret|tokens?|seed phrase|credit card|debit card|card number',
  'cvv|sort code|iban|account number|national insurance|social security|diagnosis|diagnosed|prescribed|prescription',
  'medications?',
);
/** OpenAI, Groq, GitHub and Slack. */
const SERVICE_KEY = /\b(?:sk-|(?:gsk|ghp|github_pat|xox[abprs]|xapp)[-_])[A-Za-z0-9]{8}/;

/** The words in order, duplicates kept. "don't" and "e-mail" are one word each. */
export function tokenise(text: string): string[] {
  const words = text.toLowerCase().match(WORD) ?? [];
  return words.filter((word) => word.length >= 2 && !STOP.has(word));
}

export const subjectWords = (text: string): ReadonlySet<string> => new Set(tokenise(text));

/** Whether a text is about the same subject as one of the others, which are given as their words. */
export function isSameSubject(words: ReadonlySet<string>, others: readonly ReadonlySet<string>[]): boolean {
  return others.some((other) => overlap(words, other) >= SAME_SUBJECT);
}

/** Whether a sentence about the user may be learned at all. */
export function mayLearn(text: string): boolean {
  const { length } = text.trim();
  const fits = length >= LEARNABLE_CHARS.min && length <= LEARNABLE_CHARS.max;
  return fits && !UNLEARNABLE.test(text) && !SERVICE_KEY.test(text);
}

/** The candidates that may be learned and say something that neither a known record nor an earlier candidate says. */
export function filterLearned(
  candidates: readonly string[],
  known: readonly { text: string }[],
  limit = LEARNED_AT_ONCE,
): string[] {
  const subjects = known.map(({ text }) => subjectWords(text));
  const accepted: string[] = [];
  for (const candidate of candidates) {
    if (accepted.length >= limit) break;
    const text = collapseSpaces(candidate);
    const words = subjectWords(text);
    if (!mayLearn(text) || words.size === 0 || isSameSubject(words, subjects)) continue;
    subjects.push(words);
    accepted.push(text);
  }
  return accepted;
}

export interface Grounding {
  level: 'strong' | 'partial' | 'none';
  supported: boolean;
  /** The question's terms that one of the best snippets holds. */
  covered: string[];
  missing: string[];
}

const lowerCased = (terms: readonly string[]) => new Set(terms.map((term) => term.toLowerCase()));

function levelOf(terms: number, covered: number, best: number): Grounding['level'] {
  if (best >= Math.max(1, Math.ceil(terms * STRONG_SHARE)) || best >= STRONG_TERMS) return 'strong';
  return covered >= Math.ceil(terms / 3) ? 'partial' : 'none';
}

/**
 * How well the snippets that a search found ground an answer.
 */
export function groundingOf(
  questionTerms: readonly string[],
  snippets: readonly { matched: readonly string[] }[],
  ignored: readonly string[] = [],
): Grounding {
  const terms = [...lowerCased(questionTerms).difference(lowerCased(ignored))];
  if (snippets.length === 0) return { level: 'none', supported: false, covered: [], missing: terms };
  if (terms.length === 0) return { level: 'strong', supported: true, covered: [], missing: [] };
  const found = snippets.slice(0, TOP_SNIPPETS).map(({ matched }) => {
    const held = lowerCased(matched);
    return terms.filter((term) => held.has(term));
  });
  const covered = terms.filter((term) => found.some((held) => held.includes(term)));
  const level = levelOf(terms.length, covered.length, Math.max(...found.map(({ length }) => length)));
  return {
    level,
    supported: level !== 'none',
    covered,
    missing: terms.filter((term) => !covered.includes(term)),
  };
}

const quoted = (terms: readonly string[]) => quotedList(terms.slice(0, MISSING_SHOWN));

/**
 * For the model. `label` says what was searched, such as "the folders".
 */
export function notSupportedNote(label: string, missing: readonly string[]): string {
  const absent = missing.length > 0 ? ` Nothing there mentions ${quoted(missing)}.` : '';
  return `NOT IN THE DOCUMENTS: ${label} does not hold this.${absent} Tell the person: "${NOT_SUPPORTED}" — then say what the folder does cover if that helps. Do not answer from general knowledge, from memory or by inference, and do not invent a figure, date, name or clause.`;
}

export function partialNote(missing: readonly string[]): string {
  return `PARTLY COVERED: the snippets above do not mention ${quoted(missing)}. Answer only what they say, cite each point, and for the rest say "${NOT_SUPPORTED}"`;
}
