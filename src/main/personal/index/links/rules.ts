// When the index links two nodes although no source says so. Pure, so that each rule can be tested.
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { GraphEdge, NodeKind } from '../graph/vocabulary.ts';
import { nameFinder } from '../question/named-people.ts';
import type { MeetingWindow, PersonFinder } from './records.ts';

/** What is done at a time, and so can belong to the meeting that went on then. */
export const TIME_LINKED_KINDS: readonly NodeKind[] = ['dictation', 'run', 'note'];

/** So long before its start and after its end, something still belongs to a meeting. */
export const DURING_LEAD_MS = 2 * MINUTE_MS;
export const DURING_TAIL_MS = 10 * MINUTE_MS;
/** An older start is not looked at, whatever its end says. */
export const LONGEST_MEETING_MS = 12 * HOUR_MS;

/** So long after a meeting something can follow up on it, when it shares so many words. */
export const FOLLOW_UP_WINDOW_MS = 3 * DAY_MS;
export const FOLLOW_UP_SHARED_WORDS = 2;

/** So far back a run is compared with what was promised, and so alike the two must be. */
export const COMMITMENT_WINDOW_MS = 7 * DAY_MS;
export const COMMITMENT_JACCARD = 0.4;

function duringConfidence(ms: number, { start, end }: MeetingWindow): number {
  if (!isFiniteNumber(ms) || ms < start - DURING_LEAD_MS || ms > end + DURING_TAIL_MS) return 0;
  return ms <= end ? 0.9 : 0.6;
}

/** The meeting owns the link, and so replaces it when its times change. */
export function duringLinks(id: string, ms: number, windows: readonly MeetingWindow[]): GraphEdge[] {
  return windows
    .filter((window) => window.id !== id && duringConfidence(ms, window) > 0)
    .map((window) => ({
      a: id,
      rel: 'during',
      b: window.id,
      conf: duringConfidence(ms, window),
      via: 'link:window',
      own: window.id,
      ts: ms,
    }));
}

export interface KnownPerson {
  id: string;
  names: string[];
  /** By the user. */
  confirmed: boolean;
}

/** A name that several have stands for the first. */
export function personFinder(people: readonly KnownPerson[]): PersonFinder {
  const bearers = new Map<string, string>();
  for (const { id, names } of people.filter(({ confirmed }) => confirmed))
    for (const name of names) if (name && !bearers.has(name)) bearers.set(name, id);
  const find = nameFinder([...bearers.keys()]);
  return (text) => find(text).map((found) => ({ ...found, person: bearers.get(found.name) ?? '' }));
}

export function mentionLinks(id: string, text: string, findPeople: PersonFinder): GraphEdge[] {
  const confidence = new Map<string, number>();
  for (const { person, inFull } of findPeople(text))
    if (person !== id) confidence.set(person, Math.max(confidence.get(person) ?? 0, inFull ? 0.8 : 0.6));
  return [...confidence].map(([person, conf]) => ({
    a: id,
    rel: 'mentions',
    b: person,
    conf,
    via: 'link:name',
  }));
}
