// The styles that a workbook's cells refer to by number, and the number formats in them.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { attribute, elementsOf, spliced, tagsOf, type XmlElement } from '../formats/xml.ts';
import { localName } from './placed-cells.ts';

/** Those that a workbook does not write down. Spreadsheets show the dates among them in the way of the user's country. */
const BUILT_IN: ReadonlyMap<number, string> = new Map([
  [0, 'General'],
  [1, '0'],
  [2, '0.00'],
  [3, '#,##0'],
  [4, '#,##0.00'],
  [9, '0%'],
  [10, '0.00%'],
  [14, 'm/d/yyyy'],
  [20, 'h:mm'],
  [21, 'h:mm:ss'],
  [22, 'm/d/yyyy h:mm'],
  [45, 'mm:ss'],
  [46, '[h]:mm:ss'],
  [47, 'mm:ss.0'],
  [49, '@'],
]);
/** Other dates and times, East Asian ones included. */
const DATES = [
  [14, 22],
  [27, 36],
  [50, 58],
] as const;
const FIRST_OWN = 164;
const USUAL_SIZE = 11;

export const GENERAL = 'General';
export const TEXT = '@';

/** The number of a format that needs not be written down. */
export function builtInFormat(code: string): number | undefined {
  return [...BUILT_IN].find(([, known]) => known === code)?.[0];
}

export class CellStyles {
  readonly #xml: string;
  /** By their number. */
  readonly #formats: Map<number, string>;
  /** By the number that a cell gives. */
  readonly #styles: XmlElement[];
  readonly #fonts: { size: number; isBold: boolean }[];
  readonly #known: { formats: number; styles: number };

  /** From the text of the workbook's part "styles". */
  constructor(xml: string) {
    this.#xml = xml;
    this.#formats = new Map(
      Array.from(elementsOf(xml, 'numFmt'), (format) => [
        Number(attribute(format, 'numFmtId')),
        attribute(format, 'formatCode'),
      ]),
    );
    const [{ content = '' } = {}] = elementsOf(xml, 'cellXfs');
    this.#styles = [...elementsOf(content, 'xf')];
    const [{ content: fonts = '' } = {}] = elementsOf(xml, 'fonts');
    this.#fonts = Array.from(elementsOf(fonts, 'font'), (font) => {
      const [size] = elementsOf(font.content, 'sz');
      const isBold = /<(?:\w+:)?b(?:\s+val=["'](?:1|true)["'])?\s*\/?>/.test(font.content);
      return { size: Number(size && attribute(size, 'val')) || USUAL_SIZE, isBold };
    });
    this.#known = { formats: this.#formats.size, styles: this.#styles.length };
  }

  /** The format of each style. */
  get formats(): string[] {
    return this.#styles.map((_, style) => this.formatOf(style));
  }

  formatOf(style: number): string {
    const written = this.#styles[style];
    const id = written ? Number(attribute(written, 'numFmtId')) : 0;
    const isDate = DATES.some(([from, to]) => id >= from && id <= to);
    return this.#formats.get(id) ?? BUILT_IN.get(id) ?? (isDate ? 'm/d/yyyy' : GENERAL);
  }

  fontOf(style: number): { size: number; isBold: boolean } {
    const written = this.#styles[style];
    return (
      this.#fonts[written ? Number(attribute(written, 'fontId')) : 0] ?? { size: USUAL_SIZE, isBold: false }
    );
  }

  /** The number of a style that differs from `style` in its number format alone. */
  withFormat(style: number, code: string): number {
    if (this.formatOf(style) === code) return style;
    const { attributes = 'fontId="0" fillId="0" borderId="0" xfId="0"', content = '' } =
      this.#styles[style] ?? {};
    const others = attributes.replace(
      /(?:^|\s)(?:numFmtId|applyNumberFormat)\s*=\s*(?:"[^"]*"|'[^']*')/g,
      '',
    );
    const wanted = [`numFmtId="${this.#idOf(code)}"`, others.trim(), 'applyNumberFormat="1"']
      .filter(Boolean)
      .join(' ');
    return this.#numberOf({ attributes: wanted, content });
  }

  #numberOf(style: XmlElement): number {
    const found = this.#styles.findIndex(
      (known) => known.attributes === style.attributes && known.content === style.content,
    );
    return found >= 0 ? found : this.#styles.push(style) - 1;
  }

  /** Whether two styles differ in their borders alone, as those of a list's last row and of the row before it may. */
  differInBorders(one: number, other: number): boolean {
    const [first, second] = [one, other].map((style) => {
      const { attributes = '', content = '' } = this.#styles[style] ?? {};
      return attributes.replace(/\s?\b(?:borderId|applyBorder)\s*=\s*(?:"[^"]*"|'[^']*')/g, '') + content;
    });
    return one !== other && first === second;
  }

  #idOf(code: string): number {
    const known = builtInFormat(code) ?? [...this.#formats].find(([, own]) => own === code)?.[0];
    if (known !== undefined) return known;
    const id = Math.max(FIRST_OWN - 1, ...this.#formats.keys()) + 1;
    this.#formats.set(id, code);
    return id;
  }

  /** The part as it was, with what has been added. */
  get xml(): string {
    const formats = [...this.#formats].slice(this.#known.formats);
    const styles = this.#styles.slice(this.#known.styles);
    const prefix = /<(\w+:)?cellXfs[\s>]/.exec(this.#xml)?.[1] ?? '';
    const withStyles = appended(
      this.#xml,
      'cellXfs',
      styles.map(({ attributes, content }) =>
        content ? `<${prefix}xf ${attributes}>${content}</${prefix}xf>` : `<${prefix}xf ${attributes}/>`,
      ),
    );
    const written = formats.map(
      ([id, code]) => `<${prefix}numFmt numFmtId="${id}" formatCode="${escapeXml(code)}"/>`,
    );
    if (written.length === 0 || /<(?:\w+:)?numFmts[\s>]/.test(withStyles))
      return appended(withStyles, 'numFmts', written);
    // It is the first of the part's lists.
    return withStyles.replace(
      /<(?:\w+:)?styleSheet(?:\s[^<>]*)?>/,
      (opening) =>
        `${opening}<${prefix}numFmts count="${written.length}">${written.join('')}</${prefix}numFmts>`,
    );
  }
}

/** Puts elements at the end of a list, which says how many it has. */
export function appended(xml: string, list: string, elements: readonly string[]): string {
  if (elements.length === 0) return xml;
  const tags = [...tagsOf(xml)].filter((tag) => localName(tag) === list);
  const [opening, closing] = tags;
  if (!opening || closing?.kind !== 'close') return xml;
  const count = Number(attribute(opening, 'count')) + elements.length;
  const counted = xml.slice(opening.start, opening.end).replace(/(\scount=["'])\d+/, `$1${count}`);
  return spliced(xml, [
    { start: opening.start, end: opening.end, text: counted },
    { start: closing.start, end: closing.start, text: elements.join('') },
  ]);
}
