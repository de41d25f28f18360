import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import type { CellValue } from '../cells.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook } from '../edit.ts';
import { readWorkbook } from '../read.ts';

const STOCK = [
  ['Item', 'Fee', 'Share', null, 'All', '=SUM(B2:B4)'],
  ['Tea', 3, '=B2/SUM(B$2:B$4)', null, 'Last two', '=SUM(B3:B4)'],
  ['Rice', 4, '=B3/SUM(B$2:B$4)'],
  ['Salt', 5, '=B4/SUM(B$2:B$4)'],
];
const SUMMARY = [['=SUM(Stock!B2:B4)', '=SUM(fees)', '=COUNTA(Stock!A1:A4)', '=SUM(B2:B4)']];
const CHART = 'xl/charts/chart1.xml';
const TITLE = '<c:title><a:t>Fees</a:t></c:title><c:plotArea>';
const TABLE = 'xl/tables/table1.xml';
const PIVOT = 'xl/pivotCache/pivotCacheDefinition1.xml';
const SHEET = 'xl/worksheets/sheet1.xml';

/** A list with what a person may have made of it: a name, a chart, a rule and a filter, or a table of Excel's own. */
async function stock({ isTable = false } = {}): Promise<Buffer> {
  let parts = readArchive(
    await createWorkbook([
      { name: 'Stock', rows: STOCK },
      { name: 'Summary', rows: SUMMARY },
    ]),
  );
  const change = (name: string, toNew: (xml: string) => string) => {
    parts = putPart(parts, name, Buffer.from(toNew(String(findPart(parts, name) ?? ''))));
  };
  change('xl/workbook.xml', (xml) =>
    xml
      .replace(/<definedNames>.*<\/definedNames>/s, '')
      .replace(
        '</sheets>',
        '</sheets><definedNames><definedName name="fees">Stock!$B$2:$B$4</definedName></definedNames>',
      ),
  );
  const ranges = '<c:f>Stock!$A$2:$A$4</c:f><c:f>Stock!$B$2:$B$4</c:f><c:f>Stock!$B$3:$B$4</c:f>';
  change(CHART, () => TITLE + ranges);
  change(
    PIVOT,
    () =>
      '<pivotCacheDefinition r:id="r1"><worksheetSource ref="A1:C4" sheet="Stock"/></pivotCacheDefinition>',
  );
  const rule =
    '<conditionalFormatting sqref="B2:B4"><cfRule type="top10" priority="1"/></conditionalFormatting>';
  change(SHEET, (xml) =>
    xml
      .replace(/<autoFilter[^>]*>/, '')
      .replace('</sheetData>', `</sheetData>${isTable ? '' : '<autoFilter ref="A1:C4"/>'}${rule}`),
  );
  if (isTable) {
    change(TABLE, () => '<table ref="A1:C4"><autoFilter ref="A1:C4"/><x14:table altText="Stock"/></table>');
    const link = '<Relationship Id="t1" Type="http://x/table" Target="../tables/table1.xml"/>';
    change('xl/worksheets/_rels/sheet1.xml.rels', () => `<Relationships>${link}</Relationships>`);
  }
  return writeArchive(parts);
}

/** As some programs write their sheets: `<x:row>` for `<row>`. */
function withPrefix(book: Buffer): Buffer {
  const parts = readArchive(book);
  const sheet = String(findPart(parts, SHEET))
    .replace(/<(\/?)(?=\w)/g, '<$1x:')
    .replace('xmlns=', 'xmlns:x=');
  return writeArchive(putPart(parts, SHEET, Buffer.from(sheet)));
}

const edits = (cells: Record<string, CellValue>) =>
  Object.entries(cells).map(([ref, value]) => ({ ref, value }));
const shown = (bytes: Buffer, sheet?: string) =>
  Object.fromEntries(
    readWorkbook(bytes, sheet).cells.flatMap(({ ref, formula, value }) =>
      formula ? [[ref, `${formula} ${Number(Number(value).toFixed(2))}`]] : [],
    ),
  );

