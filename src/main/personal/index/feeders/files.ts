// A large file that the agent has read, found by its name, its summary and its weightiest words.
import { asNumber } from '../../../../shared/basics/records.ts';
import { shortenText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { FileChunk, FileIndex } from '../../../abilities/files/chunk-index/file-index.ts';
import { unpackTerms } from '../../../abilities/files/chunk-index/terms.ts';
import { pacer } from '../../../core/process/pacer.ts';
import type { GraphBatch, GraphNodeEntry } from '../graph/vocabulary.ts';
import { fileNameOf } from './artifacts.ts';
import { blindRef, text } from './common.ts';

const MAX_KEYWORDS = 120;
const MAX_SNIPPET = 480;
const SUMMARISED_CHUNKS = 2;

type Weighed = readonly [term: string, count: number];

function byWeight([firstTerm, first]: Weighed, [secondTerm, second]: Weighed): number {
  return second - first || (firstTerm < secondTerm ? -1 : 1);
}

/** The most frequent words of a file. It can have a million, so they are weighed in pieces. */
async function topTerms(chunks: readonly Pick<FileChunk, 'terms'>[]): Promise<string[]> {
  const pace = pacer();
  const totals = new Map<string, number>();
  for (const { terms } of chunks) {
    for (const [term, count] of unpackTerms(terms))
      if (term.length >= 2 && Number.isFinite(count)) totals.set(term, (totals.get(term) ?? 0) + count);
    await pace();
  }
  let top: Weighed[] = [];
  for (const weighed of totals) {
    top.push(weighed);
    if (top.length < 2 * MAX_KEYWORDS) continue;
    top = top.toSorted(byWeight).slice(0, MAX_KEYWORDS);
    await pace();
  }
  return top
    .toSorted(byWeight)
    .slice(0, MAX_KEYWORDS)
    .map(([term]) => term);
}

function snippetOf({ summary, chunks }: Pick<FileIndex, 'summary' | 'chunks'>): string {
  const summaries = [summary, ...chunks.slice(0, SUMMARISED_CHUNKS).map((chunk) => chunk.summary)];
  const said = [...new Set(summaries.map((part) => collapseSpaces(text(part))))].filter(Boolean).join(' ');
  return shortenText(said, MAX_SNIPPET);
}

/** Null for an index that names no file. */
export async function fileNode(index: FileIndex): Promise<GraphNodeEntry | null> {
  const { path, chunks } = index;
  if (!text(path).trim()) return null;
  const ts = Math.round(asNumber(index.mtimeMs));
  return {
    id: blindRef('doc', `fileindex|${path.toLowerCase()}`),
    kind: 'document',
    ts,
    src: 'file',
    srcRev: `${ts}|${asNumber(index.size)}`,
    body: {
      ts,
      service: 'file',
      verb: 'read',
      title: text(fileNameOf(path), 200),
      url: text(path, 600),
      extId: text(path.toLowerCase(), 600),
      snippet: snippetOf(index),
      keywords: (await topTerms(chunks)).join(' '),
    },
  };
}

/** Of two indexes of one file, the later. */
export function filesBatch(nodes: readonly GraphNodeEntry[]): GraphBatch {
  const latest = new Map<string, GraphNodeEntry>();
  for (const node of nodes) if (node.ts > (latest.get(node.id)?.ts ?? -Infinity)) latest.set(node.id, node);
  return { nodes: [...latest.values()] };
}
