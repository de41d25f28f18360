// Everybody whom the user has met: the people that are known, and names that stand only in lists of participants.
import { nameKey } from '../../../../shared/language/names.ts';
import type { PeopleEntry } from '../../../../shared/meetings/people.ts';
import type { Meeting, Person } from '../../../../shared/meetings/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

interface PeopleNote {
  id: string;
  title: string;
  text: string;
  createdAt: string;
  archived: boolean;
  links: readonly { kind: string; id: string }[];
}

/** Where the pages of people are read from. */
export interface PeopleSources {
  people(): readonly Person[];
  /** The newest first. */
  meetings(): readonly Meeting[];
  wrap(meetingId: string): Wrap | null;
  notes(): readonly PeopleNote[];
  memory?(query: string): Promise<readonly string[]> | readonly string[];
  /** The user's name in meetings; may be empty. */
  selfName: string;
}

const NOBODY = /^(?:(?:speaker|voice|participant|guest|unknown)(?: *\d+)?|you|me|انت|انا)$/;

/** Names that stand for nobody in particular, and the user's own. */
export function isPlaceholderName(name: string, selfName = ''): boolean {
  const key = nameKey(name);
  return !key || NOBODY.test(key) || key === nameKey(selfName);
}

/** 0 for a date that cannot be read. */
export function timeOf(date: string | null | undefined): number {
  return Date.parse(date ?? '') || 0;
}

type Presence = Pick<PeopleEntry, 'meetingCount' | 'lastSeen'>;

/** How often whoever has one of these names was met, and when last. */
function presenceIn(
  attendance: ReadonlyMap<string, ReadonlySet<Meeting>>,
  keys: readonly string[],
): Presence {
  const attended = new Set(keys.flatMap((key) => [...(attendance.get(key) ?? [])]));
  let last: Meeting | null = null;
  for (const meeting of attended)
    if (!last || timeOf(meeting.startedAt) > timeOf(last.startedAt)) last = meeting;
  return { meetingCount: attended.size, lastSeen: last?.startedAt ?? null };
}

/** Whoever was met last comes first. */
export function listPeopleEntries({ people, meetings, selfName }: PeopleSources): PeopleEntry[] {
  /** By the name's key, how it is written first and where it was met. Each writing is normalised once. */
  const keyOf = new Map<string, string>();
  const attendance = new Map<string, Set<Meeting>>();
  for (const meeting of meetings()) {
    for (const name of meeting.participantNames) {
      const key = keyOf.get(name) ?? nameKey(name);
      keyOf.set(name, key);
      attendance.set(key, (attendance.get(key) ?? new Set()).add(meeting));
    }
  }
  const known = new Set<string>();
  const entries: PeopleEntry[] = [];
  for (const { id, names, role } of people()) {
    const own = names.filter((name) => !isPlaceholderName(name, selfName));
    const [name] = own;
    if (name === undefined) continue;
    const keys = own.map(nameKey);
    for (const key of keys) known.add(key);
    entries.push({ key: id, name, personId: id, role, ...presenceIn(attendance, keys) });
  }
  for (const [name, key] of keyOf) {
    if (known.has(key) || isPlaceholderName(name, selfName)) continue;
    known.add(key);
    entries.push({
      key: `name:${key}`,
      name: name.trim(),
      personId: null,
      role: null,
      ...presenceIn(attendance, [key]),
    });
  }
  return entries.sort(
    (one, other) =>
      timeOf(other.lastSeen) - timeOf(one.lastSeen) ||
      other.meetingCount - one.meetingCount ||
      one.name.localeCompare(other.name),
  );
}
