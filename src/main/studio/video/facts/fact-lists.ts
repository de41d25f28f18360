// Lists of facts: numbering them, leaving out repeats, and choosing those that fit a model's prompt.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { Fact, FactKind } from '../../../../shared/video/fact.ts';
import { factLine } from './fact-lines.ts';
import { numbersIn } from './numbers.ts';

/** How many tokens of facts the model is given. */
const FACTS_TOKEN_CAP = 2000;
const BLOCK_HEADER = 'FACTS:\n';
const COMPARED_WORDS = 12;
/** On what was said of the video itself. */
export const TOLD = 'told';
/** So is what sums a source up. */
const ALWAYS_WANTED: ReadonlySet<string> = new Set(['summary', 'common_thread', TOLD]);

/** Which kind goes first where the facts about one thing compete for room. */
const KIND_RANK: Readonly<Record<FactKind, number>> = { meta: 0, num: 1, claim: 2, quote: 3, def: 4 };

/** A rough count that needs no tokenizer. */
export function estimateTokens(text: string): number {
  let wide = 0;
  for (let at = 0; at < text.length; at++) if (text.charCodeAt(at) >= 128) wide++;
  return Math.ceil((text.length - wide) / 3.4 + wide / 1.8);
}

export function renumber(facts: readonly Fact[]): Fact[] {
  return facts.map((fact, index) => ({ ...fact, id: `f${index + 1}` }));
}

/**
 * Two facts about one thing are the same when they share their words and numbers, in any order. The same numbers alone
 * say little: a plan can cost $15 and hold 15 GB.
 */
function keyOf({ entity, text }: Fact): string {
  const all = text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .split(/\s+/);
  const long = all.filter((word) => word.length > 2);
  const words = (long.length > 0 ? long : all).sort().slice(0, COMPARED_WORDS);
  const numbers = numbersIn(text).map((number) => roundTo(number, 3));
  return JSON.stringify([entity.toLowerCase(), words, numbers.toSorted((first, second) => first - second)]);
}

export function dedupeFacts(facts: readonly Fact[]): Fact[] {
  const seen = new Set<string>();
  return facts.filter((fact) => {
    const key = keyOf(fact);
    if (seen.has(key)) return false;
    seen.add(key);
    return true;
  });
}

function isAlwaysWanted({ kind, tags = [] }: Fact): boolean {
  return kind === 'meta' || tags.some((tag) => ALWAYS_WANTED.has(tag));
}

/** First what is always wanted, then the best fact about each thing before a second one about any. */
function byWorth(facts: readonly Fact[]): Fact[] {
  const byEntity = Map.groupBy(
    facts.filter((fact) => !isAlwaysWanted(fact)),
    (fact) => fact.entity,
  );
  const ranked = [...byEntity.values()].flatMap((group) =>
    group
      .toSorted((first, second) => KIND_RANK[first.kind] - KIND_RANK[second.kind])
      .map((fact, turn) => ({ fact, turn })),
  );
  const inTurns = ranked.toSorted((first, second) => first.turn - second.turn);
  return [...facts.filter(isAlwaysWanted), ...inTurns.map(({ fact }) => fact)];
}

/** The facts that fit, in the list's order. A smaller one may still fit after one that did not. */
export function capFacts(facts: readonly Fact[], cap = FACTS_TOKEN_CAP): Fact[] {
  let left = cap - estimateTokens(BLOCK_HEADER);
  const taken = new Set<Fact>();
  for (const fact of byWorth(facts)) {
    const cost = estimateTokens(factLine(fact)) + 1;
    if (cost > left) continue;
    taken.add(fact);
    left -= cost;
  }
  return facts.filter((fact) => taken.has(fact));
}

export function renderFacts(facts: readonly Fact[], cap?: number): string {
  return capFacts(facts, cap).map(factLine).join('\n');
}

/** A web address as its site's name; anything else as it is. */
export function sourceName(source: string): string {
  return (URL.canParse(source) && new URL(source).hostname.replace(/^www\./, '')) || source;
}
