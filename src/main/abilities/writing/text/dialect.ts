// What models write into Markdown that is none: formulas, a few HTML tags, page breaks, sizes of pictures. Here it is
// brought into a form that the Markdown reader hands on.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';

/** Code stays as it is written. */
const CODE =
  /(^ {0,3}(?=(`{3,}|~{3,}))\2[^]*?(?:^ {0,3}\2[^\n]*$|(?![^])))|(?<!`)(`+)(?!`)[^]*?[^`]\3(?!`)/gm;

/** The reader takes these letters of nobody's alphabet for a word, whatever they stand for. */
const HIDDEN_FROM = 0xf0000;
const hidden = (text: string) =>
  Array.from(text, (letter) =>
    String.fromCodePoint(HIDDEN_FROM + ((letter.codePointAt(0) ?? 0) % 0xfffe)),
  ).join('');
export const HIDDEN = /([\u{F0000}-\u{FFFFD}]+)/u;
export const unhidden = (text: string) =>
  Array.from(text, (letter) =>
    String.fromCodePoint((letter.codePointAt(0) ?? HIDDEN_FROM) - HIDDEN_FROM),
  ).join('');

const GROUP = String.raw`\{(?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*\}`;
const MARKED_FORMULA =
  /\$\$([^$]+)\$\$|\\\[([^]+?)\\\]|\\\(([^]+?)\\\)|(?<![\\$\w])\$(?![\s$])([^$\n]+?)(?<![\s\\])\$(?![\d$])/g;
/** Outside of the marks of a formula: what can be nothing else. */
const BARE_FORMULA = new RegExp(
  String.raw`\\(?:[dt]?frac\s*${GROUP}\s*${GROUP}|sqrt\s*(?:\[\w+\])?${GROUP})|(?<=[\d\s)}])\\(?:times|div|cdot|pm|leq?|geq?|neq?|approx)(?![A-Za-z])`,
  'g',
);
/** Else "$5 or 6$" is an amount. */
const IS_FORMULA = /[\\^_=]|^\p{L}$|^[\d\s.,()]+[-+*/×÷−][\d\s.,()+*/×÷−-]+$/u;

/** Else "\\[x\\]" are brackets that are to stay. */
const HAS_COMMAND = /^(?=.*(?:\\[A-Za-z]|[\^=]))(?!.*\\[^A-Za-z,;:! {}%])/s;

function withFormulas(text: string): string {
  return text
    .replace(MARKED_FORMULA, (written, display, bracket, parenthesis, dollar?: string) => {
      const formula = display ?? bracket ?? parenthesis ?? dollar;
      const isMeant = dollar ? IS_FORMULA.test(dollar) : display || HAS_COMMAND.test(formula);
      return isMeant ? hidden(formula) : written;
    })
    .replace(BARE_FORMULA, hidden);
}

export const PAGE_BREAK = String.raw`\newpage`;
const PAGE_BREAKS = new RegExp(
  [
    String.raw`\\(?:newpage|pagebreak|clearpage)`,
    String.raw`<!--\s*page[- ]?break\s*-->`,
    String.raw`[\[({<-]{0,4} ?page[- ]?break ?[\])}>-]{0,4}`,
    String.raw`<(div|p|br|hr|span)\b[^>]*(?:page-break-(?:after|before)|break-(?:after|before)\s*:\s*page)[^>]*>(?:\s*(?:&nbsp;)?\s*</\2>)?`,
    String.raw`\f`,
  ]
    .map((form) => `(?:${form})`)
    .join('|')
    .replace(/^/, String.raw`^[^\S\n]*(`)
    .replace(/$/, String.raw`)[^\S\n]*$`),
  'gim',
);

/** Only around something: whoever writes about a tag writes it alone. */
const WRAPPERS =
  /<(div|center|p|span|font|small|section|article|header|footer|details|summary)\b[^>]*>([^]*?)<\/\1>/gi;
const BLOCKS = /^(?:div|center|p|section|article|header|footer|details|summary)$/i;
const COMMENT = /<!--[^]*?-->/g;
const IMG = /<img\b([^>]*)>/gi;
/** Its path goes up to the bracket that closes it, since names of files hold blanks, and brackets such as those of "Photo (1).png". */
const PICTURE = new RegExp(
  [
    String.raw`(!\[[^\]]{0,300})\]`,
    String.raw`\([ \t]*([^\s<>()](?:[^<>()\n]|\([^<>()\n]*\)){0,1000}?|<[^<>\n]{1,1000}>)([ \t]+"[^"\n]{0,300}")?[ \t]*\)`,
    String.raw`(?:\{[^}\n]*?width\s*=\s*"?([\d.]+\s*(?:%|px|cm|mm|in|pt)?)"?[^}\n]*\})?`,
  ].join(''),
  'g',
);
/** The Markdown reader would draw a line across the page. */
const LINE_TO_WRITE_ON = /^([^\S\n]*(?:(?:\d{1,3}[.)]|[-*+])[^\S\n]+)?)(_{5,})(?=[^\S\n]*$)/gm;

/** The Markdown reader knows lists by 1, 2, 3 alone. */
const ARABIC_NUMBER = /^([ \t]*)([٠-٩]{1,3})(?=[.)] \S)/gm;

