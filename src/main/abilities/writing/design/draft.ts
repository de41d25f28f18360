// What every writer works out first: the parsed text, with its title, kind, look and layout.
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { parseInline, parseMarkdown } from '../../../../shared/markdown/parse.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { ARABIC } from '../../../../shared/times/words/arabic.ts';
import { ENGLISH } from '../../../../shared/times/words/english.ts';
import { asMarkdown, SIDE_BY_SIDE } from '../text/dialect.ts';
import { settleLineBreaks } from '../text/line-breaks.ts';
import type { Pictures } from '../text/pictures.ts';
import { textOf, textsIn } from '../text/spans.ts';
import { detectKind, type DocumentKind } from './kinds.ts';
import { dateLine, layoutFor, type DocLayout, type Section } from './layout.ts';
import { languageOf } from './language.ts';
import { headAt, withRoomToSign } from './letter.ts';
import { isBlank, isToFillIn, needsLandscape } from './table-layout.ts';
import { noticeTheme, tableType, themeFor, withAccent, type DocTheme } from './themes.ts';

export interface DocOptions {
  /** Shown in place of the text's own level-1 heading. */
  title?: string;
  /** What the file is called where the text has no title. It is not shown in the text. */
  name?: string;
  /** Word: shows that name as the title of a text that has none. */
  titlePage?: boolean;
  author?: string;
  /** "report", "plan", "letter", "cv", "notes" or "notice". Left out, the text tells. */
  kind?: string;
  /** Six hexadecimal digits. */
  accent?: string;
  /** Of the date line. Now when left out. */
  date?: Date;
  /** Left out, a table that is too wide for an upright page turns it. */
  landscape?: boolean;
  /** PDF: in closer lines, to spare a page that would hold next to nothing. */
  isTight?: boolean;
  /** PDF: a footer with the title and the page's number. */
  pageNumbers?: boolean;
  /** Those that the text shows, by their addresses in it. */
  pictures?: Pictures;
}

export interface Draft {
  /** Empty where the text has none to show. */
  title: InlineRun[];
  /** For the file's properties, and never empty. */
  name: string;
  subtitle: InlineRun[];
  body: MarkdownBlock[];
  sections: Section[];
  kind: DocumentKind;
  theme: DocTheme;
  rtl: boolean;
  /** Lists that run from right to left, whatever their own words do. */
  listsFromRight: ReadonlySet<MarkdownBlock>;
  locale: string;
  landscape: boolean;
  layout: DocLayout;
  /** How many blocks stand before the title. None does, but for a letter's addresses. */
  titleAfter: number;
  contentsTitle: string;
  isTight: boolean;
  /** Empty where the text has a date of its own. */
  date: string;
  pictures: Pictures;
}

const MAX_SUBTITLE = 220;

/** The place of a level-1 heading that nothing but rules stands before, or -1. */
function titleAt(blocks: readonly MarkdownBlock[]): number {
  const first = blocks.findIndex(({ type }) => type !== 'hr');
  const block = blocks[first];
  return block?.type === 'h' && block.level === 1 ? first : -1;
}

/** Where something is to be written by hand. */
export const BLANK_LINE = /_{4,}/;

/** A line with nothing before it is signed on, or takes a whole sentence. */
export const writingRoom = (text: string): 'sign' | 'write' | '' =>
  /^\s*_{4,}/.test(text) ? 'sign' : BLANK_LINE.test(text) ? 'write' : '';

/** A document begins with its title, and then perhaps a sentence about itself. "Dear Sam,", "Date: …" and "between" are none. */
function subtitleOf(first: MarkdownBlock | undefined): InlineRun[] {
  if (first?.type !== 'p') return [];
  const text = textOf(first.c);
  return text.length <= MAX_SUBTITLE &&
    !/^(?:\p{Ll}+|\p{Script=Arabic}+)$|\n|[,:،]\s*$|^[\p{L} ]{1,25}:/u.test(text) &&
    !BLANK_LINE.test(text)
    ? first.c
    : [];
}

const YEAR = String.raw`(?<!\d)(?:19|20)\d\d(?!\d)`;
const MONTH = anyOf([...ENGLISH.month, ...ARABIC.month].map(([names]) => names).join());
const DATE = new RegExp(
  `${YEAR}|\\d(?:st|nd|rd|th)?\\s+${MONTH}${WORD_END}|${WORD_START}${MONTH}\\s+\\d`,
  'iu',
);
const LINES_AT_HEAD = 8;

const LONGEST_DATE_LINE = 45;

/**
 * An invoice or minutes say at their head which day they are of, and a letter in a line above its greeting. On a form or a
 * contract it is written by hand.
 */
