// How many pages a document is likely to take, which nobody but Word knows for certain of a Word file. Heights are in points.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { PAGE_BREAK } from '../text/dialect.ts';
import { pictureSize } from '../text/pictures.ts';
import { spansOf, textOf, textsIn } from '../text/spans.ts';
import { isToSignIn, linesOf, stripsIn, rowsOf, tableTexts, writingRoom } from './by-hand.ts';
import { calloutIn } from './callout.ts';
import type { Draft } from './draft.ts';
import { layOutTable, needsLandscape, PAGE_WIDTH } from './table-layout.ts';
import { headingType, listIndent, tableType, typeScale } from './themes.ts';

/** Of a letter in running text, in its size. */
const LETTER = 0.49;
/** From line to line, in the size of the letters. */
const LINE = 1.46;
const PAGE_HEIGHT = { upright: 705, landscape: 458 };
const AROUND_TITLE = 55;
const AROUND_HEADING = [26, 24, 17, 13, 10, 10];
const AROUND_HEADING_OF_CV = [26, 13, 6, 13, 10, 10];
const AFTER = { paragraph: 8, item: 1.5, list: 8, table: 10, callout: 22 };
const CELL = { usual: 13, form: 13, bare: 10 };
const ROW_TO_SIGN = 34;
const ABOVE_WRITING = { write: 6, sign: 22 };

/** Of strips to tear off, which are read from the side. */
export const STRIP_HEIGHT = 130;

class Fill {
  readonly #draft: Draft;
  readonly #width: number;

  constructor(draft: Draft) {
    this.#draft = draft;
    this.#width = PAGE_WIDTH[draft.landscape ? 'landscape' : 'upright'];
  }

