// What every writer works out first: the parsed text, with its title, kind, look and layout.
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { parseInline, parseMarkdown } from '../../../../shared/markdown/parse.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { ARABIC } from '../../../../shared/times/words/arabic.ts';
import { ENGLISH } from '../../../../shared/times/words/english.ts';
import { settleLineBreaks } from '../text/line-breaks.ts';
import type { Pictures } from '../text/pictures.ts';
import { textOf, textsIn } from '../text/spans.ts';
import { detectKind, type DocumentKind } from './kinds.ts';
import { dateLine, layoutFor, type DocLayout, type Section } from './layout.ts';
import { needsLandscape } from './table-layout.ts';
import { tableType, themeFor, withAccent, type DocTheme } from './themes.ts';

export interface DocOptions {
  /** Shown in place of the text's own level-1 heading. */
  title?: string;
  /** What the file is called where the text has no title. It is not shown in the text. */
  name?: string;
  author?: string;
  /** "report", "plan", "letter", "cv" or "notes". Left out, the text tells. */
  kind?: string;
  /** Six hexadecimal digits. */
  accent?: string;
  /** Of the date line. Now when left out. */
  date?: Date;
  /** Left out, a table that is too wide for an upright page turns it. */
  landscape?: boolean;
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
  landscape: boolean;
  layout: DocLayout;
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

/** A document begins with its title, and then perhaps a sentence about itself. "Dear Sam," and "Date: …" are none. */
function subtitleOf(first: MarkdownBlock | undefined): InlineRun[] {
  if (first?.type !== 'p') return [];
  const text = textOf(first.c);
  return text.length <= MAX_SUBTITLE && !/\n|[,:،]\s*$/.test(text) ? first.c : [];
}

const YEAR = String.raw`(?<!\d)(?:19|20)\d\d(?!\d)`;
const MONTH = anyOf([...ENGLISH.month, ...ARABIC.month].map(([names]) => names).join());
const DATE = new RegExp(
  `${YEAR}|\\d(?:st|nd|rd|th)?\\s+${MONTH}${WORD_END}|${WORD_START}${MONTH}\\s+\\d`,
  'iu',
);
const LINES_AT_HEAD = 8;

/** An invoice or minutes say at their head which day they are of. */
function hasOwnDate(blocks: readonly MarkdownBlock[]): boolean {
  const head = textsIn(blocks).slice(0, LINES_AT_HEAD).map(textOf).join('\n');
  return DATE.test(normalizeArabic(head));
}

const tablesIn = (blocks: readonly MarkdownBlock[]) => blocks.filter((block) => block.type === 'table');

export function tableTexts({ head, rows }: Extract<MarkdownBlock, { type: 'table' }>): string[][] {
  return [head, ...rows].map((row) => row.map(textOf));
}

export function prepareDraft(markdown: string, options: DocOptions): Draft {
  const blocks = settleLineBreaks(parseMarkdown(markdown));
  const at = titleAt(blocks);
  const heading = blocks[at];
  const own = heading?.type === 'h' ? heading.c : [];
  const asked = options.title?.trim() ? parseInline(options.title.trim()) : own;
  const kind = detectKind(markdown, textOf(asked), options.kind);
  // The name that a letter goes by is not written above it.
  const title = kind === 'letter' && own.length === 0 ? [] : asked;
  const rest = blocks.slice(at + 1);
  const subtitle = title.length > 0 && kind !== 'letter' ? subtitleOf(rest[0]) : [];
  const body = subtitle.length > 0 ? rest.slice(1) : rest;
  const sections = body.flatMap((block) =>
    block.type === 'h' ? [{ level: block.level, text: textOf(block.c) }] : [],
  );
  const rtl = isRtl(markdown);
  const theme = withAccent(themeFor(kind), options.accent);
  const isDated = kind !== 'cv' && (title.length > 0 || kind === 'letter') && !hasOwnDate(blocks);
  return {
    title,
    name: textOf(asked) || options.name?.trim() || 'Document',
    subtitle,
    body,
    sections,
    kind,
    theme,
    rtl,
    landscape:
      options.landscape ??
      tablesIn(body).some((table) => needsLandscape(tableTexts(table), tableType(theme))),
    layout: layoutFor(kind, { words: splitWords(textsIn(blocks).map(textOf).join(' ')).length, sections }),
    date: isDated ? dateLine(options.date ?? new Date(), rtl) : '',
    pictures: options.pictures ?? {},
  };
}

export const CONTENTS_TITLE = (rtl: boolean) => (rtl ? 'المحتويات' : 'Contents');
