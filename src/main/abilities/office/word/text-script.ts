// What the scripts share that write text into a Word document: styles, directions and looks.
import { isRtl } from '../../../../shared/language/direction.ts';

export const NORMAL = -1;
export const TABLE_GRID = -155;
/** By number, since the names differ with Word's language. */
const WORD_STYLES: ReadonlyMap<string, number> = new Map([
  ['normal', NORMAL],
  ['heading 1', -2],
  ['heading 2', -3],
  ['heading 3', -4],
  ['title', -63],
  ['subtitle', -75],
  ['list bullet', -49],
  ['list number', -50],
  ['quote', -181],
  ['table grid', TABLE_GRID],
]);

/** Of a paragraph and of a table. */
const DIRECTION = { rightToLeft: 0, leftToRight: 1 };

/** Of a range that becomes its own end. */
export const COLLAPSE_END = 0;

export function wordStyle(style: string): number {
  const known = WORD_STYLES.get(style.trim().toLowerCase());
  if (known === undefined)
    throw new Error(`"${style}" is not a style this knows: ${[...WORD_STYLES.keys()].join(', ')}`);
  return known;
}

/** With Word's manual line break, so that a text stays one paragraph. */
export const inOneParagraph = (text: string) => text.replace(/\r?\n/g, '\v');

/** Letters of Arabic and Hebrew have a look of their own beside that of all others. */
export const bothScripts = (font: string, property: string, value: string) => [
  `${font}.${property} = ${value}`,
  `${font}.${property}Bi = ${value}`,
];

/** Of a text that is partly bold. */
export const MIXED = 9_999_999;

/** The part of `$document` between two places. */
export const partOf = (start: string, end: string) => `(Call $document 'Range' @(${start}, ${end}))`;

/** What Word only does where the cursor is. The person's own goes back to its place. */
export const atCursor = (steps: readonly string[]) => [
  '$selection = $document.ActiveWindow.Selection',
  '$cursor = $selection.Range',
  ...steps,
  '$cursor.Select()',
];

export const directionOf = (text: string) => (isRtl(text) ? DIRECTION.rightToLeft : DIRECTION.leftToRight);
