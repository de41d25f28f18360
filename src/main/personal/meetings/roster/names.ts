// From names to a roster: who is known, who is known perhaps, and who is new.
import { nameKey, nameWords } from '../../../../shared/language/names.ts';
import type { Person } from '../../../../shared/meetings/records.ts';
import type { MeetPlatform, RosterPerson } from '../../../../shared/meetings/view.ts';
import { acceptName } from './not-names.ts';

/** The same person. */
const CONFIDENT_MATCH = 0.99;
/** Worth a guess. */
const PLAUSIBLE_MATCH = 0.45;

interface PersonMatch {
  person: Person | null;
  source: 'memory' | 'guess' | 'new';
  confidence: number;
  note: string;
}

export interface SelfInMeeting {
  selfName: string;
  /** What else the user is called, in the call or elsewhere. */
  otherNames?: readonly string[];
  selfRole: string | null;
  platform: MeetPlatform;
}

const NOBODY: PersonMatch = {
  person: null,
  source: 'new',
  confidence: 0,
  note: 'Name from the call, role unknown',
};

/** The share of words that two names have in common. */
function nameSimilarity(first: string, second: string): number {
  const [one, other] = [nameWords(first), nameWords(second)];
  if (one.length === 0 || other.length === 0) return 0;
  if (one.join(' ') === other.join(' ')) return 1;
  return one.filter((word) => other.includes(word)).length / Math.max(one.length, other.length);
}

function matchPerson(name: string, people: readonly Person[]): PersonMatch {
  let [best, score]: [Person | null, number] = [null, 0];
  for (const person of people) {
    const likeness = Math.max(...person.names.map((known) => nameSimilarity(name, known)));
    if (likeness >= PLAUSIBLE_MATCH && likeness > score) [best, score] = [person, likeness];
  }
  if (!best) return NOBODY;
  if (score >= CONFIDENT_MATCH && best.confirmedByUser)
    return { person: best, source: 'memory', confidence: 1, note: best.role ?? best.company ?? '' };
  const note = [best.role, best.lastSeenMeetingId && 'from an earlier call'].filter(Boolean).join(', ');
  return { person: best, source: 'guess', confidence: score, note };
}

interface ReadName extends PersonMatch {
  name: string;
}

function lacksAWordOf(name: string, other: string): boolean {
  const words = nameWords(name);
  return nameWords(other).some((word) => !words.includes(word));
}

/** "Dana Smith" and "Dana Lee" are two people, even when the only Dana that is known is alike to both. */
function withoutRivals(read: readonly ReadName[]): ReadName[] {
  return read.map((entry, at) => {
    const rivalled = read.some(
      (rival, rivalAt) =>
        rival.person === entry.person &&
        (rival.confidence > entry.confidence || (rival.confidence === entry.confidence && rivalAt < at)) &&
        lacksAWordOf(entry.name, rival.name) &&
        lacksAWordOf(rival.name, entry.name),
    );
    return entry.source === 'guess' && rivalled ? { name: entry.name, ...NOBODY } : entry;
  });
}

function rosterEntry({ name, person, source, confidence, note }: ReadName): RosterPerson {
  return {
    personId: person?.id ?? null,
    name: person?.names[0] ?? name,
    role: person?.role ?? null,
    source,
    note,
    confidence,
    aliases: [...new Set([name, ...(person?.names ?? [])])],
  };
}

/** The user first, then everybody else in the order of their names. */
export function buildRoster(
  names: readonly string[],
  { selfName, otherNames = [], selfRole, platform }: SelfInMeeting,
  people: readonly Person[],
): RosterPerson[] {
  const own = [selfName, ...otherNames];
  const read = names
    .map((name) => acceptName(name, platform))
    .filter((name) => name && !own.some((known) => nameSimilarity(name, known) >= CONFIDENT_MATCH))
    .map((name) => ({ name, ...matchPerson(name, people) }));

  const others = new Map<string, RosterPerson>();
  for (const person of withoutRivals(read).map(rosterEntry)) {
    const key = person.personId ?? nameKey(person.name);
    const known = others.get(key);
    if (known) known.aliases = [...new Set([...known.aliases, ...person.aliases])];
    else others.set(key, person);
  }
  const self: RosterPerson = {
    personId: 'self',
    name: selfName || 'You',
    role: selfRole,
    source: 'mic',
    note: '',
    confidence: 1,
    aliases: [...new Set(otherNames)],
  };
  return [self, ...others.values()];
}
