// What the links are worked out from, read from the nodes once and kept until they change.
import { asStrings, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { indexTextFor } from '../graph/index-text.ts';
import type { GraphNode, NodeKind } from '../graph/vocabulary.ts';
import { tokenize } from '../question/tokenize.ts';
import type { GraphService } from '../store/graph-service.ts';
import { view } from '../store/rows.ts';
import type { MeetingWindow, PersonFinder } from './records.ts';
import { DURING_LEAD_MS, DURING_TAIL_MS, LONGEST_MEETING_MS, personFinder } from './rules.ts';

const MAX_MEETING_ROWS = 3000;
const MAX_MEETINGS_WITH_WORDS = 64;

function nodesOfKind(service: GraphService, kind: NodeKind): GraphNode[] {
  const rows = service.stmt('SELECT * FROM node WHERE kind = ? ORDER BY rowid').all(kind);
  return rows.map((row) => view(service, row)).filter((node) => node !== null);
}

/** A meeting without an end is one moment long. */
export function windowOf(id: string, start: number, end: unknown): MeetingWindow {
  return { id, start, end: isFiniteNumber(end) ? Math.max(start, end) : start };
}

export function meetingWindows(service: GraphService): MeetingWindow[] {
  return (service.links.windows ??= nodesOfKind(service, 'meeting')
    .filter(({ body }) => isFiniteNumber(body.ts))
    .map(({ id, ts, body }) => windowOf(id, ts, body.endMs))
    .toSorted((first, second) => first.start - second.start));
}

/** The meetings that can have gone on at that time, latest first. */
export function windowsAround(service: GraphService, ms: number): MeetingWindow[] {
  const windows = meetingWindows(service);
  let [low, high] = [0, windows.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((windows[middle]?.start ?? 0) <= ms + DURING_LEAD_MS) low = middle + 1;
    else high = middle;
  }
  const earliest = ms - LONGEST_MEETING_MS - DURING_TAIL_MS;
  const first = windows.findLastIndex(({ start }, at) => at < low && start < earliest) + 1;
  return windows.slice(first, low).toReversed();
}

export function knownPeople(service: GraphService): PersonFinder {
  return (service.links.people ??= personFinder(
    nodesOfKind(service, 'person').map(({ id, body }) => ({
      id,
      names: asStrings(body.names),
      confirmed: body.confirmed === true,
    })),
  ));
}

/** Of the meeting itself and of everything said in it. */
export function wordsOfMeeting(service: GraphService, meetingNodeId: string): Set<string> {
  const { meetingWords } = service.links;
  const known = meetingWords.get(meetingNodeId);
  if (known) return known;
  const rows = service
    .stmt(
      `SELECT * FROM node WHERE id = ?1 OR (parent = ?1 AND kind = 'utterance') LIMIT ${MAX_MEETING_ROWS}`,
    )
    .all(meetingNodeId);
  const words = new Set<string>();
  for (const row of rows) {
    const node = view(service, row);
    if (node) for (const token of tokenize(indexTextFor(node.kind, node.body))) words.add(token);
  }
  if (meetingWords.size > MAX_MEETINGS_WITH_WORDS) meetingWords.clear();
  meetingWords.set(meetingNodeId, words);
  return words;
}

/** After a node of that kind was stored or deleted. */
export function forgetKnown({ links }: GraphService, kind: unknown, id: string): void {
  if (kind === 'meeting') {
    links.windows = null;
    links.meetingWords.delete(id);
  }
  if (kind === 'person') links.people = null;
}
