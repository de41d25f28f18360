// What the index is made of: nodes for the things that the user said, did, wrote or met, and the edges between them.
import { asString, isFiniteNumber, isOneOf, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { clock as meetingClock } from '../../../../shared/meetings/display.ts';

const NODE_KINDS = [
  'person',
  'meeting',
  /** One stretch of a meeting's transcript. */
  'utterance',
  /** Somebody's part in a meeting. */
  'attendance',
  'note',
  'dictation',
  'run',
  /** A file that was read, or what a run made. */
  'document',
  'reminder',
  /** A task that was taken on in a meeting. */
  'commitment',
  'memory',
  /** The program that a dictation was spoken into. */
  'context',
  /** A summary of a period. Nothing makes these yet. */
  'rollup',
] as const;
export type NodeKind = (typeof NODE_KINDS)[number];

/** What a search without kinds looks through. The others are ends of edges. */
export const CONTENT_KINDS = [
  'meeting',
  'utterance',
  'note',
  'dictation',
  'run',
  'document',
  'reminder',
  'commitment',
  'memory',
  'rollup',
] as const satisfies NodeKind[];

const EDGE_RELS = [
  'attended',
  'said',
  'part_of',
  'during',
  'in_context',
  'created',
  'mentions',
  'promised',
  'reminds',
  'follows',
  'about',
] as const;
export type EdgeRel = (typeof EDGE_RELS)[number];

/** Edges that are less certain are stored, and never followed. */
export const MIN_WALK_CONFIDENCE = 0.5;

export const NODE_FLAGS = { archived: 1, pinned: 2, mine: 4, uploaded: 16 } as const;

/**
 * A node as it is handed to the index.
 *
 * Its id may be a blind reference, "@prefix:text", whose text is stored only as a keyed hash. Everything that names the
 * same reference reaches the same node.
 */
export interface GraphNodeEntry {
  id: string;
  kind: NodeKind;
  ts: number;
  parent?: string | null;
  src: string;
  /** By which the source tells whether its record has changed since. */
  srcRev?: string | null;
  flags?: number;
  body: UnknownRecord;
}

export interface GraphEdge {
  a: string;
  rel: EdgeRel;
  b: string;
  /** From 0 to 1, which is meant when it is missing. */
  conf?: number;
  /** How the edge came about. */
  via?: string;
  /** The node with which the edge is replaced and deleted; `a` unless it is named. */
  own?: string;
  ts?: number;
}

/** A name or an address by which a person is found. */
export interface EntityKeyEntry {
  key: string;
  person: string;
}

export interface GraphBatch {
  nodes?: GraphNodeEntry[];
  edges?: GraphEdge[];
  entityKeys?: EntityKeyEntry[];
  /** The nodes that come with all their children: those that the index has of the same source besides are deleted. */
  whole?: string[];
}

/** A node as the index hands it back. */
export interface GraphNode {
  id: string;
  /** By which an answer cites it. */
  key: string;
  kind: NodeKind;
  ts: number;
  parent: string | null;
  src: string;
  flags: number;
  body: UnknownRecord;
}

export function isNodeKind(value: unknown): value is NodeKind {
  return isOneOf(value, NODE_KINDS);
}

export function isEdgeRel(value: unknown): value is EdgeRel {
  return isOneOf(value, EDGE_RELS);
}

/** The local calendar day, counted from 1 January 1970. */
export function localDay(ms: number): number {
  return Math.floor((ms - new Date(ms).getTimezoneOffset() * MINUTE_MS) / DAY_MS);
}

const MEETING_PREFIX = 'mtg:';

export function meetingNodeId(meetingId: string): string {
  return MEETING_PREFIX + meetingId;
}

export function isMeetingNodeId(id: string | null): id is string {
  return id?.startsWith(MEETING_PREFIX) ?? false;
}

export function meetingIdOf(nodeId: string): string {
  return isMeetingNodeId(nodeId) ? nodeId.slice(MEETING_PREFIX.length) : nodeId;
}

/** An utterance is cited by its place in the meeting, "mtg_x@07:42". */
export function citationKey({ id, kind, body }: Pick<GraphNode, 'id' | 'kind' | 'body'>): string {
  const meetingId = asString(body.meetingId);
  if (kind === 'utterance' && meetingId && isFiniteNumber(body.offsetMs))
    return `${meetingId}@${meetingClock(body.offsetMs)}`;
  return kind === 'meeting' ? meetingIdOf(id) : id;
}

export function dictationNodeId(id: string): string {
  return `dict:${id}`;
}
