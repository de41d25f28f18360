// The person on the roster that a name stands for.
import { isSameName, nameKey } from '../../../../shared/language/names.ts';
import { partsOfName } from '../../../../shared/language/person-name.ts';
import type { RosterPerson } from '../../../../shared/meetings/view.ts';

const wordsOf = (name: string) => partsOfName(nameKey(name));

/** "Omar" and "Omar H." may be Omar Hassan. "Omar Ali" is somebody else. */
function mayBeSame(name: string, other: string): boolean {
  const [[first, ...more], [otherFirst, ...others]] = [wordsOf(name), wordsOf(other)];
  if (!first || first !== otherFirst) return false;
  if (more.length === 0 || others.length === 0) return true;
  return more.some((word) => others.some((known) => known.startsWith(word) || word.startsWith(known)));
}

/** A first name alone counts only when one person has it. */
export function matchRoster(name: string, roster: readonly RosterPerson[]): RosterPerson | null {
  const wanted = name.trim();
  if (!wanted) return null;
  const having = (fits: (candidate: string) => boolean) =>
    roster.filter((person) => [person.name, ...person.aliases].some(fits));
  const same =
    having((candidate) => candidate === wanted)[0] ?? having((candidate) => isSameName(candidate, wanted))[0];
  if (same) return same;
  const namesakes = having((candidate) => mayBeSame(wanted, candidate));
  return namesakes.length === 1 ? (namesakes[0] ?? null) : null;
}
