// "meet.json": a line for each meeting, and the people, phrases and rules that outlast them. A damaged file is set aside.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import {
  type GlossaryEntry,
  type Meeting,
  type MeetingRule,
  normaliseGlossaryEntry,
  normaliseList,
  normaliseMeeting,
  normalisePerson,
  normaliseRule,
  type Person,
} from '../../../../shared/meetings/records.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { readAgain } from '../rules/parse-rule.ts';
import { INDEX_FILE } from './paths.ts';

export interface MeetIndex {
  meetings: Meeting[];
  people: Person[];
  glossary: GlossaryEntry[];
  rules: MeetingRule[];
}

function cleanIndex(stored: unknown): MeetIndex {
  const { meetings, people, glossary, rules } = asRecord(stored);
  return {
    meetings: normaliseList(meetings, normaliseMeeting, 'meeting'),
    people: normaliseList(people, normalisePerson, 'person'),
    glossary: normaliseList(glossary, normaliseGlossaryEntry, 'phrase'),
    rules: normaliseList(rules, normaliseRule, 'rule').map(readAgain),
  };
}

const kept = new KeptState(INDEX_FILE, cleanIndex, { indent: 2 });

export function readIndex(): MeetIndex {
  return kept.current;
}

type IndexChange = (index: MeetIndex) => Partial<MeetIndex>;

const noted = new Emitter();

/** A meeting was stored, changed or deleted. */
export const onMeetingsChanged = noted.on;

/** Answers what the index holds from now on. Throws when it could not be saved. */
export function changeIndex(change: IndexChange): MeetIndex {
  return kept.change((index) => ({ ...index, ...change(index) }));
}

/** For what holds at once, whether the index can be written now or not. False when that is still to come. */
export function noteInIndex(change: IndexChange): boolean {
  const isWritten = kept.note((index) => ({ ...index, ...change(index) }));
  noted.emit();
  return isWritten;
}

export function withRow<Row extends { id: string }>(rows: readonly Row[], row: Row): Row[] {
  return rows.some(({ id }) => id === row.id)
    ? rows.map((old) => (old.id === row.id ? row : old))
    : [...rows, row];
}

export function withoutRow<Row extends { id: string }>(rows: readonly Row[], id: string): Row[] {
  return rows.filter((row) => row.id !== id);
}
