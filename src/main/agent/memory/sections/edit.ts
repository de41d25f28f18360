// Explicit changes to what the memory holds: lists of operations, applied to all files at once after a backup.
import { localDayKey } from '../../../../shared/basics/time.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { counted, quotedList } from '../../../../shared/text/strings.ts';
import { MEMORY_CATEGORIES } from '../../../../shared/memory/categories.ts';
import { classify } from '../text/classify.ts';
import { backupMemory } from './backups.ts';
import { allDocs, writeDocs, type StoredDoc } from './files.ts';
import {
  addFact,
  addSection,
  addSources,
  cleanLine,
  dropEmptySections,
  isMemoryCategory,
  isProvenance,
  MAX_FACT_CHARS,
  MAX_TITLE_CHARS,
  MIN_FACT_CHARS,
  sameText,
  type MemoryFact,
  type MemorySection,
} from './records.ts';

const CANDIDATES_SHOWN = 3;
const NO_DUPLICATES = 'no duplicate facts found';

/** What an operation is also called. */
const SYNONYMS = new Map([
  ['rewrite', 'edit'],
  ['update', 'edit'],
  ['delete', 'remove'],
  ['forget', 'remove'],
  ['clean', 'dedupe'],
]);

export interface MemoryEditOp {
  op: string;
  /** The fact's text, or a part of it that only one fact holds. */
  fact?: string;
  text?: string;
  category?: string;
  section?: string;
  title?: string;
}

export interface MemoryEditResult {
  changed: boolean;
  /** What was done, and what was not, a line each. */
  changes: string[];
  refused: string[];
  backup?: string;
  /** The texts of the facts that were removed. */
  removed?: string[];
}

interface Found {
  doc: StoredDoc;
  section: MemorySection;
  fact: MemoryFact;
}

class MemoryEdit {
  readonly docs: readonly StoredDoc[];
  readonly changes: string[] = [];
  readonly refused: string[] = [];
  readonly removed: string[] = [];
  readonly touched = new Set<StoredDoc>();
  readonly #at: string;
  readonly #source: string[];

  constructor(docs: readonly StoredDoc[], now: Date, source: string | undefined) {
    this.docs = docs;
    this.#at = localDayKey(now);
    this.#source = source !== undefined && isProvenance(source) ? [source] : [];
  }

  refuse(why: string): void {
    this.refused.push(why);
  }

  report(change: string, ...docs: readonly StoredDoc[]): void {
    this.changes.push(change);
    for (const doc of docs) this.touched.add(doc);
  }

