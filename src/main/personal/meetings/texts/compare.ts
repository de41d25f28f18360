// Comparing what was said with what a model wrote of it, whatever the case and the punctuation.
import { collapseSpaces } from '../../../../shared/text/strings.ts';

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

interface Owned {
  ownerName: string;
  title: string;
}

export function sameTask(one: Owned, other: Owned): boolean {
  return one.ownerName === other.ownerName && sameTitle(one.title, other.title);
}

/** Of statements that say the same, the first. */
export function uniqueStatements<Statement extends { text: string }>(
  statements: readonly Statement[],
): Statement[] {
  const taken: { statement: Statement; words: Set<string> }[] = [];
  for (const statement of statements) {
    const words = telling(statement.text);
    const isKnown = taken.some((other) =>
      words.size > 0 && other.words.size > 0
        ? shareWords(words, other.words)
        : normalise(statement.text) === normalise(other.statement.text),
    );
    if (!isKnown) taken.push({ statement, words });
  }
  return taken.map(({ statement }) => statement);
}
