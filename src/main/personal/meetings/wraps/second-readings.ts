// The parts in which a transcript is read overlap, so some of its words are read twice. What came out of them is kept once.
import { similarity } from '../../../agent/memory/text/measures.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { findSpan } from '../texts/find-span.ts';
import type { Quoted } from './extract.ts';

function fromTheSameWords(one: Quoted, other: Quoted, turns: readonly SpeakerTurn[]): boolean {
  if (one.turn !== other.turn) return false;
  const lines = turns[one.turn]?.segments ?? [];
  const [first, second] = [findSpan(lines, one.quote), findSpan(lines, other.quote)];
  if (!first || !second || first.segmentId !== second.segmentId) return false;
  return first.charStart < second.charEnd && second.charStart < first.charEnd;
}

interface Reading<Item> {
  turns: readonly SpeakerTurn[];
  /** What it says, which tells several things apart that were found in the same words. */
  textOf(item: Item): string;
  join(earlier: Item, later: Item): Item;
}

/** What was found before, with what the next part adds. */
export function withNextPart<Item extends Quoted>(
  found: readonly Item[],
  next: readonly Item[],
  { turns, textOf, join }: Reading<Item>,
): Item[] {
  const readOnce = new Set(found);
  const joined = new Map<Item, Item>();
  const added: Item[] = [];
  for (const item of next) {
    const [first] = [...readOnce]
      .filter((known) => fromTheSameWords(known, item, turns))
      .map((known) => ({ known, likeness: similarity(textOf(known), textOf(item)) }))
      .toSorted((one, other) => other.likeness - one.likeness);
    if (first) {
      readOnce.delete(first.known);
      joined.set(first.known, join(first.known, item));
    } else added.push(item);
  }
  return [...found.map((known) => joined.get(known) ?? known), ...added];
}
