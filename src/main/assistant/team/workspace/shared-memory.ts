// A copy of what colleagues have shared with the user, for runs and for Ask.
import { asRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { readSharedItems, type SharedItem } from '../../../../shared/team/workspace.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { orgCall } from './org-call.ts';

const REFRESH_AFTER_MS = 5 * MINUTE_MS;
const LEAST_CHARS = 200;
const LONG_WORD = 5;
const BLOCK_HEADING =
  "Shared memory from the person's workspace (only what they are allowed to see; say where a fact came from):";

const WORD = /[\p{L}\p{N}]{3,}/gu;
/** Letters that people write in more than one way. */
const ARABIC_SPELLINGS: readonly [RegExp, string][] = [
  [/[إأآ]/g, 'ا'],
  [/ى/g, 'ي'],
  [/ة/g, 'ه'],
];

let copy: SharedItem[] = [];
let fetchedAt = 0;
let fetching: Promise<void> | undefined;

async function fetchItems(): Promise<void> {
  const token = credentials()?.token;
  const { ok, body } = await orgCall('/api/org/memory', 'GET');
  if (credentials()?.token !== token) return;
  fetchedAt = Date.now();
  copy = ok ? readSharedItems(asRecord(body).items) : [];
}

/** Resolves when the copy is fresh. */
export function refreshShared(force = false): Promise<void> {
  if (fetching) return fetching;
  if (!force && Date.now() - fetchedAt < REFRESH_AFTER_MS) return Promise.resolve();
  const request = fetchItems().finally(() => {
    if (fetching === request) fetching = undefined;
  });
  fetching = request;
  return request;
}

/** The next use fetches again. */
export function forgetShared(): void {
  copy = [];
  fetchedAt = 0;
  fetching = undefined;
}

function wordsOf(text: string): Set<string> {
  const spelt = ARABIC_SPELLINGS.reduce(
    (words, [letters, letter]) => words.replace(letters, letter),
    text.toLowerCase(),
  );
  return new Set(spelt.match(WORD));
}

function scoreOf({ title, text }: SharedItem, wanted: ReadonlySet<string>): number {
  let score = 0;
  for (const word of wordsOf(`${title} ${text}`))
    if (wanted.has(word)) score += word.length >= LONG_WORD ? 2 : 1;
  return score;
}

/** The best fits, with their texts cut to the budget. Never waits: what is being fetched serves the next question. */
export function sharedPassages(query: string, max = 4, budget = 2400): SharedItem[] {
  if (usesLocalApi()) return [];
  void refreshShared();
  const wanted = wordsOf(query);
  const best = copy
    .map((item) => ({ item, score: scoreOf(item, wanted) }))
    .filter(({ score }) => score > 0)
    .sort((first, second) => second.score - first.score)
    .slice(0, max);
  const passages: SharedItem[] = [];
  let total = 0;
  for (const { item } of best) {
    const text = cutText(item.text, Math.max(LEAST_CHARS, budget - total));
    passages.push({ ...item, text });
    total += text.length;
    if (total >= budget) break;
  }
  return passages;
}

export function sharedBlock(query: string): string {
  const passages = sharedPassages(query, 4, 2000);
  if (passages.length === 0) return '';
  const lines = passages.map(
    ({ scope, from, title, text }) => `- [${scope}, ${from}] ${title}: ${collapseSpaces(text)}`,
  );
  return [BLOCK_HEADING, ...lines].join('\n');
}
