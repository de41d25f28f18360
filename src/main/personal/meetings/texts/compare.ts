// Comparing what was said with what a model wrote of it, whatever the case and the punctuation.
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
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

/** Both may be about one thing, such as a task and what is asked about it. False for titles without a telling word. */
export function onOneMatter(one: string, other: string): boolean {
  const [first, second] = [telling(one), telling(other)];
  const shared = [...first].filter((word) => second.has(word)).length;
  return shared > 0 && shared >= SAME_MATTER * Math.min(first.size, second.size);
}

const ARTICLE = /(?<!\S)(?:(?:an?|the)(?!\S) ?|ال(?=\S\S))/g;

/** Neither says anything that the other does not: only articles, case and punctuation may differ. */
export function saysTheSame(one: string, other: string): boolean {
  const [first, second] = [one, other].map((text) => normalise(normalizeArabic(text)).replace(ARTICLE, ''));
  return first === second;
}

/** Of statements that say the same, the first. */
export function uniqueStatements<Statement extends { text: string }>(
  statements: readonly Statement[],
): Statement[] {
  const taken: Statement[] = [];
  for (const statement of statements)
    if (!taken.some(({ text }) => saysTheSame(text, statement.text))) taken.push(statement);
  return taken;
}
