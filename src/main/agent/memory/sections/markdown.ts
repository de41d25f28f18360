// The Markdown of the memory files. Writing is exact; reading forgives whatever a person does in an editor.
import { CATEGORY_TITLES, type MemoryCategory } from '../../../../shared/memory/categories.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import {
  cleanLine,
  isProvenance,
  MAX_FACT_CHARS,
  MAX_TITLE_CHARS,
  sectionIdFor,
  type MemoryDoc,
  type MemoryFact,
  type MemorySection,
} from './records.ts';

const HEADER =
  '<!-- Dorvane memory. One section per subject. Edit freely, but keep the id comments: they are how a section is found. -->';
const UNKNOWN_SOURCE = 'unknown';

const HEADING = /^##\s+(\S.*)$/;
const BULLET = /^\s*[-*]\s+(\S.*)$/;
const COMMENT = /^\s*<!--.*-->$/;
const ID_LINE = /^\s*<!--\s*id:\s*([\w-]+)\s*-->$/;
const SOURCE_LINE = /^\s*<!--\s*source:([^;]*)(?:;\s*at:\s*([\d-]+)\s*)?-->$/;

export interface ParsedDoc extends MemoryDoc {
  /** Writing the document would lose text of the user's that the format has no place for. */
  loses: boolean;
}

/** Where a section lies in the rendered text, in bytes of UTF-8. */
export interface SectionRange {
  id: string;
  offset: number;
  length: number;
}

export const idLine = (id: string) => `<!-- id: ${id} -->`;

export function isComment(line: string): boolean {
  return COMMENT.test(line.trimEnd());
}

/** "## Nora ##" names "Nora", and "## C#" names "C#". */
function titleIn(line: string): string | null {
  const title = HEADING.exec(line)?.[1];
  if (title === undefined) return null;
  const open = trimEndOf(title, /#/);
  return open === open.trimEnd() ? title : open.trimEnd();
}

const headOf = (category: MemoryCategory) => [`# ${CATEGORY_TITLES[category]}`, HEADER];

class DocReader {
  readonly doc: ParsedDoc;
  readonly #head: readonly string[];
  #section: MemorySection | undefined;
  #hasId = false;
  /** The bullet that a provenance line would belong to. */
  #bullet: MemoryFact | undefined;

  constructor(category: MemoryCategory) {
    this.doc = { category, sections: [], loses: false };
    this.#head = headOf(category);
  }

  read(line: string): void {
    if (line === '') return;
    const title = line.startsWith('##') ? titleIn(line) : null;
    if (title !== null && this.#open(title)) return;
    if (this.#section) this.#readInside(this.#section, line);
    else this.doc.loses ||= !this.#head.includes(line);
  }

  #clean(text: string, max: number): string {
    const line = cleanLine(text, max);
    this.doc.loses ||= text.length > max && line !== cleanLine(text, Infinity);
    return line;
  }

  #open(rawTitle: string): boolean {
    const title = this.#clean(rawTitle, MAX_TITLE_CHARS);
    if (!title) return false;
    this.#section = { id: sectionIdFor(this.doc.category, title), title, facts: [], notes: [] };
    this.doc.sections.push(this.#section);
    this.#hasId = false;
    this.#bullet = undefined;
    return true;
  }

  #readInside(section: MemorySection, line: string): void {
    const above = this.#bullet;
    this.#bullet = undefined;
    if (COMMENT.test(line)) return this.#readComment(section, line, above);
    const text = BULLET.exec(line)?.[1];
    if (text === undefined) return void section.notes.push(line);
    const fact = { text: this.#clean(text, MAX_FACT_CHARS), sources: [], at: '' };
    if (!fact.text) return;
    section.facts.push(fact);
    this.#bullet = fact;
  }

  #readComment(section: MemorySection, line: string, above: MemoryFact | undefined): void {
    const id = ID_LINE.exec(line)?.[1];
    const source = SOURCE_LINE.exec(line);
    if (id !== undefined) {
      if (!this.#hasId) section.id = id;
      this.#hasId = true;
    } else if (source) {
      if (!above) return;
      const [, sources = '', at = ''] = source;
      above.sources = [...new Set(sources.split(',').map((name) => name.trim()))].filter(isProvenance);
      above.at = at;
    } else {
      this.doc.loses = true;
    }
  }
}

export function parseDoc(category: MemoryCategory, text: string): ParsedDoc {
  const reader = new DocReader(category);
  for (const line of text.split(/\r?\n/)) reader.read(line.trimEnd());
  return reader.doc;
}

function factLines({ text, sources, at }: MemoryFact): string[] {
  const day = at && `; at: ${at}`;
  return [`- ${text}`, `  <!-- source: ${sources.join(', ') || UNKNOWN_SOURCE}${day} -->`];
}

function renderSection({ id, title, facts, notes }: MemorySection): string {
  return [`## ${title}`, idLine(id), ...facts.flatMap(factLines), ...notes, ''].join('\n');
}

export function renderDoc({ category, sections }: MemoryDoc): { text: string; ranges: SectionRange[] } {
  const pieces = [headOf(category).join('\n\n'), '\n'];
  const ranges: SectionRange[] = [];
  let bytes = Buffer.byteLength(pieces.join(''));
  for (const section of sections) {
    const text = renderSection(section);
    const length = Buffer.byteLength(text);
    pieces.push('\n', text);
    ranges.push({ id: section.id, offset: bytes + 1, length });
    bytes += 1 + length;
  }
  return { text: pieces.join(''), ranges };
}
