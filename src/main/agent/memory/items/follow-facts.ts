// The facts in the memory's sections are what Dorvane knows of the user. A confirmed review item stands for one of them,
// and follows it: it is corrected when the fact is, and goes with it.
import type { MemoryItem } from '../../../../shared/memory/items.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { bothHold } from '../sections/both-hold.ts';
import type { ListedMemoryFact } from '../sections/overview.ts';
import { classify } from '../text/classify.ts';
import { oneLine, overlap, tokeniseOnce, type Tokeniser } from '../text/measures.ts';
import { itemOfFact } from './as-facts.ts';

/** From here on, two facts are worded as one. */
export const SAME_FACT = 0.6;

/** Whether one text says anew what the other says. */
export function restates(first: string, second: string, words: Tokeniser): boolean {
  return (
    overlap(new Set(words(first)), new Set(words(second))) >= SAME_FACT && !bothHold(first, second, words)
  );
}

export interface FollowedFacts {
  /** The very list that was given when nothing has changed. */
  items: readonly MemoryItem[];
  /** Confirmed items that no fact stands behind. They are not among the others. */
  left: MemoryItem[];
}

const keyOf = (text: string) => plainWords(text) || text;

function follow(item: MemoryItem, { text }: ListedMemoryFact, now: string): MemoryItem {
  if (item.status === 'confirmed' && item.text === text) return item;
  return {
    ...item,
    text,
    status: 'confirmed',
    sensitiveCategory: classify(text).sensitive,
    updatedAt: now,
    confirmedAt: item.confirmedAt ?? now,
  };
}

/** A confirmed item follows a correction. What waits for the user is settled only by a fact that says all of it. */
function isNowSaidBy({ status, text }: MemoryItem, fact: string, words: Tokeniser): boolean {
  const saysAll = () => new Set(words(text)).isSubsetOf(new Set(words(fact)));
  return restates(text, fact, words) && (status === 'confirmed' || saysAll());
}

export function followFacts(
  items: readonly MemoryItem[],
  facts: readonly ListedMemoryFact[],
  now = new Date().toISOString(),
): FollowedFacts {
  const words = tokeniseOnce();
  const open = new Map(facts.toReversed().map((fact) => [keyOf(fact.text), fact]));
  const texts = new Set(open.keys());
  // Items used to hold no more than the beginning of a long fact.
  const whole = new Map(Array.from(open, ([key, { text }]) => [keyOf(oneLine(text)), key]));
  const keyOfItem = ({ text }: MemoryItem) => whole.get(keyOf(text)) ?? keyOf(text);
  const isSaid = (item: MemoryItem) => texts.has(keyOfItem(item));
  const factOf = new Map<MemoryItem, ListedMemoryFact>();
  function pair(item: MemoryItem, key: string): void {
    const fact = open.get(key);
    if (fact) factOf.set(item, fact);
    open.delete(key);
  }

  const confirmedFirst = items.toSorted(
    (first, second) => Number(second.status === 'confirmed') - Number(first.status === 'confirmed'),
  );
  for (const item of confirmedFirst) pair(item, keyOfItem(item));
  const others = confirmedFirst.filter((item) => !factOf.has(item) && !isSaid(item));
  for (const item of others) {
    const next = open.entries().find(([, { text }]) => isNowSaidBy(item, text, words));
    if (next) pair(item, next[0]);
  }

  const kept = items.flatMap((item) => {
    const fact = factOf.get(item);
    if (fact) return follow(item, fact, now);
    return item.status === 'confirmed' || isSaid(item) ? [] : item;
  });
  const isSame =
    open.size === 0 && kept.length === items.length && kept.every((item, at) => item === items[at]);
  return {
    items: isSame ? items : [...kept, ...Array.from(open.values(), itemOfFact)],
    left: others.filter((item) => item.status === 'confirmed' && !factOf.has(item)),
  };
}
