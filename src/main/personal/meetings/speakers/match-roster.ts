// The person on the roster that a name stands for.
import type { RosterPerson } from '../../../../shared/meetings/view.ts';

function firstWord(name: string): string {
  return name.toLowerCase().split(/[\s._-]+/, 1)[0] ?? '';
}

/** A first name alone counts only when one person has it. */
export function matchRoster(name: string, roster: readonly RosterPerson[]): RosterPerson | null {
  const wanted = name.trim();
  if (!wanted) return null;
  const having = (fits: (candidate: string) => boolean) =>
    roster.filter((person) => [person.name, ...person.aliases].some(fits));
  const same =
    having((candidate) => candidate === wanted)[0] ??
    having((candidate) => candidate.toLowerCase() === wanted.toLowerCase())[0];
  if (same) return same;
  const first = firstWord(wanted);
  const namesakes = first ? having((candidate) => firstWord(candidate) === first) : [];
  return namesakes.length === 1 ? (namesakes[0] ?? null) : null;
}
