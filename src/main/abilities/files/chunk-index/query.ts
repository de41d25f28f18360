// Finds the chunks that answer a question: by the stored terms, and failing that by reading the text.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { buildIndex, type BuildFailure, type BuildOptions } from './build.ts';
import { readChunkText, type FileChunk, type FileIndex } from './file-index.ts';
import { unpackTerms } from './terms.ts';
import { questionTerms } from './words.ts';

/** Most indexes wait on the disk, where several can be read in the time of one. */
const OPENED_AT_ONCE = 8;
const SCORE = { perOccurrence: 2, sameBeginning: 1, inSummary: 3 };

interface Hit {
  chunk: FileChunk;
  score: number;
  matched: string[];
}

export type QueryResult =
  | { ok: true; index: FileIndex; cached: boolean; quotes: (Hit & { text: string })[] }
  | BuildFailure;
export type FileHit = Hit & { path: string; index: FileIndex };

function scoreByTerms(chunk: FileChunk, terms: readonly string[]): Hit {
  const own = unpackTerms(chunk.terms);
  const summary = searchForm(chunk.summary);
  const hit: Hit = { chunk, score: 0, matched: [] };
  for (const term of terms) {
    const count = own.find(([word]) => word === term)?.[1] ?? 0;
    if (count > 0 || own.some(([word]) => word.startsWith(term) || term.startsWith(word))) {
      hit.score += count * SCORE.perOccurrence || SCORE.sameBeginning;
      hit.matched.push(term);
    }
    if (summary.includes(term)) hit.score += SCORE.inSummary;
  }
  return hit;
}

async function scoreByText(path: string, chunk: FileChunk, terms: readonly string[]): Promise<Hit> {
  const text = searchForm(await readChunkText(path, chunk).catch(() => ''));
  const matched = terms.filter((term) => text.includes(term));
  return { chunk, matched, score: sum(matched.map((term) => text.split(term).length - 1)) };
}

async function bestChunks(
  index: FileIndex,
  limit: number,
  score: (chunk: FileChunk) => Hit | Promise<Hit>,
): Promise<Hit[]> {
  const hits: Hit[] = [];
  const pace = pacer();
  for (const chunk of index.chunks) {
    const hit = await score(chunk);
    if (hit.score > 0) hits.push(hit);
    await pace();
  }
  return hits.sort((first, second) => second.score - first.score).slice(0, limit);
}

/** By the stored terms and summaries alone. */
function queryIndex(index: FileIndex, question: string, limit = 3): Promise<Hit[]> {
  const terms = questionTerms(question);
  return bestChunks(index, limit, (chunk) => scoreByTerms(chunk, terms));
}

async function scanFile(path: string, index: FileIndex, question: string, limit: number): Promise<Hit[]> {
  const terms = questionTerms(question);
  return terms.length > 0 ? bestChunks(index, limit, (chunk) => scoreByText(path, chunk, terms)) : [];
}

/** A number or a code. A long table holds more of them than a chunk's stored terms do. */
const CODE = /\d/;

async function quote(path: string, hits: readonly Hit[]): Promise<(Hit & { text: string })[]> {
  return Promise.all(hits.map(async (hit) => ({ ...hit, text: await readChunkText(path, hit.chunk) })));
}

export async function queryFile(
  path: string,
  question: string,
  options: BuildOptions & { limit?: number } = {},
): Promise<QueryResult> {
  const built = await buildIndex(path, options);
  if (!built.ok) return built;
  const limit = clamp(options.limit ?? 3, 1, 10);
  const scored = await queryIndex(built.index, question, limit);
  const hits = scored.length > 0 ? scored : await scanFile(path, built.index, question, limit);
  const quotes = await quote(path, hits);
  const shown = quotes.map(({ text }) => searchForm(text)).join('\n');
  const missed = questionTerms(question).filter((term) => CODE.test(term) && !shown.includes(term));
  const exact =
    missed.length > 0 ? await quote(path, await scanFile(path, built.index, missed.join(' '), limit)) : [];
  return { ...built, quotes: [...exact, ...quotes].slice(0, limit) };
}

/** The best chunks over several files. `boost` is added to each of a file's scores. */
export async function searchFiles(
  paths: readonly string[],
  question: string,
  options: BuildOptions & { limit?: number; boost?: (path: string) => number } = {},
): Promise<{ hits: FileHit[]; refused: { path: string; reason: string }[] }> {
  const limit = clamp(options.limit ?? 6, 1, 30);
  const indexed: { path: string; index: FileIndex }[] = [];
  const refused = [];
  const hits: FileHit[] = [];
  for (let start = 0; start < paths.length; start += OPENED_AT_ONCE) {
    const batch = paths.slice(start, start + OPENED_AT_ONCE);
    const results = await Promise.all(batch.map((path) => buildIndex(path, options)));
    for (const [place, built] of results.entries()) {
      const path = batch[place] ?? '';
      if (built.ok) indexed.push({ path, index: built.index });
      else if (built.kind !== 'empty') refused.push({ path, reason: built.reason });
    }
  }
  for (const file of indexed) {
    const boost = options.boost?.(file.path) ?? 0;
    for (const hit of await queryIndex(file.index, question, limit))
      hits.push({ ...hit, ...file, score: hit.score + boost });
  }
  for (const file of hits.length === 0 ? indexed : []) {
    for (const hit of await scanFile(file.path, file.index, question, limit)) hits.push({ ...hit, ...file });
  }
  hits.sort(
    (first, second) =>
      second.score - first.score ||
      first.path.localeCompare(second.path) ||
      first.chunk.index - second.chunk.index,
  );
  return { hits: hits.slice(0, limit), refused };
}
