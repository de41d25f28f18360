// Keeps what a video could use of a long text: headings, summaries, lists, tables, and the sentences that carry
// numbers, money or names.
import { countMatches, splitWords } from '../../../../shared/text/strings.ts';
import { SOURCE_CONCLUSION } from '../facts/conclusions.ts';
import { estimateTokens } from '../facts/fact-lists.ts';
import {
  hasSectionNumber,
  isBackMatter,
  isContentsHeading,
  isContentsLine,
  isHeading,
  isListItem,
  isPageFurniture,
  isSummaryHeading,
  isTableRow,
} from './line-classes.ts';

const CHUNK_TOKENS = 3000;
/** A heading opens a new chunk once the current one is this full. */
const FULL_ENOUGH = 0.6;
/** A line of the same shape on as many pages is a running header. */
const HEADER_REPEATS = 3;
const MAX_HEADER = 100;

const DIGITS = /[\d\u0660-\u0669\u06F0-\u06F9]+/g;
const SENTENCE_END = /(?<=[.!?؟])\s+/;
const NUMBER_OR_MONEY = /[\d\u0660-\u0669\u06F0-\u06F9%$€£¥]/;
const NAME_WORD = String.raw`[A-Z][\p{L}&'-]+`;
const PROPER_NAME = new RegExp(String.raw`\s${NAME_WORD}\s+(?:(?:of|and|&|de|la)\s+)?${NAME_WORD}`, 'u');
const ARABIC_MARKS = /[«»"٪]|مليون|مليار|بالمئة/;
const ARABIC_LETTER = /[\u0621-\u064A]/;

export interface Prefiltered {
  text: string;
  words: number;
  chunks: string[];
}

function isWorthKeeping(sentence: string): boolean {
  return (
    NUMBER_OR_MONEY.test(sentence) ||
    PROPER_NAME.test(sentence) ||
    (ARABIC_MARKS.test(sentence) && ARABIC_LETTER.test(sentence))
  );
}

/** A longer line, or one with a number, is no running header. */
const mayBeHeader = (line: string) => line.length < MAX_HEADER && !/\d/.test(line);
const shapeOf = (line: string) => line.toLowerCase().replace(DIGITS, '#');

function shapeCounts(lines: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const line of lines.filter(mayBeHeader)) {
    const shape = shapeOf(line);
    counts.set(shape, (counts.get(shape) ?? 0) + 1);
  }
  return counts;
}

/** Walks the lines of one text, and remembers in which section it is. */
class LineFilter {
  readonly #shapes: ReadonlyMap<string, number>;
  readonly #kept = new Set<string>();
  #skipping: 'none' | 'back matter' | 'contents' = 'none';
  #inSummary = false;

  constructor(lines: readonly string[]) {
    this.#shapes = shapeCounts(lines);
  }

  /** The line as it is to be kept; empty when it is not. */
  keep(line: string): string {
    if (line === '' || this.#isSkipped(line) || isPageFurniture(line)) return '';
    const isEntry = isListItem(line) || isTableRow(line);
    if (!isEntry && this.#isRunningHeader(line)) return '';
    const known = line.toLowerCase();
    if (this.#kept.has(known)) return '';
    this.#kept.add(known);

    if (!isEntry && isHeading(line)) {
      this.#inSummary = isSummaryHeading(line);
      return line.startsWith('#') ? line : `## ${line}`;
    }
    if (isEntry || this.#inSummary || SOURCE_CONCLUSION.test(line)) return line;
    return line.split(SENTENCE_END).filter(isWorthKeeping).join(' ');
  }

  #isSkipped(line: string): boolean {
    if (isBackMatter(line)) this.#skipping = 'back matter';
    else if (isContentsHeading(line)) this.#skipping = 'contents';
    else if (this.#skipping === 'none') return false;
    else if (this.#skipping === 'contents' && hasSectionNumber(line)) return true;
    else if (isHeading(line) && !isContentsLine(line)) this.#skipping = 'none';
    return this.#skipping !== 'none';
  }

  #isRunningHeader(line: string): boolean {
    return mayBeHeader(line) && (this.#shapes.get(shapeOf(line)) ?? 0) >= HEADER_REPEATS;
  }
}

/** Lines are never split, so one that is too long is a chunk of its own. */
function chunk(lines: readonly string[], size = CHUNK_TOKENS): string[] {
  const chunks: string[][] = [];
  let filled = 0;
  for (const line of lines) {
    const cost = estimateTokens(line) + 1;
    const current = chunks.at(-1);
    const isFull = filled + cost > size || (line.startsWith('#') && filled > FULL_ENOUGH * size);
    if (current && !isFull) current.push(line);
    else {
      chunks.push([line]);
      filled = 0;
    }
    filled += cost;
  }
  return chunks.map((held) => held.join('\n'));
}

export function prefilter(text: string, chunkSize?: number): Prefiltered {
  const lines = text
    .replace(/\r\n?/g, '\n')
    .split('\n')
    .map((line) => line.trim());
  const filter = new LineFilter(lines);
  const kept = lines.map((line) => filter.keep(line)).filter(Boolean);
  const left = kept.join('\n');
  return {
    text: left,
    words: splitWords(left).length,
    chunks: chunk(kept, chunkSize),
  };
}

function density(text: string): number {
  const numbers = countMatches(text, DIGITS);
  const names = countMatches(text, /[A-Z][a-z]+(?:\s+[A-Z][a-z]+)+/g);
  const headings = countMatches(text, /^#/gm);
  return (2 * numbers + names + 3 * headings) / Math.max(1, estimateTokens(text));
}

/** The first chunk, which says what the text is about, and the richest of the others, in their order. */
export function densestChunks(chunks: readonly string[], limit: number): string[] {
  if (chunks.length <= limit) return [...chunks];
  const [first, ...others] = chunks.map((text, at) => ({ text, at, density: density(text) }));
  const richest = others.toSorted((one, other) => other.density - one.density).slice(0, limit - 1);
  const taken = [...(first ? [first] : []), ...richest];
  return taken.toSorted((one, other) => one.at - other.at).map((entry) => entry.text);
}
