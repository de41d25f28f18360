// What every writer works out first: the parsed text, with its title, kind, look and layout.
import { isRtl } from '../../../../shared/language/direction.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { parseMarkdown, titleOf, type MdBlock } from '../markdown/blocks.ts';
import { plainText } from '../markdown/inline.ts';
import { detectKind, type DocumentKind, kindLabel } from './kinds.ts';
import { dateLine, layoutFor, type DocLayout, type Section } from './layout.ts';
import { themeFor, withAccent, type DocTheme } from './themes.ts';

export interface DocOptions {
  /** Shown in place of the text's own level-1 heading. */
  title?: string;
  author?: string;
  /** Word: a title block also when the text has no title. */
  titlePage?: boolean;
  /** "report", "plan", "letter", "cv" or "notes". Left out, the text tells. */
  kind?: string;
  /** Six hexadecimal digits. */
  accent?: string;
  /** Of the date line. Now when left out. */
  date?: Date;
  landscape?: boolean;
  /** PDF: a footer with the title and the page's number. */
  pageNumbers?: boolean;
}

export interface Draft {
  /** Inline Markdown. */
  title: string;
  hasOwnTitle: boolean;
  subtitle: string;
  body: MdBlock[];
  sections: Section[];
  kind: DocumentKind;
  /** Above the title. Empty where the kind is only a guess. */
  label: string;
  theme: DocTheme;
  rtl: boolean;
  layout: DocLayout;
  date: string;
}

const MAX_SUBTITLE = 220;

/** A document begins with its title, and then perhaps a sentence about itself. */
function splitHead(blocks: MdBlock[]): Pick<Draft, 'hasOwnTitle' | 'subtitle' | 'body'> {
  if (titleOf(blocks) === undefined) return { hasOwnTitle: false, subtitle: '', body: blocks };
  const body = blocks.slice(blocks.findIndex(({ kind }) => kind === 'heading') + 1);
  const [first] = body;
  const isSubtitle = first?.kind === 'paragraph' && plainText(first.text).length <= MAX_SUBTITLE;
  return isSubtitle
    ? { hasOwnTitle: true, subtitle: first.text, body: body.slice(1) }
    : { hasOwnTitle: true, subtitle: '', body };
}

export function prepareDraft(markdown: string, options: DocOptions): Draft {
  const title = options.title?.trim() || titleOf(parseMarkdown(markdown)) || 'Document';
  const kind = detectKind(markdown, title, options.kind);
  const blocks = parseMarkdown(markdown, { keepsShortLines: kind === 'letter' });
  const rtl = isRtl(markdown);
  const head = splitHead(blocks);
  const sections = head.body.flatMap((block) =>
    block.kind === 'heading' ? [{ level: block.level, text: plainText(block.text) }] : [],
  );
  return {
    title,
    ...head,
    sections,
    kind,
    label: options.kind?.trim().toLowerCase() === kind ? kindLabel(kind, rtl) : '',
    theme: withAccent(themeFor(kind), options.accent),
    rtl,
    layout: layoutFor(kind, { words: splitWords(plainText(markdown)).length, sections }),
    date: dateLine(options.date ?? new Date(), rtl),
  };
}

export const CONTENTS_TITLE = (rtl: boolean) => (rtl ? 'المحتويات' : 'Contents');

const TASK = /^\[([ xX])\]\s+(.*)$/s;

/** The box of a task, such as "- [x] Done", and its text. Null for any other text. */
export function readTask(text: string): { box: '☐' | '☑'; text: string } | null {
  const [, mark, rest = ''] = TASK.exec(text) ?? [];
  return mark === undefined ? null : { box: mark === ' ' ? '☐' : '☑', text: rest };
}
