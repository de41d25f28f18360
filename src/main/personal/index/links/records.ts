// What links are worked out from.
import type { NamedPerson } from '../question/named-people.ts';

/** When a meeting went on, in ms. */
export interface MeetingWindow {
  id: string;
  start: number;
  end: number;
}

/** Finds the people whom a text names, among those whom the user has confirmed. */
export type PersonFinder = (text: string) => (NamedPerson & { person: string })[];

/** Worked out from the nodes when it is first needed, and forgotten when they change. */
export interface LinkCache {
  /** By their start. */
  windows: MeetingWindow[] | null;
  people: PersonFinder | null;
  /** The words of a meeting and its transcript, by the meeting's node id. */
  meetingWords: Map<string, Set<string>>;
}

export function emptyLinkCache(): LinkCache {
  return { windows: null, people: null, meetingWords: new Map() };
}
