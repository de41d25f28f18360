// Whom a task reaches in another service. A task whose owner is not known there waits until the user says.
import { type Said, said } from '../../../../shared/language/said.ts';
import type { Person, TaskDestination } from '../../../../shared/meetings/records.ts';
import type { WrapTask } from '../../../../shared/meetings/wrap.ts';
import { listPeople, savePerson } from '../store/people.ts';

export type HandleKind = keyof Person['handles'];
export const HANDLE_KINDS: readonly HandleKind[] = ['linear', 'notion', 'email', 'slack'];

export const DESTINATION_NAMES: Readonly<Record<TaskDestination, string>> = {
  notion: 'Notion',
  linear: 'Linear',
  gmail: 'Gmail',
  calendar: 'Google Calendar',
  none: 'anywhere',
};

const HANDLE_FOR: Partial<Record<TaskDestination, HandleKind>> = {
  linear: 'linear',
  notion: 'notion',
  gmail: 'email',
};

function blockedBy(
  { mine, destination, ownerPersonId, ownerName }: WrapTask,
  people: readonly Person[],
): Said | null {
  const needed = HANDLE_FOR[destination];
  if (mine || !needed) return null;
  const service = DESTINATION_NAMES[destination];
  const person = people.find(({ id }) => id === ownerPersonId);
  const names = { name: ownerName, service };
  if (!person) return said('Who is {name} in {service}?', names);
  return person.handles[needed]?.trim() ? null : said('Pick who {name} is in {service}', names);
}

export function checkHandles(tasks: readonly WrapTask[], people = listPeople()): WrapTask[] {
  return tasks.map((task) => ({ ...task, blocked: blockedBy(task, people) }));
}

/** Null without such a person. */
export function setHandle(personId: string, kind: HandleKind, value: string): Person | null {
  const person = listPeople().find(({ id }) => id === personId);
  if (!person) return null;
  const changed = {
    ...person,
    handles: { ...person.handles, [kind]: value.trim() },
    updatedAt: new Date().toISOString(),
  };
  savePerson(changed);
  return changed;
}
