// Finds a thing among the numbered lines of a page or window reading, by the words they share.
import { searchForm } from '../../../../shared/language/search.ts';
import { wholeText } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const MIN_SCORE = 0.34;
/** How far the best line must be ahead of the second to be chosen. */
const MIN_LEAD = 0.15;
const MAX_CANDIDATES = 3;
/** One shared word is enough only from this length on. */
const TELLING_WORD_CHARS = 4;

const NOISE_WORDS = wordSet(
  'the a an of in on at to for from with and or is it its this that these those my our their his her s',
);
/** A number from an earlier reading says nothing about what the thing is. */
const ONLY_A_NUMBER = wholeText(String.raw`\[?\d+\]?|(?:element|control|item|ref|number)\s*#?\s*\d+`);

interface NumberedLine {
  ref: number;
  text: string;
}

interface ScoredLine extends NumberedLine {
  score: number;
  shared: string[];
}

function tokensOf(text: string): string[] {
  return (searchForm(text).match(/[\p{L}\p{N}]+/gu) ?? []).filter((word) => !NOISE_WORDS.has(word));
}

function linesOf(stateText: string): NumberedLine[] {
  return stateText.split('\n').flatMap((line) => {
    const text = line.trim();
    const ref = /^\[(\d+)\]/.exec(text)?.[1];
    return ref ? [{ ref: Number(ref), text }] : [];
  });
}

/** The lines that hold enough of the identity's words, best first. */
function matchingLines(identity: string, stateText: string): ScoredLine[] {
  const wanted = tokensOf(identity);
  if (wanted.length === 0 || ONLY_A_NUMBER.test(identity.trim())) return [];
  return linesOf(stateText)
    .map((line) => {
      const words = new Set(tokensOf(line.text));
      const shared = wanted.filter((word) => words.has(word));
      return { ...line, shared, score: shared.length / wanted.length };
    })
    .filter(({ score }) => score >= MIN_SCORE)
    .sort((first, second) => second.score - first.score || first.ref - second.ref);
}

/** The one line that clearly matches, or null. */
export function relocate(identity: string, stateText: string): { ref: number; line: string } | null {
  const [best, second] = matchingLines(identity, stateText).filter(
    ({ shared }) => shared.length >= 2 || shared.some((word) => word.length >= TELLING_WORD_CHARS),
  );
  if (!best || (second && best.score - second.score < MIN_LEAD)) return null;
  return { ref: best.ref, line: best.text };
}

export function candidatesFor(identity: string, stateText: string): string[] {
  return matchingLines(identity, stateText)
    .slice(0, MAX_CANDIDATES)
    .map(({ text }) => text);
}
