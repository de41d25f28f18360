import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import type { CellValue } from './cells.ts';
import { createWorkbook } from './new/create.ts';
import { editWorkbook } from './edit.ts';
import type { Grid } from './read.ts';

const SHEET = 'xl/worksheets/sheet1.xml';
const STYLES = 'xl/styles.xml';
/** Plain, marked and bold, all with a border of their own. */
const LOOKS = [0, 1, 2].map(
  (look) =>
    `<xf numFmtId="0" fontId="${look === 2 ? 1 : 0}" fillId="${look === 1 ? 2 : 0}" borderId="${look}"/>`,
);

/** The looks of the rows, each by its number, once `added` has come to row `first`. */
async function looksWith(rows: Grid, looks: string, first: number, added: CellValue[]): Promise<string> {
  const made = readArchive(await createWorkbook([{ name: 'A', rows }]));
  const sheet = String(findPart(made, SHEET)).replace(
    /(r="[A-Z](\d)")(?: s="\d+")?/g,
    (_, place: string, row: string) => `${place} s="${looks[Number(row) - 1]}"`,
  );
  const styles = `<styleSheet><cellXfs count="3">${LOOKS.join('')}</cellXfs></styleSheet>`;
  const parts = putPart(putPart(made, SHEET, Buffer.from(sheet)), STYLES, Buffer.from(styles));
  const edits = added.map((value, column) => ({ ref: `${'ABC'[column]}${first}`, value }));
  const lines = first <= rows.length ? [{ axis: 'row', first, count: 1 } as const] : [];
  const { bytes } = await editWorkbook(writeArchive(parts), undefined, edits, { lines });
  const after = readArchive(bytes);
  const inks = Array.from(
    String(findPart(after, STYLES)).matchAll(/<xf [^>]*>/g),
    ([style]) => [/fillId="2"/, /fontId="1"/].findIndex((sign) => sign.test(style)) + 1,
  );
  return Array.from(
    String(findPart(after, SHEET)).matchAll(/r="A\d" s="(\d+)"/g),
    ([, style]) => inks[Number(style)],
  ).join('');
}

const QUOTE = [
  ['Item', 'Number', 'Amount'],
  ['Oak', 2, '=B2*5'],
  ['Sink', 1, '=B3*5'],
  ['Subtotal', null, '=SUM(C2:C3)'],
  ['VAT', null, '=C4*20%'],
  ['To pay', null, '=C4+C5'],
];
const STAYS = [
  ['Name', 'Nights'],
  ['Ann', 2],
  ['Bo', 3],
  ['Cy', 1],
];
const SHOPS = [
  ['Shop', 'Sold'],
  ['North', '=4+5'],
  ['South', '=3+1'],
  ['Total', '=SUM(B2:B3)'],
];

it.each<[string, Grid, string, number, CellValue[], string]>([
  ['a subtotal that alone is set off', QUOTE, '200122', 5, ['Discount', null, '=-C4*5%'], '2001222'],
  ['a last row that alone is marked', STAYS, '2001', 5, ['Di', 4], '20010'],
  ['a marked row that it belongs with', STAYS, '2001', 5, ['Cy', 4], '20011'],
  ['a total that is bold', SHOPS, '2002', 5, ['Average', '=AVERAGE(B2:B3)'], '20022'],
])('gives a new row the look that fits it below %s', async (_, rows, looks, first, added, expected) => {
  expect(await looksWith(rows, looks, first, added)).toBe(expected);
});