  #text(text: string, size: number, indent = 0, width = this.#width): number {
    const room = Math.max(1, (width - indent) / (size * LETTER));
    return sum(text.split('\n').map((line) => Math.max(1, Math.ceil(line.length / room)))) * size * LINE;
  }

  #table(table: Extract<MarkdownBlock, { type: 'table' }>, indent: number): number {
    if (stripsIn(table)) return STRIP_HEIGHT + AFTER.table;
    const lines = linesOf(table);
    const texts = tableTexts(table);
    const { type, padding, shares } = layOutTable(
      texts,
      this.#width - indent,
      tableType(this.#draft.theme),
      this.#draft.columns.get(table),
    );
    const { head, rows } = rowsOf(table);
    const heights = [...(head ? [head] : []), ...rows].map((cells) => {
      const tallest = Math.max(
        ...shares.map((share, at) =>
          this.#text(textOf(cells[at] ?? []), type, 2 * padding, share * (this.#width - indent)),
        ),
      );
      const above = cells.some((cell) => writingRoom(textOf(cell))) ? ABOVE_WRITING.sign : 0;
      return Math.max(
        tallest + above + CELL[lines],
        lines === 'form' ? Math.max(this.#draft.writingRow, isToSignIn(rows) ? ROW_TO_SIGN : 0) : 0,
      );
    });
    return sum(heights) + AFTER.table;
  }

  block(block: MarkdownBlock, indent = 0): number {
    const { theme, kind, pictures, landscape } = this.#draft;
    const size = typeScale(theme.base);
    switch (block.type) {
      case 'h': {
        const type = headingType(kind, theme.base).levels[block.level - 1] ?? size.body;
        const around = kind === 'cv' ? AROUND_HEADING_OF_CV : AROUND_HEADING;
        const above = this.#draft.titles.has(block) ? AROUND_TITLE : around[block.level - 1];
        return this.#text(textOf(block.c), type) + (above ?? 0);
      }
      case 'p': {
        const shown = spansOf(block.c).flatMap((span) => {
          const picture = pictures[span.picture ?? ''];
          return picture ? pictureSize(picture, span, landscape, indent).height : [];
        });
        const text = textOf(block.c);
        const room = writingRoom(text);
        const above = room ? ABOVE_WRITING[room] : 0;
        return Math.max(this.#text(text, size.body, indent), ...shown) + above + AFTER.paragraph;
      }
      case 'quote':
        return (
          sum(block.blocks.map((each) => this.block(each, indent + 12))) +
          (calloutIn(block.blocks, this.#draft) ? size.small * LINE + AFTER.callout : AFTER.table)
        );
      case 'list': {
        const items = block.items.flat().map((each) => this.block(each, indent + listIndent(theme.base)));
        return sum(items) - items.length * (AFTER.paragraph - AFTER.item) + AFTER.list;
      }
      case 'table':
        return this.#table(block, indent);
      case 'code':
        return this.#text(block.text, size.small, indent) + AFTER.table;
      case 'hr':
        return 30;
    }
  }

  head(): number {
    const { title, subtitle, date, kind, theme } = this.#draft;
    const type = headingType(kind, theme.base).title;
    const name = textOf(title);
    const about = textOf(subtitle);
    if (kind === 'letter') return (name ? this.#text(name, type) + 17 : 0) + (date ? 24 : 0);
    return (
      (name ? this.#text(name, type) + 6 : 0) +
      (about ? this.#text(about, typeScale(theme.base).h4) + 4 : 0) +
      (date ? 44 : 12)
    );
  }
}

/** What stands before, between and behind the page breaks: 1.05 is a page, and a line or two on the next. */
function pagesFilled(draft: Draft): number[] {
  const fill = new Fill(draft);
  const heights = [fill.head()];
  for (const block of draft.body) {
    if (block.type === 'p' && textOf(block.c).trim() === PAGE_BREAK) heights.push(0);
    else heights.push((heights.pop() ?? 0) + fill.block(block));
  }
  return heights.map((height) => height / PAGE_HEIGHT[draft.landscape ? 'landscape' : 'upright']);
}

const MOST_TO_TIGHTEN = 4;
/** As near to a full page as this, nobody can say whether it still fits. */
const UNSURE = 0.06;
/** Closer lines make room for no more than this. */
const SPARED = 0.2;

/** Whether closer lines are likely to spare a last page with next to nothing on it. */
export function sparesPage(draft: Draft): boolean {
  // The letters of a notice were chosen for its page.
  const pages = (pagesFilled(draft).at(-1) ?? 0) + (draft.kind === 'notice' ? 0 : UNSURE);
  return pages >= 1 && pages < MOST_TO_TIGHTEN && pages % 1 <= SPARED + UNSURE;
}

/** Of a notice, in points, and the part of its page that it fills at most. */
const NOTICE = { least: 12, most: 26, step: 0.5, fills: 0.97 };
/** What is read aloud, as a speech is, goes on over pages before its letters get smaller than this. */
const READ_ALOUD = { least: 18, characters: 1000 };

const isRunningText = ({ body }: Draft) =>
  body.every(({ type }) => type === 'p') && textsIn(body).map(textOf).join('').length > READ_ALOUD.characters;

/** Of a row to write in on a notice, in points, so that its boxes to tick are 8 mm high. */
const ROW_OF_NOTICE = 35;
/** So much larger are the letters for which a page is turned. */
const WORTH_TURNING = 1.2;

/** A notice is read from two metres, so it has the largest letters with which its pages hold it. Many columns have those on a page on its side. */
export function fillingPage(draft: Draft, mayTurn: boolean): Draft {
  const filled = withLargeRows(draft);
  if (!mayTurn || draft.landscape || !draft.body.some(({ type }) => type === 'table')) return filled;
  const turned = withLargeRows({ ...draft, landscape: true });
  return turned.theme.base >= filled.theme.base * WORTH_TURNING ? turned : filled;
}

function withLargeRows(draft: Draft): Draft {
  const roomy = inLargestLetters({ ...draft, writingRow: ROW_OF_NOTICE });
  return pagesFilled(roomy).every((pages) => pages <= NOTICE.fills) ? roomy : inLargestLetters(draft);
}

function inLargestLetters(draft: Draft): Draft {
  const tables = draft.body
    .filter((block) => block.type === 'table')
    .filter((table) => !stripsIn(table))
    .map(tableTexts);
  const least = isRunningText(draft) ? READ_ALOUD.least : NOTICE.least;
  const inSize = (base: number): Draft => ({ ...draft, theme: { ...draft.theme, base } });
  const fits = (sized: Draft) =>
    pagesFilled(sized).every((pages) => pages <= NOTICE.fills) &&
    (draft.landscape || !tables.some((table) => needsLandscape(table, tableType(sized.theme))));
  let base = NOTICE.most;
  while (base > least && !fits(inSize(base))) base -= NOTICE.step;
  return inSize(base);
}

/** Of a row to write in, in points, and the part of its page that a document fills with it at most. */
const TO_WRITE = { most: 45, step: 5, fills: 0.85 };

/** Whoever writes by hand gets the room that the page has left. */
export function withRoomToWrite(draft: Draft): Draft {
  if (!draft.body.some((block) => block.type === 'table' && linesOf(block) === 'form')) return draft;
  const inRows = (writingRow: number): Draft => ({ ...draft, writingRow });
  const fits = (spaced: Draft) => pagesFilled(spaced).every((pages) => pages <= TO_WRITE.fills);
  let row = TO_WRITE.most;
  while (row > draft.writingRow && !fits(inRows(row))) row -= TO_WRITE.step;
  return inRows(row);
}