/** A single one below a line of text goes on with it, like "1. Vorsitzende" below a name, or a date at a line's end. A list is announced. */
const NUMBER_IN_TEXT =
  /(?<=^(?![ \t]*(?:[|>#]|[*+-]\s|\d+[.)]\s))[^\n]*[^:\s][ \t]*\n)(\d{1,3})(?=[.)] \S[^\n]*(?:\n(?!(?:\d{1,3}[.)]|[-*+•]) )\S[^\n]*)*(?:\n[ \t]*\n|\n?(?![^])))/gm;
/** Only rows make a table of the line above it. */
const RULE_BELOW_TEXT = /(?<=\S[^\S\n]*)\n(?=[^\S\n]*-{2,}[^\S\n]*(?:\n(?![^\n]*\|)|(?![^])))/g;

/** The head of a table that only holds things side by side. No reader sees it. */
export const SIDE_BY_SIDE = '\u2060';
const GAP = /(?<=\S)(?: {3,}|(?: *\t)+ *)(?=\S)/;
const COLUMNS = new RegExp(
  String.raw`(?:^(?![ \t]*(?:[|>#]|[*+-]\s|\d+[.)]\s)).*${GAP.source}.*(?:\n|$)(?:[ \t]*\n(?=.*${GAP.source}))?)+`,
  'gm',
);

/** Names and lines to sign on that were moved apart with blanks. */
function columnsTable(lines: string): string {
  const rows = lines
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => line.trim().split(GAP));
  const width = widthOfRows(rows);
  const row = (cells: readonly string[]) => `| ${cells.join(' | ')} |`;
  const head = Array.from({ length: width }, () => SIDE_BY_SIDE);
  return `\n${[row(head), row(head.map(() => '---')), ...rows.map(row)].join('\n')}\n\n`;
}

function unwrapped(text: string): string {
  let inside = text;
  for (let depth = 0, before = ''; before !== inside && depth < 5; depth++) {
    before = inside;
    inside = before.replace(WRAPPERS, (_, name: string, content: string) =>
      BLOCKS.test(name) ? `\n\n${content.trim()}\n\n` : content,
    );
  }
  return inside;
}

function pictureTag(attributes: string): string {
  const value = (name: string) =>
    new RegExp(String.raw`\b${name}\s*[=:]\s*["']?\s*([^"';>]+)`, 'i').exec(attributes)?.[1]?.trim() ?? '';
  const width = value('width');
  return `![${value('alt')}${width && `|${width}`}](<${value('src')}>)`;
}

function pictureMark(_: string, words: string, path: string, title = '', width = ''): string {
  return `${words}${width && `|${width}`}](${path.startsWith('<') ? path : `<${path}>`}${title})`;
}

/** A note begins a paragraph of its own. In brackets, its mark would look like that of a source. */
const withFootnotes = (text: string) =>
  text.replace(/^ {0,3}\[\^([^\]\s]+)\]:/gm, '\n<sup>$1</sup>').replace(/\[\^([^\]\s]+)\]/g, '<sup>$1</sup>');

function readable(text: string): string {
  return unwrapped(
    withFootnotes(withFormulas(text)).replace(PAGE_BREAKS, `\n\n${PAGE_BREAK}\n\n`).replace(COMMENT, ''),
  )
    .replace(IMG, (_, attributes: string) => pictureTag(attributes))
    .replace(PICTURE, pictureMark)
    .replace(COLUMNS, columnsTable)
    .replace(ARABIC_NUMBER, (_, indent: string, number: string) => indent + westernDigits(number))
    .replace(NUMBER_IN_TEXT, '$1\\')
    .replace(RULE_BELOW_TEXT, '\n\n')
    .replace(
      LINE_TO_WRITE_ON,
      (_, before: string, line: string) => before + line.replaceAll('_', String.raw`\_`),
    )
    .replace(/&(?:em|en|thin)sp;/g, ' ');
}

/** The text as the Markdown reader is to get it. */
export function asMarkdown(written: string): string {
  let text = '';
  let end = 0;
  for (const { 0: code, index } of written.matchAll(CODE)) {
    text += readable(written.slice(end, index)) + code;
    end = index + code.length;
  }
  return text + readable(written.slice(end));
}
