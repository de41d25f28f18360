// The people, phrases and rules of the meeting store. They are written whatever the privacy switch says.
import type { GlossaryEntry, MeetingRule, Person } from '../../../../shared/meetings/records.ts';
import { changeIndex, readIndex, withoutRow, withRow } from './meet-index.ts';

export function listPeople(): Person[] {
  return readIndex().people;
}

/** Takes the place of the person with the same id. */
export function savePerson(person: Person): Person[] {
  return changeIndex(({ people }) => ({ people: withRow(people, person) })).people;
}

export function deletePerson(personId: string): Person[] {
  return changeIndex(({ people }) => ({ people: withoutRow(people, personId) })).people;
}

export function listGlossary(): GlossaryEntry[] {
  return readIndex().glossary;
}

/** A phrase has one meaning: the last that it was given. */
export function saveGlossary(entry: GlossaryEntry): GlossaryEntry[] {
  const phrase = entry.phrase.trim().toLowerCase();
  return changeIndex(({ glossary }) => ({
    glossary: [...glossary.filter((known) => known.phrase !== phrase), { ...entry, phrase }],
  })).glossary;
}

export function deleteGlossary(entryId: string): GlossaryEntry[] {
  return changeIndex(({ glossary }) => ({ glossary: withoutRow(glossary, entryId) })).glossary;
}

export function listRules(): MeetingRule[] {
  return readIndex().rules;
}

export function saveRule(rule: MeetingRule): MeetingRule[] {
  return changeIndex(({ rules }) => ({ rules: withRow(rules, rule) })).rules;
}

export function deleteRule(ruleId: string): MeetingRule[] {
  return changeIndex(({ rules }) => ({ rules: withoutRow(rules, ruleId) })).rules;
}
