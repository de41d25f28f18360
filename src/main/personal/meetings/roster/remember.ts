// Whoever the user confirms is known from then on.
import { randomUUID } from 'node:crypto';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';
import { listPeople, savePerson } from '../store/people.ts';

function distinct(names: readonly string[]): string[] {
  return [...new Set(names)];
}

/** A person as they enter the store, by the user's word. */
export function newPerson(
  names: readonly string[],
  role: string | null,
  meetingId: string | null,
  now = new Date().toISOString(),
): Person {
  return {
    id: randomUUID(),
    names: distinct(names),
    role,
    company: null,
    handles: {},
    confirmedByUser: true,
    lastSeenMeetingId: meetingId,
    createdAt: now,
    updatedAt: now,
  };
}

/** Answers the roster with everybody known. */
export function rememberRoster(roster: readonly RosterPerson[], meetingId: string): RosterPerson[] {
  const now = new Date().toISOString();
  return roster.map((entry) => {
    if (entry.source === 'mic') return entry;
    const { name, aliases, role } = entry;
    const known = listPeople().find(({ id }) => id === entry.personId);
    const person: Person = known
      ? {
          ...known,
          names: distinct([name, ...known.names, ...aliases]),
          role: role ?? known.role,
          confirmedByUser: true,
          lastSeenMeetingId: meetingId,
          updatedAt: now,
        }
      : newPerson([name, ...aliases], role, meetingId, now);
    savePerson(person);
    return { ...entry, personId: person.id, source: 'memory', confidence: 1, note: person.role ?? '' };
  });
}
