// How much evidence an answer is given, and what a text costs of it.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { cutAtBlank } from '../../../../shared/text/cut.ts';

export interface RetrievalBudget {
  /** For the whole evidence. */
  tokens: number;
  maxSnippets: number;
  /** Tokens for one snippet with its header. */
  perSnippet: number;
  snippetChars: number;
  /** Results wanted of each search. */
  k: number;
}

export const NORMAL_BUDGET: RetrievalBudget = {
  tokens: 2400,
  maxSnippets: 12,
  perSnippet: 170,
  snippetChars: 480,
  k: 12,
};
export const HARD_BUDGET: RetrievalBudget = {
  tokens: 6000,
  maxSnippets: 24,
  perSnippet: 260,
  snippetChars: 480,
  k: 16,
};
const HARD_CAP_TOKENS = 6000;
const MIN_TOKENS = 200;

export function budgetFor(hard: boolean, tokens = 0): RetrievalBudget {
  const budget = hard ? HARD_BUDGET : NORMAL_BUDGET;
  if (!Number.isFinite(tokens) || tokens <= 0) return { ...budget };
  return { ...budget, tokens: clamp(Math.round(tokens), MIN_TOKENS, HARD_CAP_TOKENS) };
}

const ARABIC = /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF]/g;
const ARABIC_PER_TOKEN = 2.4;
const OTHERS_PER_TOKEN = 3.8;

export function estimateTokens(text: string): number {
  const arabic = text.match(ARABIC)?.length ?? 0;
  return Math.ceil(arabic / ARABIC_PER_TOKEN + (text.length - arabic) / OTHERS_PER_TOKEN);
}

/** A cut loses no more than this share of the text to end at a blank. */
const CUT_AT_WORD_FROM = 0.6;

/** The beginning of the text, with an ellipsis when it was cut. */
export function clipToTokens(text: string, maxTokens: number): string {
  if (estimateTokens(text) <= maxTokens) return text;
  let [fits, length] = [0, text.length];
  while (fits < length) {
    const middle = Math.ceil((fits + length) / 2);
    if (estimateTokens(text.slice(0, middle)) + 1 <= maxTokens) fits = middle;
    else length = middle - 1;
  }
  return `${cutAtBlank(text, fits, fits * CUT_AT_WORD_FROM).trimEnd()}…`;
}
