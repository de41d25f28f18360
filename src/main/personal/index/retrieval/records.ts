// What is asked of the index, and what it finds.
import type { EdgeRel, NodeKind } from '../graph/vocabulary.ts';

/** One search. */
export interface RetrievalSlice {
  kinds: NodeKind[];
  /** Without words, the newest are found. */
  query: string;
  from: number | null;
  to: number | null;
  /** Only what was written in that program. */
  app: string | null;
  /** Only that meeting, and what belongs to it. */
  meeting: string | null;
  /** How many results it wants. */
  k: number;
}

export interface RetrievalPlan {
  slices: RetrievalSlice[];
  /** Above 0, links are followed from the best results. */
  hops: number;
  /** It needs the larger budget. */
  hard: boolean;
  /** What may be the name of a person. */
  names: string[];
  /** It asks about the user's own words. */
  mine: boolean;
}

export interface RetrievalRequest {
  question: string;
  now?: number;
  plan?: RetrievalPlan;
  hard?: boolean;
  /** In tokens. */
  budget?: number;
}

export interface EvidenceSnippet {
  /** By which an answer cites it. */
  key: string;
  id: string;
  kind: NodeKind;
  ts: number;
  title: string;
  who?: string;
  text: string;
  meetingId: string | null;
  score: number;
  tokens: number;
}

/** A node that was reached over a link. */
export interface EvidenceHop {
  key: string;
  id: string;
  kind: NodeKind;
  ts: number;
  rel: EdgeRel;
  /** The key of the snippet that the link starts from. */
  from: string;
  line: string;
}

export interface RetrievalPack {
  plan: RetrievalPlan;
  snippets: EvidenceSnippet[];
  hops: EvidenceHop[];
  /** All of it as one text for a model. */
  pack: string;
  packTokens: number;
  budget: number;
  keys: string[];
  /** How many candidates were ranked. */
  scanned: number;
  ms: number;
}
