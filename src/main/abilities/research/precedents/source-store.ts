// What a replication has read, by its words and addresses, so that its answer can be held to it.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** As many words in a row are copied, not found anew. */
export const COPY_RUN_WORDS = 12;
const MAX_SHINGLES = 80_000;

const SOURCE_TOOLS = wordSet(
  'web.search web.archive page.read background.read clip.transcribe youtube.transcript',
);
const ABOUT_SOURCE = /^\s*(?:url|title|source|link)s?:/i;
const ADDRESS = /https?:\/\/[^\s<>"'`)\]]+/gi;
const ARABIC_MARKS = /[\u064B-\u065F\u0670\u0640]/g;

/** Everything that the run has read. It only grows. */
export interface SourceStore {
  /** Every run of so many words, joined with single spaces. */
  shingles: Set<string>;
  urls: Set<string>;
  hosts: Set<string>;
}

/** Of a research ledger. */
interface MayHaveSources {
  sources?: SourceStore;
}

export function startReplicate(ledger: MayHaveSources): void {
  ledger.sources ??= { shingles: new Set(), urls: new Set(), hosts: new Set() };
}

export function wordsOf(text: string): string[] {
  const plain = text.normalize('NFKC').toLowerCase().replace(ARABIC_MARKS, '');
  return plain.match(/[\p{L}\p{N}]+/gu) ?? [];
}

/** Every run of `COPY_RUN_WORDS` words, in order. */
export function* shinglesOf(words: readonly string[]): Generator<string> {
  const text = `${words.join(' ')} `;
  let start = 0;
  let end = words.slice(0, COPY_RUN_WORDS - 1).join(' ').length + 1;
  for (let last = COPY_RUN_WORDS - 1; last < words.length; last++) {
    end += (words[last]?.length ?? 0) + 1;
    yield text.slice(start, end - 1);
    start += (words[last - COPY_RUN_WORDS + 1]?.length ?? 0) + 1;
  }
}

/** One form for all ways to write an address. */
export function normalised(address: string): string {
  const bare = trimEndOf(address, /[.,;:!?…]/)
    .replace(/^https?:\/\//i, '')
    .replace(/^www\./i, '')
    .replace(/#.*$/s, '');
  return trimEndOf(bare, /\//).toLowerCase();
}

export function hostOf(address: string): string {
  return address.split(/[/?]/, 1)[0] ?? '';
}

/** Each once, in the order in which they appear. */
export function urlsIn(text: string): string[] {
  const found = Array.from(text.match(ADDRESS) ?? [], normalised);
  return [...new Set(found.filter(Boolean))];
}

export function noteReplicateSource(ledger: MayHaveSources, tool: string, text: string, ok: boolean): void {
  const { sources } = ledger;
  if (!sources || !ok || !SOURCE_TOOLS.has(tool)) return;
  for (const url of urlsIn(text)) {
    sources.urls.add(url);
    sources.hosts.add(hostOf(url));
  }
  const content = text.split('\n').filter((line) => !ABOUT_SOURCE.test(line));
  for (const shingle of shinglesOf(wordsOf(content.join('\n')))) {
    if (sources.shingles.size >= MAX_SHINGLES) return;
    sources.shingles.add(shingle);
  }
}
