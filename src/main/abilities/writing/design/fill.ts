// How many pages a document is likely to take, which nobody but Word knows for certain of a Word file. Heights are in points.
import { sum } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { pictureSize } from '../text/pictures.ts';
import { allTextIn, spansOf, textOf, textsIn } from '../text/spans.ts';
import {
  aboveLine,
  BLANK_LINE,
  isForPen,
  isToSignIn,
  isWhole,
  linesOf,
  ONLY_LINE,
  photoIn,
  rowsOf,
  stripsIn,
  tablesIn,
  tableTexts,
  withTheirLines,
  writingRoom,
} from './by-hand.ts';
import { calloutIn } from './callout.ts';
import type { Draft } from './draft.ts';
import { partedPages } from './page-breaks.ts';
import { paperShare, textRoom } from './paper.ts';
import { isProse } from './prose.ts';
import { STRIP_HEIGHT } from './strips.ts';
import { layOutTable, needsLandscape } from './table-layout.ts';
import { headingType, listIndent, tableType, typeScale } from './themes.ts';

/** Of a letter in running text, in its size. */
const LETTER = 0.49;
/** Of one in Arabic, which is written joined. */
const ARABIC_LETTER = 0.43;
/** From line to line, in the size of the letters. */
const LINE = 1.46;
/** Of a wide font's letters: what is to be whole is so in any font. */
const WIDE = 1.2;
const AROUND_TITLE = 55;
const AROUND_HEADING = [26, 24, 17, 13, 10, 10];
const AROUND_HEADING_OF_CV = [26, 13, 6, 13, 10, 10];
const AFTER = { paragraph: 8, item: 1.5, list: 8, table: 10, callout: 22 };
const CELL = { usual: 13, form: 13, bare: 10 };
const ROW_TO_SIGN = 34;

/** What the lines of a notice gain in height where they are Arabic. */
const LARGE_ARABIC = 1.065;

/** What closer lines leave of the height of a line and of the room between blocks, and what their narrower margins add to the page. */
const TIGHT = { line: 0.89, room: 0.65, page: 35 };

/** `room` is that of a line, in letters. A word that has none left goes over into the next line. */
function linesTaken(text: string, room: number): number {
  let lines = 1;
  let left = room;
  for (const { length } of text.split(' ')) {
    if (length > left && left < room) [lines, left] = [lines + 1, room];
    lines += Math.max(0, Math.ceil(length / room) - 1);
    left -= (length % room) + 1;
  }
  return lines;
}

type Table = Extract<MarkdownBlock, { type: 'table' }>;

class Fill {
  readonly #draft: Draft;
  readonly #width: number;
  readonly #line: number;
  readonly #room: number;

  constructor(draft: Draft) {
    this.#draft = draft;
    this.#width = textRoom(draft).width;
    const isTall = draft.kind === 'notice' && draft.rtl;
    this.#line = LINE * (draft.isTight ? TIGHT.line : 1) * (isTall ? LARGE_ARABIC : 1);
    this.#room = draft.isTight ? TIGHT.room : 1;
  }

