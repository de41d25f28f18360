// The looks that the cells of a new workbook can have.
import { GENERAL, type CellStyles } from '../cell-styles.ts';
import { SPREADSHEET } from '../package.ts';

export interface CellLook {
  /** Its number format; empty when it needs none. */
  format: string;
  kind: 'plain' | 'header' | 'heading' | 'total' | 'first total';
  side: 'left' | 'right' | '';
  /** It stands off the numbers beside it. */
  isIndented: boolean;
  /** Its text takes another line where it is too long for one. */
  isWrapped: boolean;
  /** Its text is read from right to left, so a "%" stands where it belongs. */
  isFromRight: boolean;
  /** With lines around it, to be filled in by hand. */
  isBoxed: boolean;
}

/** The positions of a look's font and fill in the lists below. */
const KINDS = {
  plain: [0, 0],
  header: [1, 2],
  heading: [2, 0],
  total: [2, 0],
  'first total': [2, 0],
} as const satisfies Record<CellLook['kind'], readonly [font: number, fill: number]>;
const FONTS = [
  '<sz val="11"/><color theme="1"/>',
  '<b/><sz val="11"/><color rgb="FFFFFFFF"/>',
  '<b/><sz val="11"/><color theme="1"/>',
];
const FILLS = [
  '<patternFill patternType="none"/>',
  '<patternFill patternType="gray125"/>',
  '<patternFill patternType="solid"><fgColor rgb="FF2F5496"/><bgColor indexed="64"/></patternFill>',
];
const line = (side: string, colour: string) => `<${side} style="thin"><color rgb="${colour}"/></${side}>`;
/** The last one parts the names of columns, which may end where the next begins. */
const BORDERS = [
  '<left/><right/><top/><bottom/><diagonal/>',
  `<left/><right/>${line('top', 'FF2F5496')}<bottom/><diagonal/>`,
  `${['left', 'right', 'top', 'bottom'].map((side) => line(side, 'FF8C939B')).join('')}<diagonal/>`,
  `${line('left', 'FFFFFFFF')}${line('right', 'FFFFFFFF')}<top/><bottom/><diagonal/>`,
];

const listed = (list: string, element: string, items: readonly string[]) =>
  `<${list} count="${items.length}">${items.map((item) => `<${element}>${item}</${element}>`).join('')}</${list}>`;

/** The part of a new workbook that lists its styles, before it has any. */
export const NEW_STYLES = [
  `<styleSheet xmlns="${SPREADSHEET}">`,
  listed(
    'fonts',
    'font',
    FONTS.map((font) => `${font}<name val="Calibri"/>`),
  ),
  listed('fills', 'fill', FILLS),
  listed('borders', 'border', BORDERS),
  '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>',
  '<cellXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/></cellXfs>',
  // Without it, other programs take a font of their own for plain cells.
  '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>',
].join('');

/** The attribute of a cell that looks so. */
export function styleAttribute(
  { format, kind, side, isIndented, isWrapped, isFromRight, isBoxed }: CellLook,
  styles: CellStyles,
): string {
  const [font, fill] = KINDS[kind];
  const border = isBoxed ? 2 : kind === 'first total' ? 1 : kind === 'header' ? 3 : 0;
  const own = [
    side && `horizontal="${side}"`,
    isIndented && 'indent="1"',
    'vertical="center"',
    isWrapped && 'wrapText="1"',
    isFromRight && 'readingOrder="2"',
  ].filter(Boolean);
  const attributes = [
    `fontId="${font}" fillId="${fill}" borderId="${border}" xfId="0"`,
    font > 0 && 'applyFont="1"',
    fill > 0 && 'applyFill="1"',
    border > 0 && 'applyBorder="1"',
    'applyAlignment="1"',
  ].filter(Boolean);
  const content = `<alignment ${own.join(' ')}/>`;
  return ` s="${styles.numberOf(format || GENERAL, attributes.join(' '), content)}"`;
}
