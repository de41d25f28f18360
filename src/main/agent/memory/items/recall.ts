// Nothing calls it yet: a scored recall of confirmed review items. The agent's own memory block comes from the Markdown
// sections.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { GROUP_LABELS, type MemoryItem } from '../../../../shared/memory/items.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { overlap, wordSet } from '../text/measures.ts';

const FLOOR = 0.15;
const DEFAULT_LIMIT = 8;
const RECENCY = { weight: 0.08, halfAfterDays: 180 };
const USE = { weight: 0.05, enough: 10 };
const CONFIDENCE_WEIGHT = 0.06;

function scoreItem(item: MemoryItem, queryWords: ReadonlySet<string>, now = Date.now()): number {
  const tags = item.tags.map((tag) => tag.toLowerCase());
  const label = splitWords(GROUP_LABELS[item.group].toLowerCase());
  const shared = overlap(queryWords, new Set([...wordSet(item.text), ...tags, ...label]));
  if (shared === 0) return 0;
  const days = Math.max(0, (now - Date.parse(item.updatedAt || item.createdAt)) / DAY_MS);
  const recency = 1 / (1 + days / RECENCY.halfAfterDays);
  const use = clamp(item.hits, 0, USE.enough) / USE.enough;
  return shared + RECENCY.weight * recency + USE.weight * use + CONFIDENCE_WEIGHT * item.confidence;
}

/** @public Nothing calls it yet */
export function recall(
  items: readonly MemoryItem[],
  query: string,
  limit = DEFAULT_LIMIT,
  now?: number,
): MemoryItem[] {
  const words = wordSet(query);
  return items
    .filter(({ status }) => status === 'confirmed')
    .map((item) => ({ item, score: scoreItem(item, words, now) }))
    .filter(({ score }) => score > FLOOR)
    .toSorted((first, second) => second.score - first.score)
    .slice(0, limit)
    .map(({ item }) => item);
}

/** @public Nothing calls it yet */
export function memoryBlock(items: readonly MemoryItem[]): string {
  if (items.length === 0) return '';
  const groups = Map.groupBy(items, ({ group }) => GROUP_LABELS[group]);
  const blocks = Array.from(groups, ([label, own]) =>
    [`${label}:`, ...own.map(({ text }) => `- ${text}`)].join('\n'),
  );
  return `\n\nWhat you already know about this user:\n${blocks.join('\n')}`;
}
