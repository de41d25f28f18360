// Packs what was found into one text that fits a budget, in which a model can cite every item by its key.
import { estimateTokens, clipToTokens, type RetrievalBudget } from './budget.ts';
import { formatWhen, joinParts, KIND_LABELS } from './describe.ts';
import type { EvidenceHop, EvidenceSnippet, RetrievalPack } from './records.ts';

/** A snippet with less text than this says too little. */
const MIN_SNIPPET_TOKENS = 40;
const LINKED = 'Linked:';

/** With the line break behind it. */
const cost = (text: string) => estimateTokens(text) + 1;

function snippetHeader({ key, kind, ts, title, who = '' }: EvidenceSnippet): string {
  return `[${key}] ${joinParts([KIND_LABELS[kind], formatWhen(ts), title, who])}`;
}

type Packed = Pick<RetrievalPack, 'pack' | 'packTokens' | 'snippets' | 'hops' | 'keys'>;

export function packEvidence(
  found: readonly EvidenceSnippet[],
  linked: readonly EvidenceHop[],
  budget: RetrievalBudget,
): Packed {
  const snippets: EvidenceSnippet[] = [];
  const blocks: string[] = [];
  let used = 0;
  for (const snippet of found) {
    if (snippets.length === budget.maxSnippets) break;
    const header = snippetHeader(snippet);
    const left = budget.tokens - used;
    const room = Math.min(budget.perSnippet, left) - cost(header);
    if (room < MIN_SNIPPET_TOKENS) {
      // Another may have a shorter header, for as long as there is any room at all.
      if (left < MIN_SNIPPET_TOKENS + cost(header)) break;
      continue;
    }
    const text = clipToTokens(snippet.text, room);
    const block = `${header}\n${text}`;
    const tokens = cost(block);
    if (used + tokens > budget.tokens) continue;
    used += tokens;
    blocks.push(block);
    snippets.push({ ...snippet, text, tokens });
  }

  const hops = packHops(snippets, linked, budget.tokens - used);
  const links = hops.map(hopLine);
  const pack = [...blocks, ...(links.length > 0 ? [[LINKED, ...links].join('\n')] : [])].join('\n\n');
  const keys = new Set([...snippets, ...hops].map(({ key }) => key));
  return { pack, packTokens: estimateTokens(pack), snippets, hops, keys: [...keys] };
}

const hopLine = ({ key, line }: EvidenceHop) => `[${key}] ${line}`;

function packHops(
  snippets: readonly EvidenceSnippet[],
  linked: readonly EvidenceHop[],
  room: number,
): EvidenceHop[] {
  const packed = new Set(snippets.map(({ id }) => id));
  const sources = new Set(snippets.map(({ key }) => key));
  const hops: EvidenceHop[] = [];
  let left = room;
  for (const hop of linked) {
    if (packed.has(hop.id) || !sources.has(hop.from)) continue;
    left -= cost(hopLine(hop)) + (hops.length === 0 ? cost(`\n${LINKED}`) : 0);
    if (left < 0) break;
    packed.add(hop.id);
    hops.push(hop);
  }
  return hops;
}
