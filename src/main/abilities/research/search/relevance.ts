// Whether a page of results is about what was asked.
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const ON_TOPIC = 0.5;
/** A shorter stem occurs in too many other words. */
const MIN_STEM_CHARS = 4;

export interface Relevance {
  /** The share of the words that were found, from 0 to 1. */
  score: number;
  missing: string[];
  onTopic: boolean;
  /** For the model; empty when the results are on topic. */
  advice: string;
}

function stemOf(word: string): string {
  return word.replace(/(?:ies|es|s)$/, '');
}

export function scoreResults(text: string, must: readonly string[]): Relevance {
  const wanted = must.filter(Boolean);
  const results = collapseSpaces(text.toLowerCase());
  const missing = wanted.filter((word) => {
    const stem = stemOf(word.toLowerCase());
    return (
      !results.includes(word.toLowerCase()) && !(stem.length >= MIN_STEM_CHARS && results.includes(stem))
    );
  });
  const score = wanted.length > 0 ? (wanted.length - missing.length) / wanted.length : 1;
  const onTopic = score >= ON_TOPIC;
  const named = missing.map((word) => `"${word}"`);
  const advice = `These results do not mention ${named.join(' or ')}, so they are probably about something else. Search again and put ${named.join(' and ')} in the query — do not answer from these.`;
  return { score, missing, onTopic, advice: onTopic ? '' : advice };
}

/** The candidate that covers most of the words, and of equal ones the longest. */
export function bestOf<Candidate extends { text: string }>(
  candidates: readonly Candidate[],
  must: readonly string[],
): { pick: Candidate | null; relevance: Relevance } {
  let best: { pick: Candidate | null; relevance: Relevance } = {
    pick: null,
    relevance: scoreResults('', must),
  };
  for (const pick of candidates) {
    const relevance = scoreResults(pick.text, must);
    const gain = relevance.score - best.relevance.score;
    if (!best.pick || gain > 0 || (gain === 0 && pick.text.length > best.pick.text.length))
      best = { pick, relevance };
  }
  return best;
}
