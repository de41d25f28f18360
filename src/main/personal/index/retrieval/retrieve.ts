// Answers a question with evidence from the user's own records.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { isMeetingNodeId, meetingIdOf, type EdgeRel, type GraphNode } from '../graph/vocabulary.ts';
import { tokenize } from '../question/tokenize.ts';
import type { GraphService } from '../store/graph-service.ts';
import { get, resolvePersons, type MeetingTitles } from '../store/lookups.ts';
import { rowOf, view } from '../store/rows.ts';
import { budgetFor, type RetrievalBudget } from './budget.ts';
import { describe, oneLine } from './describe.ts';
import { packEvidence } from './pack.ts';
import { rulePlan } from './plan.ts';
import { collapseNearDuplicates, diversify, diversityFor, type Ranked } from './rank.ts';
import type {
  EvidenceHop,
  EvidenceSnippet,
  RetrievalPack,
  RetrievalPlan,
  RetrievalRequest,
} from './records.ts';
import { neighbours, searchSlice } from './search.ts';
import { snippetText } from './snippet.ts';

const HOP_RELS: EdgeRel[] = ['promised', 'created', 'reminds', 'during', 'follows', 'part_of'];
const HOP_SOURCES = 3;
const HOPS_PER_SOURCE = 4;

/** The best of all slices, each node once, and how many were ranked. */
function search(service: GraphService, plan: RetrievalPlan, budget: RetrievalBudget, now: number) {
  const persons = resolvePersons(service, plan.names);
  const best = new Map<string, Ranked>();
  let scanned = 0;
  for (const slice of plan.slices) {
    const ranked = searchSlice(service, slice, { now, mine: plan.mine, persons });
    scanned += ranked.length;
    for (const candidate of ranked.slice(0, Math.max(slice.k, budget.k) * 3)) {
      const known = best.get(candidate.id);
      if (!known || candidate.score > known.score) best.set(candidate.id, candidate);
    }
  }
  const merged = [...best.values()].toSorted(
    (first, second) => second.score - first.score || second.ts - first.ts,
  );
  return { found: diversify(merged, diversityFor(plan.slices)).slice(0, budget.maxSnippets * 2), scanned };
}

function meetingOf({ id, kind, parent }: GraphNode): string | null {
  if (kind === 'meeting') return meetingIdOf(id);
  return isMeetingNodeId(parent) ? meetingIdOf(parent) : null;
}

function snippetsOf(
  service: GraphService,
  found: readonly Ranked[],
  titles: MeetingTitles,
  budget: RetrievalBudget,
  questionTokens: readonly string[],
): EvidenceSnippet[] {
  const described = found.flatMap(({ id, score }) => {
    const node = view(service, rowOf(service, id));
    const description = node && describe(service, node, titles);
    return description && (description.text.trim() || description.title.trim())
      ? [{ node, score, ...description }]
      : [];
  });
  // A run stands for what it made.
  const runs = new Set(described.filter(({ node }) => node.kind === 'run').map(({ node }) => node.id));
  const standing = described.filter(({ node }) => node.kind !== 'document' || !runs.has(node.parent ?? ''));
  return collapseNearDuplicates(standing, ({ text }) => text)
    .slice(0, budget.maxSnippets)
    .map(({ node, score, title, who, text }) => ({
      key: node.key,
      id: node.id,
      kind: node.kind,
      ts: node.ts,
      title,
      ...(who && { who }),
      text: snippetText(text || title, questionTokens, budget.snippetChars),
      meetingId: meetingOf(node),
      score: roundTo(score, 3),
      tokens: 0,
    }));
}

/** What the best snippets are linked to. */
function hopsFrom(
  service: GraphService,
  snippets: readonly EvidenceSnippet[],
  titles: MeetingTitles,
): EvidenceHop[] {
  const seen = new Set(snippets.map(({ id }) => id));
  const hops: EvidenceHop[] = [];
  for (const { id: source, key: from } of snippets.slice(0, HOP_SOURCES))
    for (const { id, rel } of neighbours(service, source, HOP_RELS, HOPS_PER_SOURCE)) {
      const [node] = seen.has(id) ? [] : get(service, [id]);
      if (!node) continue;
      seen.add(id);
      const { key, kind, ts } = node;
      hops.push({ key, id, kind, ts, rel, from, line: oneLine(service, node, titles) });
    }
  return hops;
}

export function retrieve(service: GraphService, request: RetrievalRequest): RetrievalPack {
  const start = performance.now();
  const question = asString(request.question);
  const now = isFiniteNumber(request.now) ? request.now : Date.now();
  const plan = request.plan ?? rulePlan(question, new Date(now), request.hard);
  const budget = budgetFor(request.hard ?? plan.hard, request.budget);
  const titles: MeetingTitles = new Map();

  const { found, scanned } = search(service, plan, budget, now);
  const snippets = snippetsOf(service, found, titles, budget, tokenize(question));
  const hops = plan.hops > 0 ? hopsFrom(service, snippets, titles) : [];
  const packed = packEvidence(snippets, hops, budget);
  return { plan, ...packed, budget: budget.tokens, scanned, ms: performance.now() - start };
}
