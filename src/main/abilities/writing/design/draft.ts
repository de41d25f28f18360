// What every writer works out first: the parsed text, with its title, kind, look and layout.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { parseInline, parseMarkdown } from '../../../../shared/markdown/parse.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { asMarkdown } from '../text/dialect.ts';
import { settleLineBreaks } from '../text/line-breaks.ts';
import { withLoneNumbers } from '../text/lone-numbers.ts';
import type { Pictures } from '../text/pictures.ts';
import { allTextIn, textOf, textsIn } from '../text/spans.ts';
import {
  BLANK_LINE,
  isPhoto,
  LEAST_ROW,
  linesOf,
  stripsIn,
  tablesIn,
  tableTexts,
  withLinesApart,
  writingRoom,
} from './by-hand.ts';
import { CLOSENESS } from './closeness.ts';
import { isDated } from './dates.ts';
import { directionsOf, isInBoth, paperRunsRtl, withSidesApart } from './directions.ts';
import { fillingPage, NOTICE, withRoomToWrite } from './fill.ts';
import { detectKind, isInvitation, isShort, type DocumentKind } from './kinds.ts';
import { dateLine, layoutFor, type DocLayout, type Section } from './layout.ts';
import { dateLocale, languageOf, surelyWrittenIn, type CalloutLabels } from './language.ts';
import { hasSubject, headAt, withRoomToSign } from './letter.ts';
import { partedPages } from './page-breaks.ts';
import type { Paper, Sheet } from './paper.ts';
import { isProse } from './prose.ts';
import { needsLandscape, sharedColumns, type Column } from './table-layout.ts';
import { tableType, themeFor, withAccent, type DocTheme } from './themes.ts';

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
  /** A4 where it isn't said. */
  paper?: Paper;
  /** Left out, a table that is too wide for an upright page turns it. */
  landscape?: boolean;
  /** A line around each page. */
  frame?: boolean;
  /** How closely it is set: a place in `CLOSENESS`. */
  closeness?: number;
  /** The most that it may take. Left out, it takes what it needs. */
  pages?: number;
  /** PDF: a footer with the title and the page's number. */
  pageNumbers?: boolean;
  /** Those that the text shows, by their addresses in it. */
  pictures?: Pictures;
}

export interface Draft extends Sheet {
  /** Empty where the text has none to show. */
  title: InlineRun[];
  /** For the file's properties, and never empty. */
  name: string;
  subtitle: InlineRun[];
  /** All of it, as on an invitation. */
  isCentred: boolean;
  /** What is special to each page of a notice, which is a paper of its own. Empty where all are alike. */
  pages: readonly Pick<Draft, 'isCentred'>[];
  body: MarkdownBlock[];
  /** Those that its tables share, so that the dates of a CV stand below each other from one table to the next. */
  columns: ReadonlyMap<MarkdownBlock, readonly Column[]>;
  /** Headings that begin a paper of their own, as on the second of six certificates. */
  titles: ReadonlySet<MarkdownBlock>;
  frame: boolean;
  /** Asked for as a notice, and not only taken for one, as a price list is: its letters may fill the page. */
  isForWall: boolean;
  sections: Section[];
  kind: DocumentKind;
  theme: DocTheme;
  rtl: boolean;
  /** Whether its lists and tables run from right to left. */
  directions: ReadonlyMap<MarkdownBlock, boolean>;
  locale: string;
  /** Its numbers are written ٠-٩, so those of its lists are too. */
  hasArabicDigits: boolean;
  layout: DocLayout;
  /** How many blocks stand before the title, such as a logo or a letter's addresses. */
  titleAfter: number;
  contentsTitle: string;
  /** What callouts are called that run from left to right. */
  callouts: CalloutLabels;
  isTight: boolean;
  /** Of the size that its pictures usually have. */
  pictureShare: number;
  /** The least height of a row to fill in by hand, in points. */
  writingRow: number;
  /** Empty where it bears none, or its text has one. */
  date: string;
  pictures: Pictures;
}

const MAX_SUBTITLE = 220;

const isPicture = (block: MarkdownBlock) =>
  block.type === 'p' && block.c.every(({ t }) => t === 'image' || t === 'br');

/**
 * The place of the text's own title, or -1: its first level-1 heading, if nothing but pictures and rules stands before it, or
 * if it says what was given as the title. Any other is a chapter.
 */
