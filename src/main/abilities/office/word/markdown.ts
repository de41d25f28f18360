// A request's paragraphs as Markdown, from which the document is written where there is no Word.
import type { WordParagraph } from './word-actions.ts';

const HEADINGS: ReadonlyMap<string, string> = new Map([
  ['title', '# '],
  ['heading 1', '# '],
  ['heading 2', '## '],
  ['subtitle', '## '],
  ['heading 3', '### '],
]);
const MARKS: ReadonlyMap<string, string> = new Map([
  ['list bullet', '- '],
  ['list number', '1. '],
  ['quote', '> '],
]);

const HARD_BREAK = '  \n';

/** The text stands in Word as it was given, so nothing in it may be taken for a mark. */
function literal(text: string, lineBreak = ' '): string {
  return text
    .trim()
    .replace(/[\\`*_[\]()#+\-.!|>~=$]/g, String.raw`\$&`)
    .replace(/\s*\n\s*/g, lineBreak)
    .replace(/ (?= {2})/g, '\u00A0');
}

const styleKey = ({ style = '' }: WordParagraph) => style.trim().toLowerCase();

/** The first paragraph is the document's title by itself. */
export function beginsWithTitle([first]: readonly WordParagraph[]): boolean {
  return first !== undefined && HEADINGS.get(styleKey(first)) === '# ';
}

export function paragraphsToMarkdown(paragraphs: readonly WordParagraph[]): string {
  const blocks = paragraphs.map((paragraph) => {
    const heading = HEADINGS.get(styleKey(paragraph));
    if (heading) return heading + literal(paragraph.text);
    const mark = MARKS.get(styleKey(paragraph)) ?? '';
    const text = literal(paragraph.text, mark ? ' ' : HARD_BREAK);
    return mark + (paragraph.bold ? `**${text}**` : text);
  });
  return blocks.join('\n\n');
}
