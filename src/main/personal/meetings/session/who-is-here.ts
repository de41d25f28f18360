// What the user says of who is in the call.
import type { Person } from '../../../../shared/meetings/records.ts';
import type { MeetView, RosterPerson } from '../../../../shared/meetings/view.ts';
import { newPerson, rememberRoster } from '../roster/remember.ts';
import { savePerson } from '../store/people.ts';
import { meetState, meetView, publishView, updateState } from './state.ts';

export function confirmRoster(roster: readonly RosterPerson[]): MeetView {
  const { live } = meetState();
  if (live) {
    live.roster = rememberRoster(roster, live.id);
    live.rosterConfirmed = true;
    updateState({ askingWhosHere: false });
  }
  return meetView();
}

export function dismissWhosHere(): MeetView {
  updateState({ askingWhosHere: false });
  return meetView();
}

/** `shownName` is the name as the roster has it, `realName` the one that the user gave. */
export function namePerson(shownName: string, realName: string, role: string): Person {
  const { live } = meetState();
  const names = [realName, shownName].map((name) => name.trim()).filter(Boolean);
  const person = newPerson(names, role.trim() || null, live?.id ?? null);
  savePerson(person);
  if (!live) return person;

  const known: Omit<RosterPerson, 'aliases'> = {
    personId: person.id,
    name: person.names[0] ?? '',
    role: person.role,
    source: 'memory',
    note: person.role ?? '',
    confidence: 1,
  };
  const isMeant = ({ name, aliases }: RosterPerson) => name === shownName || aliases.includes(shownName);
  if (live.roster.some(isMeant)) {
    live.roster = live.roster.map((entry) => (isMeant(entry) ? { ...entry, ...known } : entry));
  } else {
    live.roster = [...live.roster, { ...known, aliases: person.names }];
    live.rosterAdmitted = false;
  }
  publishView();
  return person;
}
