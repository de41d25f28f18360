// What a memory file is made of, and the small rules for its texts.
import { isOneOf } from '../../../../shared/basics/records.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { MEMORY_CATEGORIES, type MemoryCategory } from '../../../../shared/memory/categories.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { oneLine } from '../text/measures.ts';

export const MIN_FACT_CHARS = 3;
export const MAX_FACT_CHARS = 400;
export const MAX_TITLE_CHARS = 80;

/** One bullet. */
export interface MemoryFact {
  text: string;
  /** Where it came from, in the order met. */
  sources: string[];
  /** The local day of its last change as "YYYY-MM-DD", or the empty text. */
  at: string;
}

/** One subject: a person, a business, a tool. */
export interface MemorySection {
  /** Stays the same when the section is renamed. */
  id: string;
  title: string;
  facts: MemoryFact[];
  /** The section's other lines, as they were written. */
  notes: string[];
}

/** The content of one category's file. */
export interface MemoryDoc {
  category: MemoryCategory;
  sections: MemorySection[];
}

const PROVENANCE = /^[a-z]+(?::[\w.-]+)?$/;
const COMMENT_MARK = /<!--|-->/g;
/** What a line that this program wrote holds none of. */
const UNTIDY = /\s\s|[^\S ]|^ | $|<!--|-->/;

export function isMemoryCategory(value: unknown): value is MemoryCategory {
  return isOneOf(value, MEMORY_CATEGORIES);
}

/** A word, and what it is of: "typed", "run:42", "import:claude". */
export function isProvenance(value: string): boolean {
  return PROVENANCE.test(value);
}

export function fileNameFor(category: MemoryCategory): string {
  return `${category}.md`;
}

export function sectionIdFor(category: MemoryCategory, title: string): string {
  return `s-${shortHash(`${category}:${collapseSpaces(title.toLowerCase())}`, 10)}`;
}

/** The id by the title, or by a numbered title while another section of the document has that id. */
function freeSectionId({ category, sections }: MemoryDoc, title: string): string {
  const isTaken = (id: string) => sections.some((section) => section.id === id);
  let id = sectionIdFor(category, title);
  for (let number = 2; isTaken(id); number++) id = sectionIdFor(category, `${title} ${number}`);
  return id;
}

export function addSection(doc: MemoryDoc, title: string): MemorySection {
  const section = { id: freeSectionId(doc, title), title, facts: [], notes: [] };
  doc.sections.push(section);
  return section;
}

/** One line that cannot be taken for one of the file's own comments. */
export function cleanLine(text: string, max: number): string {
  const isClean = text.length <= max && !UNTIDY.test(text);
  return isClean ? text : oneLine(text.replace(COMMENT_MARK, ' '), max);
}

/** Apart from letter case and punctuation. Texts that are nothing else must be equal. */
export function sameText(first: string, second: string): boolean {
  const plain = nameKey(first);
  return plain === nameKey(second) && (plain !== '' || first === second);
}

export function addSources(fact: MemoryFact, sources: readonly string[]): void {
  fact.sources = [...new Set([...fact.sources, ...sources])];
}

/** A fact that reads the same as one of the section's only gives that its sources. Answers with the one that stands. */
export function addFact({ facts }: MemorySection, fact: MemoryFact): MemoryFact {
  const same = facts.find((other) => sameText(other.text, fact.text));
  if (same) addSources(same, fact.sources);
  else facts.push(fact);
  return same ?? fact;
}

/** A section that still holds the user's own notes is not empty. */
export function dropEmptySections(doc: MemoryDoc): void {
  doc.sections = doc.sections.filter(({ facts, notes }) => facts.length > 0 || notes.length > 0);
}
