// Orders what a search found, and thins it out. Pure: no node is opened here.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { wordJaccard } from '../graph/overlap.ts';
import { isMeetingNodeId, localDay, NODE_FLAGS, type NodeKind } from '../graph/vocabulary.ts';
import { tokenize } from '../question/tokenize.ts';
import type { RetrievalSlice } from './records.ts';

/** A node that was found, before it is opened. */
export interface RetrievalCandidate {
  rowid: number;
  id: string;
  kind: NodeKind;
  day: number;
  parent: string | null;
  /** Equal for equal content. */
  hash: string;
  flags: number;
  /** How well its words match, 0 without a match by words. */
  bm: number;
  ts: number;
  /** Whether a person whom the question names said it, is mentioned in it, or was there. */
  direct: boolean;
  mentioned: boolean;
  attendedBy: boolean;
}

export type Ranked = RetrievalCandidate & { score: number };

interface RankOptions {
  now: number;
  /** The candidates were found by words. */
  hasQuery: boolean;
  /** The question is about the user's own words. */
  mine?: boolean;
}

const HALF_FORGOTTEN_DAYS = 60;
/** What recency counts beside a match of words. Without one it is everything. */
const RECENCY_BESIDE_WORDS = 0.3;
const OWN_WORDS = 0.1;

/** 1 for now, a half for 60 days ago. */
function recency(ts: number, now: number): number {
  return 1 / (1 + Math.max(0, now - ts) / DAY_MS / HALF_FORGOTTEN_DAYS);
}

function personScore({ direct, mentioned, attendedBy }: RetrievalCandidate): number {
  if (direct) return 0.5;
  if (mentioned) return 0.25;
  return attendedBy ? 0.15 : 0;
}

function isOwn({ kind, flags }: RetrievalCandidate): boolean {
  return kind === 'dictation' || (flags & NODE_FLAGS.mine) !== 0;
}

export function rerank(
  candidates: readonly RetrievalCandidate[],
  { now, hasQuery, mine = false }: RankOptions,
): Ranked[] {
  const best = candidates.reduce((highest, { bm }) => Math.max(highest, bm), 0) || 1;
  return candidates
    .map((candidate) => {
      const fresh = recency(candidate.ts, now);
      const score =
        (hasQuery ? candidate.bm / best + fresh * RECENCY_BESIDE_WORDS : fresh) +
        personScore(candidate) +
        (mine && isOwn(candidate) ? OWN_WORDS : 0);
      return { ...candidate, score };
    })
    .toSorted(
      (first, second) => second.score - first.score || second.ts - first.ts || second.rowid - first.rowid,
    );
}

/** Of one meeting, and of one day's dictations. */
const DIVERSITY = { perMeeting: 3, perDayDictation: 2 };

/** What was asked for by itself, one meeting or one day's dictations, is not held back. */
export function diversityFor(slices: readonly RetrievalSlice[]): typeof DIVERSITY {
  return {
    perMeeting: slices.every(({ meeting }) => meeting) ? Infinity : DIVERSITY.perMeeting,
    perDayDictation: slices.every(isDayOfDictations) ? Infinity : DIVERSITY.perDayDictation,
  };
}

function isDayOfDictations({ kinds, from, to }: RetrievalSlice): boolean {
  const isOneDay = from !== null && to !== null && localDay(from) === localDay(to);
  return isOneDay && kinds.every((kind) => kind === 'dictation');
}

/** Keeps the talk of one meeting or one busy day from taking every place. What was promised there is each a matter of its own. */
export function diversify<Item extends RetrievalCandidate>(
  candidates: readonly Item[],
  limits: typeof DIVERSITY,
): Item[] {
  const hashes = new Set<string>();
  const taken = new Map<string, number>();

  function hasRoom(group: string | null, limit: number): boolean {
    return group === null || (taken.get(group) ?? 0) < limit;
  }

  return candidates.filter(({ id, kind, parent, day, hash }) => {
    const meeting =
      kind === 'meeting' ? id : kind !== 'commitment' && isMeetingNodeId(parent) ? parent : null;
    const dictationDay = kind === 'dictation' ? `day ${day}` : null;
    if (
      hashes.has(hash) ||
      !hasRoom(meeting, limits.perMeeting) ||
      !hasRoom(dictationDay, limits.perDayDictation)
    )
      return false;
    hashes.add(hash);
    for (const group of [meeting, dictationDay]) if (group) taken.set(group, (taken.get(group) ?? 0) + 1);
    return true;
  });
}

const NEAR_DUPLICATE = 0.8;
/** Shorter texts are alike by chance. */
const MIN_TOKENS = 3;

const figuresIn = (text: string) => text.match(/\p{N}+/gu)?.join(' ') ?? '';

/** Keeps the first of the items that say nearly the same. "Slept 6 hours" and "slept 7 hours" do not. */
export function collapseNearDuplicates<Item>(items: readonly Item[], textOf: (item: Item) => string): Item[] {
  const kept: { tokens: Set<string>; figures: string }[] = [];
  return items.filter((item) => {
    const text = textOf(item);
    const tokens = new Set(tokenize(text));
    const figures = figuresIn(text);
    if (tokens.size < MIN_TOKENS) return true;
    if (
      kept.some((other) => other.figures === figures && wordJaccard(tokens, other.tokens) >= NEAR_DUPLICATE)
    )
      return false;
    kept.push({ tokens, figures });
    return true;
  });
}
