// Keeps the cells of a document's tables in their rows and columns while its paragraphs are read.
import { clamp, widthOfRows } from '../../../../shared/basics/numbers.ts';
import { escapeCell, heading, markdownTable } from '../extracted-text.ts';
import { attribute, type XmlTag } from './xml.ts';

export interface TableTags {
  table: string;
  row: string;
  cells: readonly string[];
  /** The attribute that names it, where people see that name. */
  title?: string;
}

/** A cell with more lines is a text of its own, as in a CV that is set in columns. */
const MOST_CELL_LINES = 5;
/** A sheet ends with a cell that stands for thousands of empty ones. */
const MOST_COLUMNS = 1000;

interface Cell<Paragraph> {
  paragraphs: Paragraph[];
  columns: number;
  /** Each of its columns says the same, and not only the first. */
  isRepeated: boolean;
}

interface Table<Paragraph> {
  title: string;
  rows: Cell<Paragraph>[][];
}

const columnsIn = (written: string) => clamp(Number(written) || 1, 1, MOST_COLUMNS);

function tableLines<Paragraph>(
  { title, rows: written }: Table<Paragraph>,
  linesOf: (paragraph: Paragraph) => string[],
): string[] {
  const read = written.map((row) =>
    row.map((cell) => ({ ...cell, lines: cell.paragraphs.flatMap(linesOf) })),
  );
  const rows = read
    .map((row) =>
      row.flatMap(({ lines, columns, isRepeated }) => {
        // Lines in a cell are mostly several things, such as those who share a shift.
        const text = escapeCell(lines.join('\n').trim().replace(/\n+/g, '; '));
        return Array.from({ length: columns }, (_, at) => (at === 0 || isRepeated ? text : ''));
      }),
    )
    .map((cells) => cells.slice(0, cells.findLastIndex(Boolean) + 1))
    .filter(({ length }) => length > 0);
  const width = widthOfRows(rows);
  const cells = read.flat().map(({ lines }) => lines);
  const isGrid = rows.length > 1 && width > 1 && cells.every(({ length }) => length <= MOST_CELL_LINES);
  const lines = isGrid ? ['', markdownTable(rows, width), ''] : cells.flat();
  return title ? [heading(2, title), ...lines] : lines;
}

export class TextTables<Paragraph extends object> {
  readonly #tags: TableTags | undefined;
  readonly #blocks: (Paragraph | Table<Paragraph>)[] = [];
  #table: Table<Paragraph> | undefined;
  /** A table inside a cell is a part of that. */
  #depth = 0;

  /** Without tags, all paragraphs stand one below the other. */
  constructor(tags?: TableTags) {
    this.#tags = tags;
  }

  read(tag: XmlTag): void {
    const { name, kind } = tag;
    if (name === this.#tags?.table) {
      this.#depth += { open: 1, close: -1, empty: 0 }[kind];
      if (kind === 'open' && this.#depth === 1) {
        this.#table = { title: attribute(tag, this.#tags.title ?? ''), rows: [] };
        this.#blocks.push(this.#table);
      }
      if (this.#depth === 0) this.#table = undefined;
    }
    if (this.#depth !== 1 || kind === 'close') return;
    const rows = this.#table?.rows;
    if (name === this.#tags?.row) rows?.push([]);
    else if (this.#tags?.cells.includes(name)) {
      const repeated = attribute(tag, 'table:number-columns-repeated');
      const columns = columnsIn(repeated);
      rows?.at(-1)?.push({ paragraphs: [], columns, isRepeated: repeated !== '' });
    } else if (name === 'w:gridSpan' && this.#cell) this.#cell.columns = columnsIn(attribute(tag, 'w:val'));
  }

  get #cell(): Cell<Paragraph> | undefined {
    return this.#table?.rows.at(-1)?.at(-1);
  }

  add(paragraph: Paragraph): void {
    (this.#cell?.paragraphs ?? this.#blocks).push(paragraph);
  }

  lines(linesOf: (paragraph: Paragraph) => string[]): string[] {
    return this.#blocks.flatMap((block) => ('rows' in block ? tableLines(block, linesOf) : linesOf(block)));
  }
}