function hasOwnDate(blocks: readonly MarkdownBlock[], kind: DocumentKind): boolean {
  const isLetter = kind === 'letter';
  const head = textsIn(isLetter ? blocks.slice(0, headAt(blocks)) : blocks).slice(0, LINES_AT_HEAD);
  const lines = head.flatMap((runs) => textOf(runs).split('\n'));
  const texts = isLetter ? lines : textsIn(blocks).map(textOf);
  if (texts.some((text) => BLANK_LINE.test(text))) return true;
  return lines.some(
    (line) => (!isLetter || line.length <= LONGEST_DATE_LINE) && DATE.test(normalizeArabic(line)),
  );
}

/** The cells of a row stand on one line. */
const linesIn = (blocks: readonly MarkdownBlock[]) =>
  blocks.flatMap((block) =>
    block.type === 'table'
      ? [block.head, ...block.rows].map(() => ' ')
      : textsIn([block]).flatMap((runs) => textOf(runs).split('\n')),
  );

/** In a text from right to left, the lists that stand at the right: also "C++" and ".NET" below an Arabic heading. */
function listsFromRight(blocks: readonly MarkdownBlock[]): Set<MarkdownBlock> {
  const found = new Set<MarkdownBlock>();
  let isFromRight = true;
  for (const block of blocks) {
    if (block.type === 'h' || block.type === 'p') isFromRight = runsRtl(textOf(block.c), isFromRight);
    else if (block.type === 'list' && isFromRight) found.add(block);
  }
  return found;
}

const tablesIn = (blocks: readonly MarkdownBlock[]) => blocks.filter((block) => block.type === 'table');

type Table = Extract<MarkdownBlock, { type: 'table' }>;

/** A first row without words names no columns. It is empty, or has lines to sign on. */
export function rowsOf({ head, rows }: Table): { head?: Table['head']; rows: Table['rows'] } {
  const texts = head.map((cell) => textOf(cell).trim());
  if (texts.some((text) => !isBlank(text))) return { head, rows };
  return { rows: texts.some((text) => text && text !== SIDE_BY_SIDE) ? [head, ...rows] : rows };
}

export function tableTexts({ head, rows }: Table): string[][] {
  return [head, ...rows].map((row) => row.map(textOf));
}

/** What a table's lines are for: to be read along, to write between, or nothing, as around signatures. */
export function linesOf(table: Table): 'usual' | 'form' | 'bare' {
  const texts = tableTexts(table);
  if (texts.some((row) => row.some((cell) => BLANK_LINE.test(cell)) && row.every(isBlank))) return 'bare';
  if (texts[0]?.every((cell) => cell === SIDE_BY_SIDE)) return 'bare';
  return isToFillIn(texts) ? 'form' : 'usual';
}

/** A row with nothing in it that is the only one is to be signed in, or takes a longer answer. */
export const isToSignIn = (rows: Table['rows']) =>
  rows.length === 1 && rows.every((cells) => cells.every((cell) => !textOf(cell).trim()));

export function prepareDraft(markdown: string, options: DocOptions): Draft {
  const blocks = settleLineBreaks(parseMarkdown(asMarkdown(markdown)));
  const at = titleAt(blocks);
  const heading = blocks[at];
  const own = heading?.type === 'h' ? heading.c : [];
  const given = options.title?.trim() || (options.titlePage && own.length === 0 && options.name?.trim());
  const asked = given ? parseInline(given) : own;
  const kind = detectKind(markdown, textOf(asked), options.kind, options.name);
  // The name that a letter goes by is not written above it.
  const title = kind === 'letter' && own.length === 0 ? [] : asked;
  const rest = blocks.slice(at + 1);
  const subtitle = title.length > 0 && kind !== 'letter' ? subtitleOf(rest[0]) : [];
  const text = subtitle.length > 0 ? rest.slice(1) : rest;
  const body = kind === 'letter' ? withRoomToSign(text) : text;
  const sections = body.flatMap((block) =>
    block.type === 'h' ? [{ level: block.level, text: textOf(block.c) }] : [],
  );
  const rtl = isRtl(markdown);
  const { locale, contents: contentsTitle } = languageOf(markdown, rtl);
  const usual = withAccent(themeFor(kind), options.accent);
  const theme = kind === 'notice' ? noticeTheme(usual, linesIn(blocks)) : usual;
  const isDated =
    kind !== 'cv' &&
    (title.length > 0 || kind === 'letter') &&
    !hasOwnDate(kind === 'letter' ? rest : blocks, kind);
  return {
    title,
    name: textOf(asked) || options.name?.trim() || 'Document',
    subtitle,
    body,
    sections,
    kind,
    theme,
    rtl,
    listsFromRight: rtl ? listsFromRight(body) : new Set(),
    locale,
    contentsTitle,
    isTight: options.isTight === true,
    titleAfter: kind === 'letter' ? headAt(body) : 0,
    landscape:
      options.landscape ??
      tablesIn(body).some((table) => needsLandscape(tableTexts(table), tableType(theme))),
    layout: layoutFor(kind, { words: splitWords(textsIn(blocks).map(textOf).join(' ')).length, sections }),
    date: isDated ? dateLine(options.date ?? new Date(), locale) : '',
    pictures: options.pictures ?? {},
  };
}
