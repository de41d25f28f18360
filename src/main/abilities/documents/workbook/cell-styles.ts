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
const NO_STYLE = { attributes: '' };
/** Of a font. */
const INK = /<(?:\w+:)?(?:color|strike)\b[^<>]*>/g;

export const GENERAL = 'General';
export const TEXT = '@';

export class CellStyles {
  readonly #xml: string;
  /** By their number. */
  readonly #formats: Map<number, string>;
  /** By the number that a cell gives. */
  readonly #styles: XmlElement[];
  /** What is said of each. */
  readonly #fonts: string[];
  readonly #known: { formats: number; styles: number; fonts: number };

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
    this.#fonts = Array.from(elementsOf(fonts, 'font'), ({ content: font }) => font);
    this.#known = {
      formats: this.#formats.size,
      styles: this.#styles.length,
      fonts: this.#fonts.length,
    };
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
    const font = this.#fonts[this.#fontIn(style)] ?? '';
    const [size] = elementsOf(font, 'sz');
    const isBold = /<(?:\w+:)?b(?:\s+val=["'](?:1|true)["'])?\s*\/?>/.test(font);
    return { size: Number(size && attribute(size, 'val')) || USUAL_SIZE, isBold };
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
    return this.numberOf(code, others.trim(), content);
  }

  /** The number of a style with these attributes, and a number format. */
  numberOf(code: string, others: string, content: string): number {
    const attributes = [`numFmtId="${this.#idOf(code)}"`, others, 'applyNumberFormat="1"'];
    return this.#numberOf({ attributes: attributes.filter(Boolean).join(' '), content });
  }

  #numberOf(style: XmlElement): number {
    const found = this.#styles.findIndex(
      (known) => known.attributes === style.attributes && known.content === style.content,
    );
    return found >= 0 ? found : this.#styles.push(style) - 1;
  }

  /** Where its sheet is protected. Only a style can say that it is not. */
  isLocked(style: number): boolean {
    return !/<(?:\w+:)?protection\b[^<>]*\blocked=["'](?:0|false)/.test(this.#styles[style]?.content ?? '');
  }

  fillOf(style: number): string {
    return attribute(this.#styles[style] ?? NO_STYLE, 'fillId');
  }

  /** The colour of its letters, and whether they are struck through. */
  #inkOf = (style: number) => this.#fonts[this.#fontIn(style)]?.match(INK)?.toSorted().join('') ?? '';
  #fontIn = (style: number) => Number(attribute(this.#styles[style] ?? NO_STYLE, 'fontId'));

  /** The style without a fill, a strike or a colour of its letters that not all `others` have: it may say something of one row alone. */
  withShared(style: number, others: readonly number[], keepsFill = false): number {
    const { attributes = '', content = '' } = this.#styles[style] ?? {};
    const isShared = (lookOf: (style: number) => string) =>
      others.length > 0 && others.every((other) => lookOf(other) === lookOf(style));
    const hasFill = keepsFill || isShared((each) => this.fillOf(each));
    let changed = hasFill ? attributes : attributes.replace(/(\bfillId\s*=\s*["'])\d+/, '$10');
    if (!isShared(this.#inkOf)) {
      const usual = [style, ...others].find((each) => this.#inkOf(each) === this.#inkOf(0));
      const font = usual === undefined ? this.#plainFont(this.#fontIn(style)) : this.#fontIn(usual);
      changed = changed.replace(/(\bfontId\s*=\s*["'])\d+/, `$1${font}`);
    }
    return changed === attributes ? style : this.#numberOf({ attributes: changed, content });
  }

  /** The number of a font that differs from another in its ink alone, which is that of usual cells. */
  #plainFont(number: number): number {
    const [usual = ''] = /<(?:\w+:)?color\b[^<>]*>/.exec(this.#fonts[0] ?? '') ?? [];
    const font = this.#fonts[number] ?? '';
    const plain = font.replace(INK, (written) => (/color/.test(written) ? usual : ''));
    const known = plain === font ? number : this.#fonts.indexOf(plain);
    return known >= 0 ? known : this.#fonts.push(plain) - 1;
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
    const known = [...BUILT_IN, ...this.#formats].find(([, own]) => own === code)?.[0];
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
    const withFonts = appended(
      withStyles,
      'fonts',
      this.#fonts.slice(this.#known.fonts).map((font) => `<${prefix}font>${font}</${prefix}font>`),
    );
    const written = formats.map(
      ([id, code]) => `<${prefix}numFmt numFmtId="${id}" formatCode="${escapeXml(code)}"/>`,
    );
    if (written.length === 0 || /<(?:\w+:)?numFmts[\s>]/.test(withFonts))
      return appended(withFonts, 'numFmts', written);
    // It is the first of the part's lists.
    return withFonts.replace(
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
