// Comparing what was said with what a model wrote of it, whatever the case and the punctuation.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { tokenise } from '../../../agent/memory/text/measures.ts';

/** The share of the shorter text's words that two texts on one matter have in common. */
const SAME_MATTER = 0.6;
const MIN_WORD_CHARS = 3;

/** "Don't — STOP!" gives "dont stop". */
export function normalise(text: string): string {
  return collapseSpaces(text.toLowerCase().replace(/[^\p{L}\p{N}\s]/gu, ''));
}

function telling(text: string): Set<string> {
  const words = normalise(text).split(' ');
  return new Set(words.filter((word) => word.length >= MIN_WORD_CHARS));
}

function shareWords(one: ReadonlySet<string>, other: ReadonlySet<string>): boolean {
  const shared = [...one].filter((word) => other.has(word)).length;
  return shared >= SAME_MATTER * Math.min(one.size, other.size);
}

/** False for titles without a telling word. */
export function sameTitle(one: string, other: string): boolean {
  const [first, second] = [telling(one), telling(other)];
  return first.size > 0 && second.size > 0 && shareWords(first, second);
}

const NEGATION = /(?<!\S)(?:not|never|no|dont|wont|cant|cannot)(?!\S)/;

const matterOf = (text: string) => new Set([...tokenise(text), ...(text.match(/\b\d\b/g) ?? [])]);

/** "Call the bank" and "Call the dentist" each name what the other does not, however many words they share. */
function differ(one: string, other: string): boolean {
  const [first, second] = [matterOf(one), matterOf(other)];
  return !first.isSubsetOf(second) && !second.isSubsetOf(first);
}

interface Owned {
  ownerName: string;
  title: string;
}

/** Titles begin with a verb, and "Send" may well be "Email" in another reading. */
const withoutVerb = (title: string) => title.trim().replace(/^\S+/, '');

export function sameTask(one: Owned, other: Owned): boolean {
  return (
    one.ownerName === other.ownerName &&
    sameTitle(one.title, other.title) &&
    !differ(withoutVerb(one.title), withoutVerb(other.title))
  );
}

function sameStatement(one: string, other: string): boolean {
  const [words, others] = [telling(one), telling(other)];
  if (words.size === 0 || others.size === 0) return normalise(one) === normalise(other);
  const isReversed = NEGATION.test(normalise(one)) !== NEGATION.test(normalise(other));
  return shareWords(words, others) && !isReversed && !differ(one, other);
}

/** Of statements that say the same, the first. */
export function uniqueStatements<Statement extends { text: string }>(
  statements: readonly Statement[],
): Statement[] {
  const taken: Statement[] = [];
  for (const statement of statements)
    if (!taken.some(({ text }) => sameStatement(text, statement.text))) taken.push(statement);
  return taken;
}