  #lines(text: string, size: number, width: number): number {
    const letter = this.#draft.kind === 'notice' && isRtl(text) ? ARABIC_LETTER : LETTER;
    const room = Math.max(1, width / (size * letter));
    return sum(text.split('\n').map((line) => (ONLY_LINE.test(line) ? 1 : linesTaken(line, room))));
  }

  #text(text: string, size: number, indent = 0, width = this.#width): number {
    return this.#lines(text, size, width - indent) * size * this.#line;
  }

  #layOut(table: Table, indent = 0) {
    const { theme, columns } = this.#draft;
    return layOutTable(tableTexts(table), this.#width - indent, tableType(theme), columns.get(table));
  }

  /** How many cells go on in a second line. What names a column may do so once. */
  cellsBroken(): number {
    return sum(
      tablesIn(this.#draft.body).map((table) => {
        const { type, padding, shares } = this.#layOut(table);
        const { head = [], rows } = rowsOf(table);
        const isBroken = (text: string, column: number, more: number) =>
          this.#lines(text, type * WIDE, (shares[column] ?? 0) * this.#width - 2 * padding) >
          text.split('\n').length + more;
        const broken = (cells: Table['head'], more = 0) =>
          cells.filter((cell, column) => isBroken(textOf(cell), column, more)).length;
        return broken(head, 1) + sum(rows.map((cells) => broken(cells)));
      }),
    );
  }

  #table(table: Table, indent: number): number {
    if (stripsIn(table)) return STRIP_HEIGHT + AFTER.table;
    const photo = photoIn(table, this.#draft);
    if (photo) return photo.height * (photo.isBeside ? photo.width / this.#width : 1) + AFTER.table;
    const lines = linesOf(table);
    const { type, padding, shares } = this.#layOut(table, indent);
    const { head, rows } = rowsOf(table);
    const heights = [...(head ? [head] : []), ...rows].map((cells) => {
      const tallest = Math.max(
        ...shares.map((share, at) =>
          this.#text(textOf(cells[at] ?? []), type, 2 * padding, share * (this.#width - indent)),
        ),
      );
      const above = cells.some((cell) => writingRoom(textOf(cell))) ? aboveLine('sign', this.#draft) : 0;
      return Math.max(
        tallest + above + CELL[lines] * this.#room,
        lines === 'form' ? Math.max(this.#draft.writingRow, isToSignIn(rows) ? ROW_TO_SIGN : 0) : 0,
      );
    });
    return sum(heights) + AFTER.table * this.#room;
  }

  block(block: MarkdownBlock, indent = 0, isItem = false): number {
    const { theme, kind, pictures } = this.#draft;
    const size = typeScale(theme.base);
    switch (block.type) {
      case 'h': {
        const { title, levels } = headingType(kind, theme.base);
        const isTitle = this.#draft.titles.has(block);
        const type = isTitle ? title : (levels[block.level - 1] ?? size.body);
        const around = kind === 'cv' ? AROUND_HEADING_OF_CV : AROUND_HEADING;
        const above = isTitle ? AROUND_TITLE : around[block.level - 1];
        return this.#text(textOf(block.c), type) + (above ?? 0) * this.#room;
      }
      case 'p': {
        const shown = spansOf(block.c).flatMap((span) => {
          const picture = pictures[span.picture ?? ''];
          return picture ? pictureSize(picture, span, this.#draft, indent).height : [];
        });
        const text = textOf(block.c);
        const room = writingRoom(text);
        const above = room ? aboveLine(isItem ? 'write' : room, this.#draft) : 0;
        return (
          Math.max(this.#text(text, size.body, indent), ...shown) + (above + AFTER.paragraph) * this.#room
        );
      }
      case 'quote':
        return (
          sum(block.blocks.map((each) => this.block(each, indent + 12))) +
          (calloutIn(block.blocks, this.#draft) ? size.small * LINE + AFTER.callout : AFTER.table)
        );
      case 'list': {
        const items = block.items.flatMap((item) =>
          item.map((each, at) => this.block(each, indent + listIndent(theme.base), at === 0)),
        );
        const isClose = (each: MarkdownBlock) => !(each.type === 'p' && writingRoom(textOf(each.c)));
        const close = block.items.flat().filter(isClose).length;
        return sum(items) - (close * (AFTER.paragraph - AFTER.item) - AFTER.list) * this.#room;
      }
      case 'table':
        return this.#table(block, indent);
      case 'code': {
        const chart = pictures[block.text];
        const height = chart && pictureSize(chart, { text: '', width: '100%' }, this.#draft, indent).height;
        return (height ?? this.#text(block.text, size.small, indent)) + AFTER.table;
      }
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
  const page = textRoom(draft).height + (draft.isTight ? TIGHT.page : 0);
  return partedPages(draft.body).map((body, at) => {
    let filled = at === 0 ? fill.head() : 0;
    for (const blocks of withTheirLines(body)) {
      const needed = sum(blocks.map((block) => fill.block(block)));
      const left = page - (filled % page);
      const goesOver = (blocks.length > 1 || isWhole(blocks[0])) && needed > left && needed <= page;
      filled += needed + (goesOver ? left : 0);
    }
    return filled / page;
  });
}

/** Of a notice, in points, and the part of its page that it fills at most. */
export const NOTICE = { least: 12, step: 0.5, fills: 0.97 };
/** Above `above` points, the letters of a notice keep each word in one line, and leave more of the page. */
const LARGE = { above: 26, most: 100, fills: 0.88 };

/** As near to a full page as this, nobody can say whether it still fits. The letters of a notice were chosen for its page. */
const UNSURE = 0.06;
const unsureOf = ({ kind }: Draft) => (kind === 'notice' ? 1 - NOTICE.fills : UNSURE);

/** What Arabic gains in height in a Word file: it has strokes above and below its lines. */
const TALL = 320 / 288;

/** Whether its lines stand that far apart, which takes no page more. */
export function hasTallLines(draft: Draft): boolean {
  const most = pagesFilled(draft).map((pages) => pages * (1 + UNSURE));
  return draft.rtl && !draft.isTight && most.every((pages) => Math.ceil(pages * TALL) === Math.ceil(pages));
}

const MOST_TO_TIGHTEN = 4;

const pageCount = (filled: readonly number[], share = 1) =>
  sum(filled.map((pages) => Math.max(1, Math.ceil(pages * share))));

/** The fewest and the most pages that it is likely to take. */
export function likelyPages(draft: Draft): [least: number, most: number] {
  const { cover, contents } = draft.layout;
  const pages = pagesFilled(draft);
  const count = (share: number) => pageCount(pages, share) + Number(cover) + Number(contents);
  const unsure = unsureOf(draft);
  return [count(1 - unsure), count(1 + unsure)];
}

/** Whether closer lines are likely to spare a page. */
export function sparesPage(draft: Draft): boolean {
  const most = pageCount(pagesFilled(draft), 1 + unsureOf(draft));
  return most > 1 && most <= MOST_TO_TIGHTEN && pageCount(pagesFilled({ ...draft, isTight: true })) < most;
}

/** A speech is read aloud, and goes on over pages before its letters get smaller than this. */
const LEAST_OF_SPEECH = 18;

const isSpeech = ({ body }: Draft) => body.every(({ type }) => type === 'p') && isProse(body);

/** Of a row to write in on a notice, in points, so that its boxes to tick are 8 mm high. */
const ROW_OF_NOTICE = 35;

/** So much larger are the letters for which a page is turned. */
const WORTH_TURNING = 1.2;

/**
 * A notice is read from two metres, so it has the largest letters with which its pages hold it. Many columns may have those on
 * a page on its side, if that takes no more pages.
 */
export function fillingPage(draft: Draft, mayTurn: boolean): Draft {
  const upright = withLargeRows(draft);
  if (!mayTurn || draft.landscape || !draft.body.some(({ type }) => type === 'table')) return upright;
  const turned = withLargeRows({ ...draft, landscape: true });
  const isLarger = turned.theme.base >= upright.theme.base * WORTH_TURNING;
  const count = (drawn: Draft) => pageCount(pagesFilled(drawn), 1);
  return isLarger && count(turned) <= count(upright) ? turned : upright;
}

function withLargeRows(draft: Draft): Draft {
  const roomy = inLargestLetters({ ...draft, writingRow: ROW_OF_NOTICE });
  return pagesFilled(roomy).every((pages) => pages <= NOTICE.fills) ? roomy : inLargestLetters(draft);
}

/** Whether a table is too wide for an upright page in these letters, so that they may not grow as far. */
function isTooWide({ body, theme, landscape, paper }: Draft): boolean {
  return (
    !landscape && tablesIn(body).some((table) => needsLandscape(tableTexts(table), tableType(theme), paper))
  );
}

/** Of the widest letters in bold, in their size. */
const CAPITAL = 0.88;
const SMALL_LETTER = 0.72;

/** Whether a word outside of its tables would be broken. */
function breaksWord(draft: Draft): boolean {
  const { title, levels } = headingType(draft.kind, draft.theme.base);
  const { width } = textRoom(draft);
  const isLonger = (text: string, type = draft.theme.base) =>
    text.split(/\s/).some((word) => {
      const capitals = word.match(/\p{Lu}/gu)?.length ?? 0;
      return (capitals * CAPITAL + (word.length - capitals) * SMALL_LETTER) * type > width;
    });
  return (
    isLonger(textOf(draft.title), title) ||
    draft.body.some((block) => {
      if (block.type === 'table') return false;
      const type = draft.titles.has(block) ? title : block.type === 'h' ? levels[block.level - 1] : undefined;
      return isLonger(allTextIn([block]).replace(/_+/g, ''), type);
    })
  );
}

/** So much larger are the letters for which a cell goes on in a second line. Those that are large already aren't worth it. */
const WORTH_BREAKING = 1.4;

const cellsBroken = (draft: Draft) => new Fill(draft).cellsBroken();

/** What takes more than a page in its least letters fills the next one too, so that no line stands alone there. */
function inLargestLetters(draft: Draft): Draft {
  const least = isSpeech(draft) ? LEAST_OF_SPEECH : NOTICE.least;
  const inSize = (base: number): Draft => ({ ...draft, theme: { ...draft.theme, base } });
  const smallest = inSize(least);
  // Closer lines spare a page, and then the letters can grow.
  if (least === NOTICE.least && !draft.isTight && sparesPage(smallest))
    return inLargestLetters({ ...draft, isTight: true });
  const fewest = pagesFilled(smallest).map((pages) => Math.ceil(pages / NOTICE.fills));
  const large = Math.round(LARGE.above * paperShare(draft.paper));
  const fits = (sized: Draft) => {
    const isLarge = sized.theme.base > large;
    const { fills } = isLarge ? LARGE : NOTICE;
    return (
      pagesFilled(sized).every((pages, at) => pages <= (fewest[at] ?? 1) * fills) &&
      !isTooWide(sized) &&
      !(isLarge && breaksWord(sized))
    );
  };
  const largest = (from: number, isGood: (sized: Draft) => boolean) => {
    let base = from;
    while (base > least && !isGood(inSize(base))) base -= NOTICE.step;
    return base;
  };
  const most = draft.isForWall ? Math.round(LARGE.most * paperShare(draft.paper)) : large;
  const base = largest(Math.max(least, most), fits);
  const broken = cellsBroken(smallest);
  const whole = largest(base, (sized) => cellsBroken(sized) <= broken);
  return inSize(whole * WORTH_BREAKING >= Math.min(base, large) ? whole : base);
}

/** Of a table to fill in among a text, in points. */
const ROW_AMONG_TEXT = 30;
/** What a paper to write on grows to in turn, in points, while its pages have the room: its rows, and its letters. */
const FOR_PEN: readonly { row?: number; letters?: number }[] = [
  { row: ROW_AMONG_TEXT },
  { letters: 12 },
  { row: 35 },
  { letters: 14 },
  { row: 75 },
];
const PEN_STEP = { row: 2.5, letters: 0.5 };
/** Of its pages, so that it surely takes no more of them. */
const FILLED_BY_PEN = 1 - UNSURE;

function* roomier(draft: Draft): Generator<Draft> {
  let { writingRow, theme } = draft;
  const hasOwnLetters = draft.kind === 'notice';
  const steps = hasOwnLetters || isForPen(draft) ? FOR_PEN : [{ row: ROW_AMONG_TEXT }];
  for (const { row = 0, letters = 0 } of steps) {
    while (writingRow < row) {
      writingRow += PEN_STEP.row;
      yield { ...draft, writingRow, theme };
    }
    while (!hasOwnLetters && theme.base < letters) {
      theme = { ...theme, base: theme.base + PEN_STEP.letters, hasLargeTables: true };
      yield { ...draft, writingRow, theme };
    }
  }
}

/** Whether one of its lines to write on would go on in the next one, torn from its name. */
function breaksLine(draft: Draft): boolean {
  const room = textRoom(draft).width / (draft.theme.base * LETTER);
  return textsIn(draft.body)
    .flatMap((runs) => textOf(runs).split('\n'))
    .some((line) => BLANK_LINE.test(line) && !ONLY_LINE.test(line) && line.length > room);
}

/** Whoever writes by hand gets the room that the pages have left. */
export function withRoomToWrite(draft: Draft): Draft {
  if (sparesPage(draft)) return draft;
  if (!draft.body.some((block) => block.type === 'table' && linesOf(block) === 'form') && !isForPen(draft))
    return draft;
  const usual = pagesFilled(draft);
  const fits = (spaced: Draft) =>
    pagesFilled(spaced).every((pages, at) => {
      const before = usual[at] ?? 0;
      return pages <= Math.max(before, Math.ceil(before) * FILLED_BY_PEN);
    }) &&
    !isTooWide(spaced) &&
    (spaced.theme.base === draft.theme.base || !breaksLine(spaced));
  let chosen = draft;
  for (const spaced of roomier(draft)) {
    if (!fits(spaced)) break;
    chosen = spaced;
  }
  return chosen;
}