it.each([true, false])(
  'lets all that takes a whole list take its next row (a table of its own: %s)',
  async (isTable) => {
    const { bytes, others, cautions } = await editWorkbook(
      await stock({ isTable }),
      'Stock',
      edits({ A5: 'Oil', B5: 8 }),
    );
    expect(shown(bytes)).toMatchObject({
      F1: 'SUM(B2:B5) 20',
      F2: 'SUM(B3:B4) 9',
      C2: 'B2/SUM(B$2:B$5) 0.15',
      C5: 'B5/SUM(B$2:B$5) 0.4',
    });
    expect(shown(bytes, 'Summary')).toEqual({
      A1: 'SUM(Stock!B2:B5) 20',
      B1: 'SUM(fees) 20',
      C1: 'COUNTA(Stock!A1:A5) 5',
      D1: 'SUM(B2:B4) 0',
    });
    expect(others[0]).toContain('Summary!A1 =SUM(Stock!B2:B5)');
    expect(others.slice(1)).toEqual(['Charts that now show the new cells too: "Fees".']);
    expect(cautions).toEqual([expect.stringMatching(/^These stop above .*: F2 =SUM\(B3:B4\)\.$/)]);
    const parts = readArchive(bytes);
    expect(String(findPart(parts, CHART))).toBe(
      `${TITLE}<c:f>Stock!$A$2:$A$5</c:f><c:f>Stock!$B$2:$B$5</c:f><c:f>Stock!$B$3:$B$4</c:f>`,
    );
    expect(String(findPart(parts, SHEET))).toContain('sqref="B2:B5"');
    expect(String(findPart(parts, PIVOT))).toBe(
      '<pivotCacheDefinition refreshOnLoad="1" r:id="r1"><worksheetSource ref="A1:C5" sheet="Stock"/></pivotCacheDefinition>',
    );
    expect(String(findPart(parts, isTable ? TABLE : SHEET))).toContain('<autoFilter ref="A1:C5"/>');
  },
);

it.each([
  ['a row that adds it up', { A5: 'Total', B5: '=SUM(B2:B4)' }, 'SUM(B2:B4) 12'],
  ['a remark', { A5: 'Checked by Tom' }, 'SUM(B2:B4) 12'],
  ['two rows and their total', { B5: 1, B6: 2, B7: '=SUM(B2:B6)' }, 'SUM(B2:B6) 15'],
  ['what stands beside it', { E5: 7 }, 'SUM(B2:B4) 12'],
  ['a row behind a gap', { B6: 7 }, 'SUM(B2:B4) 12'],
])('tells the next rows of a list from others: %s', async (_, cells, sum) => {
  const { bytes } = await editWorkbook(await stock(), 'Stock', edits(cells));
  expect(shown(bytes)).toMatchObject({ F1: sum });
});

it('names a chart that shows a row put into its list, and none that only moves or changes', async () => {
  const chartsAt = async (first: number, cells: Record<string, CellValue>) => {
    const lines = [{ axis: 'row', first, count: 1, isRemoval: false }] as const;
    return (await editWorkbook(await stock(), 'Stock', edits(cells), { lines })).others.join();
  };
  expect(await chartsAt(3, { A3: 'Oil', B3: 8 })).toContain('"Fees"');
  expect(await chartsAt(1, { B3: 8 })).not.toContain('"Fees"');
});

it('takes a new total for no number that others leave out', async () => {
  const { cautions } = await editWorkbook(
    await stock(),
    'Stock',
    edits({ B5: '=SUM(B2:B4)', B6: '=AVERAGE(B2:B4)', F3: '=SUM(F1:F2)' }),
  );
  expect(cautions).toEqual([]);
});

it('takes in a row that is filled cell by cell, and leaves sums so far and windows as they are', async () => {
  const rows = [
    ['Day', 'Sold', 'So far', 'Two days', null, '=SUM(B3:B5)'],
    ['Before', 'none'],
    ['Mon', 1, '=SUM(B$3:B3)'],
    ['Tue', 2, '=SUM(B$3:B4)', '=SUM(B3:B4)'],
    ['Wed', 3, '=SUM(B$3:B5)', '=SUM(B4:B5)'],
  ];
  const book = await createWorkbook([{ name: 'Days', rows }]);
  for (const each of [book, withPrefix(book)]) {
    const { bytes: named } = await editWorkbook(each, undefined, edits({ A6: 'Thu' }));
    const { bytes } = await editWorkbook(named, undefined, edits({ B6: 4 }));
    expect(shown(bytes)).toMatchObject({ F1: 'SUM(B3:B6) 10', C5: 'SUM(B$3:B5) 6', D5: 'SUM(B4:B5) 5' });
  }
});

it('tells of the chart that a sheet has of the one that it is like', async () => {
  const link = (type: string, target: string) =>
    `<Relationships><Relationship Id="r1" Type="http://x/${type}" Target="${target}"/></Relationships>`;
  const drawn = Object.entries({
    'xl/worksheets/_rels/sheet1.xml.rels': link('drawing', '../drawings/drawing1.xml'),
    'xl/drawings/drawing1.xml': '<wsDr/>',
    'xl/drawings/_rels/drawing1.xml.rels': link('chart', '../charts/chart1.xml'),
  }).reduce((parts, [name, xml]) => putPart(parts, name, Buffer.from(xml)), readArchive(await stock()));
  const newSheet = { name: 'Next year', like: 'Stock' };
  const { others } = await editWorkbook(writeArchive(drawn), undefined, [], { newSheet });
  expect(others).toEqual(['The new sheet also has a copy of these charts, so say it: "Fees".']);
});