  stamp(fact: MemoryFact): void {
    addSources(fact, this.#source);
    fact.at = this.#at;
  }

  facts(): Found[] {
    return this.docs.flatMap((doc) =>
      doc.sections.flatMap((section) => section.facts.map((fact) => ({ doc, section, fact }))),
    );
  }
}

const whereOf = ({ category }: StoredDoc, { title }: MemorySection) => `${category} › ${title}`;

/** The fact that is meant, or why none is. */
function findOneFact(edit: MemoryEdit, given: string): Found | string {
  const name = nameKey(given);
  if (!name) return 'no fact was named';
  const facts = edit.facts();
  const exact = facts.find(({ fact }) => nameKey(fact.text) === name);
  if (exact) return exact;
  const holding = facts.filter(({ fact }) => nameKey(fact.text).includes(name));
  const [only, another] = holding;
  if (!only) return `no fact reads "${given}"`;
  if (!another) return only;
  const texts = holding.slice(0, CANDIDATES_SHOWN).map(({ fact }) => fact.text);
  return `${holding.length} facts contain "${given}" — use the exact text of one: ${quotedList(texts)}`;
}

function takeOut({ doc, section, fact }: Found): void {
  section.facts = section.facts.filter((other) => other !== fact);
  dropEmptySections(doc);
}

function editFact(edit: MemoryEdit, { fact: given = '', text: wanted = '' }: MemoryEditOp): void {
  const found = findOneFact(edit, given);
  if (typeof found === 'string') return edit.refuse(`edit: ${found}`);
  const { doc, section, fact } = found;
  const before = fact.text;
  const text = cleanLine(wanted, MAX_FACT_CHARS);
  if (text.length < MIN_FACT_CHARS)
    return edit.refuse(`edit "${before}": the new text is empty — use remove to take a fact out`);
  const { drop, dropped } = classify(cleanLine(wanted, Infinity));
  if (drop) {
    return edit.refuse(
      `edit "${before}": the new text looks like ${dropped ?? 'a credential'}, which is never written down`,
    );
  }
  if (text === before) return;
  fact.text = text;
  edit.stamp(fact);
  edit.report(`edited (${whereOf(doc, section)}): "${before}" → "${text}"`, doc);
}

function removeFact(edit: MemoryEdit, { fact: given = '' }: MemoryEditOp): void {
  const found = findOneFact(edit, given);
  if (typeof found === 'string') return edit.refuse(`remove: ${found}`);
  const { doc, section, fact } = found;
  takeOut(found);
  edit.removed.push(fact.text);
  edit.report(`removed (${whereOf(doc, section)}): "${fact.text}"`, doc);
}

function sectionCalled(doc: StoredDoc, title: string): MemorySection {
  return doc.sections.find((section) => sameText(section.title, title)) ?? addSection(doc, title);
}

function moveFact(edit: MemoryEdit, { fact: given = '', category, section: wanted }: MemoryEditOp): void {
  const found = findOneFact(edit, given);
  if (typeof found === 'string') return edit.refuse(`move: ${found}`);
  const { doc, section, fact } = found;
  const name = category?.trim().toLowerCase() || doc.category;
  const target = edit.docs.find((candidate) => candidate.category === name);
  if (!target || !isMemoryCategory(name)) {
    return edit.refuse(
      `move "${fact.text}": "${category}" is not a memory file — use one of ${MEMORY_CATEGORIES.join(', ')}`,
    );
  }
  const title = cleanLine(wanted ?? section.title, MAX_TITLE_CHARS);
  if (!title) return edit.refuse(`move "${fact.text}": no section named`);
  if (target === doc && sameText(title, section.title)) return;

  const from = whereOf(doc, section);
  const goal = sectionCalled(target, title);
  section.facts = section.facts.filter((other) => other !== fact);
  edit.stamp(addFact(goal, fact));
  dropEmptySections(doc);
  // The target is written first: a crash in between leaves the fact in both files and not in neither.
  edit.report(`moved "${fact.text}": ${from} → ${whereOf(target, goal)}`, target, doc);
}

/** Moves all that a section holds into another one of the same file. */
function mergeInto(doc: StoredDoc, from: MemorySection, into: MemorySection): void {
  for (const fact of from.facts) addFact(into, fact);
  into.notes.push(...from.notes);
  doc.sections = doc.sections.filter((section) => section !== from);
}

function renameSection(edit: MemoryEdit, { section: given = '', title: wanted = '' }: MemoryEditOp): void {
  const title = cleanLine(wanted, MAX_TITLE_CHARS);
  const called = edit.docs.flatMap((doc) =>
    doc.sections.filter((section) => sameText(section.title, given)).map((section) => ({ doc, section })),
  );
  if (!title) return edit.refuse(`rename "${given}": no new title given`);
  const [found, another] = called;
  if (!found) return edit.refuse(`rename: no section is called "${given}"`);
  if (another) {
    const files = called.map(({ doc }) => doc.category).join(', ');
    return edit.refuse(
      `rename "${given}": ${called.length} sections have that title (${files}) — move their facts instead`,
    );
  }
  const { doc, section } = found;
  const before = section.title;
  if (title === before) return;
  const into = doc.sections.find((other) => other !== section && sameText(other.title, title));
  if (into) {
    const count = counted(section.facts.length, 'fact');
    mergeInto(doc, section, into);
    return edit.report(`merged section "${before}" into "${into.title}" (${doc.category}, ${count})`, doc);
  }
  section.title = title;
  edit.report(`renamed section (${doc.category}): "${before}" → "${title}"`, doc);
}

function dropDuplicates(edit: MemoryEdit): void {
  const first = new Map<string, Found>();
  const before = edit.changes.length;
  for (const found of edit.facts()) {
    const { doc, section, fact } = found;
    const text = nameKey(fact.text) || fact.text;
    const known = first.get(text);
    if (known) {
      addSources(known.fact, fact.sources);
      takeOut(found);
      edit.report(`removed a duplicate (${whereOf(doc, section)}): "${fact.text}"`, known.doc, doc);
    } else {
      first.set(text, found);
    }
  }
  if (edit.changes.length === before) edit.changes.push(NO_DUPLICATES);
}

const OPERATIONS = new Map([
  ['edit', editFact],
  ['remove', removeFact],
  ['move', moveFact],
  ['rename', renameSection],
  ['dedupe', dropDuplicates],
]);

function apply(edit: MemoryEdit, op: MemoryEditOp): void {
  const name = op.op.trim().toLowerCase();
  const operation = OPERATIONS.get(SYNONYMS.get(name) ?? name);
  if (operation) operation(edit, op);
  else edit.refuse(`"${name || '?'}" is not an edit — use edit, remove, move, rename or dedupe`);
}

/** Each operation sees what those before it did. A refused one stops no other. */
export function editMemory(
  dir: string,
  ops: readonly MemoryEditOp[] = [],
  { now = new Date(), source }: { now?: Date; source?: string } = {},
): MemoryEditResult {
  const edit = new MemoryEdit(allDocs(dir), now, source);
  for (const op of ops) apply(edit, op);
  const { changes, refused, removed, touched } = edit;
  if (touched.size === 0) return { changed: false, changes, refused };
  const backup = backupMemory(dir, now);
  writeDocs(dir, touched);
  return { changed: true, changes, refused, backup, removed };
}
