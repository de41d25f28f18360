// What a model proposes to change in the memory after a run, and the fixed rules that decide what is written.
import {
  asRecord,
  asStrings,
  asTrimmed,
  isRecord,
  asList,
  parseJson,
} from '../../../../shared/basics/records.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { filterLearned, isSameSubject, mayLearn, subjectWords } from '../facts/policy.ts';
import type { MemoryEditOp } from '../sections/edit.ts';
import { classify } from '../text/classify.ts';

const MAX_ADDS = 3;
const MAX_UPDATES = 3;
const MAX_REMOVALS = 2;

export interface MemoryChanges {
  add: string[];
  update: { old: string; new: string }[];
  remove: string[];
}

export interface PlannedChanges {
  add: string[];
  edits: MemoryEditOp[];
}

const texts = (value: unknown) => asStrings(value).filter((text) => text.trim());

/** Reads an object, or a bare list of new facts. Anything else changes nothing. */
export function readMemoryChanges(reply: string): MemoryChanges {
  const answer = parseJson(reply);
  const { add, facts, update, remove } = asRecord(answer);
  const updates = asList(update)
    .filter(isRecord)
    .map((item) => ({
      old: asTrimmed(item.old) || asTrimmed(item.fact),
      new: asTrimmed(item.new) || asTrimmed(item.text),
    }));
  return {
    add: Array.isArray(answer) ? texts(answer) : [...texts(add), ...texts(facts)],
    update: updates.filter((item) => item.old && item.new),
    remove: texts(remove),
  };
}

/** Whether a learned sentence may be written down at all. */
function mayWrite(text: string): boolean {
  const { drop, sensitive } = classify(text);
  return mayLearn(text) && !drop && sensitive === null;
}

/** Only facts that the model was shown can change, and nothing comes back that the user had forgotten. */
export function planMemoryChanges(
  changes: MemoryChanges,
  knownFacts: readonly string[],
  forgotten: readonly { text: string }[],
): PlannedChanges {
  const known = new Map(knownFacts.map((fact) => [nameKey(fact), fact]));
  const forgottenSubjects = forgotten.map(({ text }) => subjectWords(text));
  const fresh = changes.add.filter((text) => !known.has(nameKey(text)) && mayWrite(text));

  const edits = new Map<string, MemoryEditOp>();
  for (const { old, new: proposed } of changes.update) {
    const fact = known.get(nameKey(old));
    const text = collapseSpaces(proposed);
    const says = fact !== undefined && nameKey(text) !== nameKey(fact) && mayWrite(text);
    if (edits.size < MAX_UPDATES && says && !isSameSubject(subjectWords(text), forgottenSubjects))
      edits.set(fact, { op: 'edit', fact, text });
  }
  const removals = new Set<string>();
  for (const text of changes.remove) {
    const fact = known.get(nameKey(text));
    if (fact !== undefined && !edits.has(fact) && removals.size < MAX_REMOVALS) removals.add(fact);
  }
  return {
    add: filterLearned(fresh, forgotten, MAX_ADDS),
    edits: [...edits.values(), ...Array.from(removals, (fact) => ({ op: 'remove', fact }))],
  };
}