function titleAt(blocks: readonly MarkdownBlock[], given: string): number {
  const at = blocks.findIndex((block) => block.type === 'h' && block.level === 1);
  const heading = blocks[at];
  const isFirst = blocks.slice(0, at).every((block) => block.type === 'hr' || isPicture(block));
  return isFirst || (heading?.type === 'h' && textOf(heading.c) === textOf(parseInline(given))) ? at : -1;
}

/**
 * A document begins with its title, and then perhaps a sentence about itself. "Dear Sam,", "Date: …" and "between" are none, nor
 * is what has words in bold, since its own text says what matters.
 */
function subtitleOf(first: MarkdownBlock | undefined): InlineRun[] {
  if (first?.type !== 'p' || isPicture(first) || first.c.some(({ t }) => t === 'strong')) return [];
  const text = textOf(first.c);
  return text.length <= MAX_SUBTITLE &&
    !/^(?:\p{Ll}+|\p{Script=Arabic}+)$|\n|[,:،]\s*$|^[\p{L} ]{1,25}:/u.test(text) &&
    !BLANK_LINE.test(text)
    ? first.c
    : [];
}

/** A whole sentence below the title may be what matters most, so it is not set back as a few words about the paper are. */
export const isSetBack = ({ subtitle }: Pick<Draft, 'subtitle'>) =>
  !/[.!?؟…]["'»”)]*\s*$/u.test(textOf(subtitle));

/** In a paper in two languages, what says the title once more in the other direction is as much of a title. */
function titleAndSubtitle(
  title: InlineRun[],
  below: InlineRun[],
  text: readonly MarkdownBlock[],
): [title: InlineRun[], subtitle: InlineRun[]] {
  const rtl = runsRtl(textOf(title), false);
  const isOther = runsRtl(textOf(below), rtl) !== rtl && isSetBack({ subtitle: below });
  return isOther && isInBoth(text, rtl) ? [[...title, { t: 'br' }, ...below], []] : [title, below];
}

const isCopyOf = (title: readonly InlineRun[], block: MarkdownBlock) =>
  block.type === 'h' && block.level === 1 && textOf(block.c) === textOf(title);

/** The headings below which a paper goes on in a language that nothing above them was, or may have been, written in. */
function headingsOfLanguages(title: readonly InlineRun[], blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const headings = blocks.flatMap((block, at) => (block.type === 'h' ? at : []));
  const main = runsRtl(textOf(title), false);
  // A title in two languages, such as "CLOSED · مغلق", is that of both.
  const isForBoth = textOf(title)
    .split(/\n|\s[/·•|–—-]\s/)
    .some((part) => runsRtl(part, main) !== main);
  const above = isForBoth ? [{ rtl: !main, locale: '' }] : [];
  return [-1, ...headings].flatMap((start, part) => {
    const heading = blocks[start];
    const own = blocks.slice(Math.max(0, start), headings[part]);
    const rtl = runsRtl(textOf(heading?.type === 'h' ? heading.c : title), false);
    const usual = above.findLast((each) => each.rtl === rtl)?.locale ?? '';
    const locale = surelyWrittenIn(allTextIn(own)) || usual;
    const isOther = above.every(
      (each) => each.rtl !== rtl || (each.locale && locale && each.locale !== locale),
    );
    above.push({ rtl, locale });
    return heading && isOther ? [heading] : [];
  });
}

/**
 * A heading begins the paper once more where two copies stand on a sheet. A notice has such a title on each of its pages, and
 * for each of its languages.
 */
function titlesIn(
  title: readonly InlineRun[],
  kind: DocumentKind,
  blocks: readonly MarkdownBlock[],
): Set<MarkdownBlock> {
  const ofLanguages = kind === 'notice' ? headingsOfLanguages(title, blocks) : [];
  const isTitle = (block: MarkdownBlock) =>
    isCopyOf(title, block) ||
    ofLanguages.includes(block) ||
    (kind === 'notice' && block.type === 'h' && block.level === 1);
  return new Set(title.length > 0 ? blocks.filter(isTitle) : []);
}

/** The head of another paper in the same file. */
export const headOf = (draft: Draft, block: Extract<MarkdownBlock, { type: 'h' }>): Draft => ({
  ...draft,
  title: block.c,
  subtitle: [],
  date: '',
});

/** Its pages are papers of their own, and nobody counts them. */
export const isCounted = ({ kind, isCentred, titles }: Draft) =>
  kind !== 'notice' || (!isCentred && titles.size === 0);

/** "Trainer: ____" */
const isLineWithName = (block: MarkdownBlock) =>
  block.type === 'p' && writingRoom(textOf(block.c)) === 'write';

/** Whether it is for a glance, as short lines are. Forms and whatever is looked up in lists and tables begin at the start. */
const isForGlance = (block: MarkdownBlock): boolean => {
  if (block.type === 'h' || block.type === 'hr') return true;
  if (block.type === 'quote') return block.blocks.every(isForGlance);
  if (block.type === 'table') return isPhoto(block) || stripsIn(block) !== null || linesOf(block) === 'bare';
  return block.type === 'p' && textOf(block.c) !== '' && !isLineWithName(block);
};

const MOST_TO_SIGN = 2;

/** What is for a glance stands in the middle of its page. A line or two to sign at its end make no form of it. */
function isInMiddle(blocks: readonly MarkdownBlock[]): boolean {
  const text = blocks.slice(0, blocks.findLastIndex((block) => !isLineWithName(block)) + 1);
  const isSigned = text.length > 0 && blocks.length - text.length <= MOST_TO_SIGN;
  return (isSigned ? text : blocks).every(isForGlance) && !isProse(blocks);
}

/** What stands side by side without lines, such as names to sign above, is no table to its reader. */
function columnsIn(blocks: readonly MarkdownBlock[]): Map<MarkdownBlock, Column[]> {
  const tables = tablesIn(blocks);
  // What is written by hand needs other widths than what is read.
  const alike = (['usual', 'form'] as const).map((lines) =>
    tables.filter((table) => linesOf(table) === lines),
  );
  return new Map(
    alike.flatMap((each) => {
      const shared = sharedColumns(each.map(tableTexts));
      return each.map((table, at): [MarkdownBlock, Column[]] => [table, shared[at] ?? []]);
    }),
  );
}

/** The pages of a notice up to the next title are one paper, in one manner. */
function pagesOfNotice({ body: whole, titles }: Draft): Draft['pages'] {
  const bodies = partedPages(whole);
  if (bodies.length < 2) return [];
  const papers: MarkdownBlock[][][] = [];
  for (const body of bodies) {
    const last = papers.at(-1);
    if (last && !body.some((block) => titles.has(block))) last.push(body);
    else papers.push([body]);
  }
  return papers.flatMap((paper) => {
    const isCentred = isInMiddle(paper.flat());
    return paper.map(() => ({ isCentred }));
  });
}

/** The draft as it holds for each block of the body, where its pages differ. */
export function draftsOfBlocks(draft: Draft): ReadonlyMap<MarkdownBlock, Draft> {
  if (draft.pages.length === 0) return new Map();
  return new Map(
    partedPages(draft.body).flatMap((blocks, page) => {
      const own = { ...draft, ...draft.pages[page] };
      return blocks.map((block): [MarkdownBlock, Draft] => [block, own]);
    }),
  );
}

/** That of a date above `below`, which is written as what follows it, however much of `all` is in another language. */
function localeAbove(
  below: readonly MarkdownBlock[],
  all: readonly MarkdownBlock[],
  around: boolean,
): string {
  const first = textsIn(below)
    .map(textOf)
    .find((text) => /\p{L}/u.test(text));
  const rtl = runsRtl(first ?? '', around);
  const own = textsIn(all)
    .map(textOf)
    .filter((text) => runsRtl(text, rtl) === rtl)
    .join('\n');
  return dateLocale(own, languageOf(own, rtl).locale);
}

const countOf = (pattern: RegExp, text: string) => text.match(pattern)?.length ?? 0;

export function prepareDraft(markdown: string, options: DocOptions): Draft {
  const blocks = withLinesApart(withLoneNumbers(settleLineBreaks(parseMarkdown(asMarkdown(markdown)))));
  const at = titleAt(blocks, options.title?.trim() ?? '');
  const heading = blocks[at];
  const own = heading?.type === 'h' ? heading.c : [];
  const given = options.title?.trim() || (options.titlePage && own.length === 0 && options.name?.trim());
  const asked = given ? parseInline(given) : own;
  // A frame is drawn around a card, also where that begins like a letter.
  const framed = options.frame && isShort(markdown) ? 'notice' : '';
  const kind = detectKind(markdown, textOf(asked), options.kind?.trim() || framed, options.name);
  // That of a letter is its subject. The name that its file goes by is not written above it.
  const isNamed = kind === 'letter' && own.length === 0 && (!options.title?.trim() || hasSubject(blocks));
  const title = isNamed ? [] : asked;
  const above = blocks.slice(0, Math.max(0, at)).filter(({ type }) => type !== 'hr');
  const rest = blocks.slice(at + 1);
  const titles = titlesIn(title, kind, rest);
  // What is read at a glance begins with its first line, as in "This is to certify that", and a speech with its first sentence.
  const isAllText = kind === 'letter' || (kind === 'notice' && (isInMiddle(rest) || isProse(rest)));
  const hasSubtitle = titles.size === 0 && !isAllText;
  const below = title.length > 0 && hasSubtitle ? subtitleOf(rest[0]) : [];
  const text = withSidesApart(below.length > 0 ? rest.slice(1) : rest);
  const [shownTitle, subtitle] = titleAndSubtitle(title, below, text);
  const whole = [...above, ...text];
  const body = kind === 'letter' ? withRoomToSign(whole) : whole;
  const sections = body.flatMap((block) =>
    block.type === 'h' ? [{ level: block.level, text: textOf(block.c) }] : [],
  );
  const rtl = paperRunsRtl(blocks);
  const { locale, contents: contentsTitle } = languageOf(markdown, rtl);
  const { isTight, pictures, letters } = CLOSENESS[options.closeness ?? 0] ?? {
    isTight: false,
    pictures: 1,
    letters: 1,
  };
  const usual = withAccent(themeFor(kind), options.accent);
  const theme = { ...usual, base: roundTo(usual.base * letters, 1), hasLargeTables: kind === 'notice' };
  const allText = textsIn(blocks).map(textOf).join(' ');
  const words = splitWords(allText).length;
  const layout = layoutFor(kind, { words, sections });
  const titleAfter = kind === 'letter' ? headAt(body) : above.length;
  // An invitation to all names the day that it is for. One to a single person has their address.
  const isToAll =
    kind === 'letter' && isInvitation(textOf(title)) && body.slice(0, titleAfter).every(isPicture);
  const { paper = 'A4' } = options;
  const draft: Draft = {
    title: shownTitle,
    name: textOf(asked) || options.name?.trim() || 'Document',
    subtitle,
    isCentred: kind === 'notice' && isInMiddle(body),
    pages: [],
    body,
    columns: columnsIn(body),
    titles,
    frame: options.frame === true,
    isForWall: options.kind?.trim().toLowerCase() === 'notice',
    sections,
    kind,
    theme,
    rtl,
    directions: directionsOf(body, [title, subtitle], rtl),
    locale,
    hasArabicDigits: rtl && countOf(/[٠-٩]/g, markdown) > countOf(/[0-9]/g, allText),
    contentsTitle,
    callouts: languageOf(markdown, false).callouts,
    isTight,
    pictureShare: pictures,
    writingRow: LEAST_ROW,
    titleAfter,
    paper,
    landscape:
      options.landscape ??
      tablesIn(body).some((table) => needsLandscape(tableTexts(table), tableType(theme), paper)),
    layout,
    date:
      isToAll || !isDated(kind, layout, kind === 'letter' ? [...above, ...rest] : blocks)
        ? ''
        : dateLine(options.date ?? new Date(), localeAbove(body.slice(titleAfter), blocks, rtl)),
    pictures: options.pictures ?? {},
  };
  if (kind !== 'notice') return withRoomToWrite(draft);
  const roomy = { ...draft, isTight: false, pictureShare: 1 };
  const filled = withRoomToWrite(fillingPage(roomy, options.landscape === undefined));
  const share = (options.closeness ?? 0) / (CLOSENESS.length - 1);
  // Its large letters give way first, down to those of any other paper.
  const base = roundTo(filled.theme.base + share * (theme.base - filled.theme.base), 1);
  return {
    ...filled,
    pages: pagesOfNotice(filled),
    isTight: filled.isTight || (isTight && base <= NOTICE.least),
    pictureShare: pictures,
    theme: { ...filled.theme, base },
  };
}
