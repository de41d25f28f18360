import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook } from '../edit.ts';
import { readWorkbook } from '../read.ts';

const SHEET = 'xl/worksheets/sheet1.xml';

it('puts a row above a total, which then counts it, and moves what refers to the rows below', async () => {
  const rows = [
    ['Item', 'Price', 'Twice'],
    ['Tea', 3, '=B2*2'],
    ['Rice', 4, '=B3*2'],
    ['Total', '=SUM(B2:B3)', '=SUM(C2:C3)'],
  ];
  const other = [['=Bills!B4&" of B4"', '=SUM(Bills!$B$2:$B$3)/Bills!B3', '=B4']];
  const parts = readArchive(
    await createWorkbook([
      { name: 'Bills', rows },
      { name: 'Other', rows: other },
    ]),
  );
  const xml = String(findPart(parts, SHEET))
    .replace('<f>B2*2</f>', '<f t="shared" ref="C2:C3" si="0">B2*2</f>')
    .replace('<f>B3*2</f>', '<f t="shared" si="0"/>')
    .replace(
      '</sheetData>',
      '</sheetData><mergeCells><mergeCell ref="D2:D3"/><mergeCell ref="A4:A5"/></mergeCells>',
    );
  const book = writeArchive(putPart(parts, SHEET, Buffer.from(xml)));

  const edits = [
    { ref: 'A4', value: 'Salt' },
    { ref: 'B4', value: 5 },
    { ref: 'C4', value: '=B4*2' },
  ];
  const { bytes, applied } = await editWorkbook(book, 'Bills', edits, {
    lines: [{ axis: 'row', first: 4, count: 1 }],
  });
  expect(applied[0]).toMatchObject({ from: null, to: 'Salt' });
  expect(
    readWorkbook(bytes)
      .sheet.rows.slice(1)
      .map((row) => row.slice(0, 3)),
  ).toEqual([
    ['Tea', 3, 6],
    ['Rice', 4, 8],
    ['Salt', 5, 10],
    ['Total', 12, 24],
  ]);
  expect(readWorkbook(bytes, 'Other').cells.map(({ formula, value }) => [formula, value])).toEqual([
    ['Bills!B5&" of B4"', '12 of B4'],
    ['SUM(Bills!$B$2:$B$4)/Bills!B3', 3],
    ['B4', 0],
  ]);
  expect(String(findPart(readArchive(bytes), SHEET))).toContain(
    '<mergeCell ref="D2:D3"/><mergeCell ref="A5:A6"/>',
  );
});

it('follows rows in formulas that name their sheet with an apostrophe', async () => {
  const book = await createWorkbook([
    { name: "Ann's", rows: [['Fee'], [3], [4]] },
    { name: 'Sum', rows: [["=SUM('Ann''s'!A2:A3)"]] },
  ]);
  const lines = [{ axis: 'row', first: 3, count: 1 }] as const;
  const { bytes } = await editWorkbook(book, undefined, [{ ref: 'A3', value: 5 }], { lines });
  expect(readWorkbook(bytes, 'Sum').cells).toMatchObject([{ formula: "SUM('Ann''s'!A2:A4)", value: 12 }]);
});

it('keeps what a chart stores in step with its cells, where it was so before', async () => {
  const stored = (kind: string, column: string, texts: readonly (string | number)[]) => {
    const points = texts.map((text, index) => `<c:pt idx="${index}"><c:v>${text}</c:v></c:pt>`).join('');
    return `<c:${kind}Ref><c:f>Gas!$${column}$2:$${column}$${texts.length + 1}</c:f><c:${kind}Cache><c:ptCount val="${texts.length}"/>${points}</c:${kind}Cache></c:${kind}Ref>`;
  };
  const rows = [
    ['Read in', 'Used'],
    ['October', 121],
    ['November', 183],
  ];
  const chart = 'xl/charts/chart1.xml';
  const change = async (days: string[], used: number[]) => {
    const xml = stored('str', 'A', days) + stored('num', 'B', used);
    const parts = putPart(
      readArchive(await createWorkbook([{ name: 'Gas', rows }])),
      chart,
      Buffer.from(xml),
    );
    const edits = [
      { ref: 'A4', value: 'December' },
      { ref: 'B4', value: 223 },
    ];
    const lines = [{ axis: 'row', first: 4, count: 1 } as const];
    const { bytes } = await editWorkbook(writeArchive(parts), 'Gas', edits, { lines });
    return Array.from(
      String(findPart(readArchive(bytes), chart)).matchAll(/<c:v>([^<]*)/g),
      ([, text]) => text,
    );
  };
  const months = ['October', 'November'];
  expect(await change(months, [121, 183])).toEqual([...months, 'December', '121', '183', '223']);
  expect(await change(['31.10.', '30.11.'], [121, 0])).toEqual(['31.10.', '30.11.', '121', '0']);
});

/** Its first sheet has a list with a table, a total, a joined title, a note in B3, a rule, a filter and a print area. */
async function bookings(): Promise<Buffer> {
  const rows = [
    ['Stay', null, null],
    ['Name', 'Nights', 'Price'],
    ['Miller', 2, 40],
    ['Osei', 3, 60],
    ['Ray', 1, 20],
    ['Total', '=SUM(B3:B5)', '=SUM(C3:C5)'],
  ];
  const summary = [['=Stays!C3', '=SUM(Stays!C3:C5)', '=COUNTA(Stays!A3:A5)']];
  const book = await createWorkbook([
    { name: 'Stays', rows },
    { name: 'Sum', rows: summary },
  ]);
  const set = (parts: ReturnType<typeof readArchive>, name: string, change: (xml: string) => string) =>
    putPart(parts, name, Buffer.from(change(String(findPart(parts, name) ?? ''))));
  let parts = set(readArchive(book), SHEET, (xml) =>
    xml
      .replace(/<autoFilter[^>]*>/, '')
      .replace(
        '</sheetData>',
        '</sheetData><mergeCells count="2"><mergeCell ref="A1:C1"/><mergeCell ref="D3:D4"/></mergeCells><conditionalFormatting sqref="B3:B5"><cfRule type="expression" priority="1"><formula>B3&gt;2</formula></cfRule></conditionalFormatting><dataValidations count="2"><dataValidation type="whole" sqref="B3"><formula1>1</formula1></dataValidation><dataValidation type="whole" sqref="B4:B5"><formula1>1</formula1></dataValidation></dataValidations>',
      )
      .replace(
        '</worksheet>',
        '<tableParts count="1"><tablePart xmlns:r="x" r:id="rId1"/></tableParts></worksheet>',
      ),
  );
  const relationships = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
  parts = set(
    parts,
    'xl/worksheets/_rels/sheet1.xml.rels',
    () =>
      `<Relationships><Relationship Id="rId1" Type="${relationships}/table" Target="../tables/table1.xml"/><Relationship Id="rId2" Type="${relationships}/comments" Target="../comments1.xml"/></Relationships>`,
  );
  parts = set(
    parts,
    'xl/tables/table1.xml',
    () =>
      '<table id="1" name="Guests" displayName="Guests" ref="A2:C5"><autoFilter ref="A2:C5"><filterColumn colId="2"/></autoFilter><tableColumns count="3"><tableColumn id="1" name="Name"/><tableColumn id="2" name="Nights"/><tableColumn id="3" name="Price"/></tableColumns><extLst><ext><x14:table altText="Who stays"/></ext></extLst></table>',
  );
  parts = set(
    parts,
    'xl/comments1.xml',
    () =>
      '<comments><commentList><comment ref="B3"><text/></comment><comment ref="C4"><text/></comment></commentList></comments>',
  );
  return writeArchive(
    set(parts, 'xl/workbook.xml', (xml) =>
      xml.replace(
        '</sheets>',
        '</sheets><definedNames><definedName name="_xlnm.Print_Area" localSheetId="0">Stays!$A$1:$C$6</definedName></definedNames>',
      ),
    ),
  );
}

const textOf = (bytes: Buffer, part: string) => String(findPart(readArchive(bytes), part));

it('takes a row out with all that stood in it alone, and closes the gap', async () => {
  const lines = [{ axis: 'row', first: 3, count: 1, isRemoval: true }] as const;
  const { bytes, cautions } = await editWorkbook(await bookings(), undefined, [], { lines });
  expect(
    readWorkbook(bytes).cells.flatMap(({ ref, formula, value }) => (formula ? [[ref, formula, value]] : [])),
  ).toEqual([
    ['B5', 'SUM(B3:B4)', 4],
    ['C5', 'SUM(C3:C4)', 80],
  ]);
  expect(readWorkbook(bytes, 'Sum').cells.map(({ formula, value }) => [formula, value])).toEqual([
    ['#REF!', '#REF!'],
    ['SUM(Stays!C3:C4)', 80],
    ['COUNTA(Stays!A3:A4)', 2],
  ]);
  expect(cautions.join()).toContain('A1 is #REF!');
  const sheet = textOf(bytes, SHEET);
  expect(sheet).toContain('<mergeCells count="1"><mergeCell ref="A1:C1"/></mergeCells>');
  expect(sheet).toContain('<dataValidations count="1"><dataValidation type="whole" sqref="B3:B4">');
  expect(textOf(bytes, 'xl/comments1.xml')).toContain('<commentList><comment ref="C3">');
  expect(textOf(bytes, 'xl/tables/table1.xml')).toContain('ref="A2:C4"');
  expect(textOf(bytes, 'xl/workbook.xml')).toContain('Stays!$A$1:$C$5');
  const all = [{ axis: 'row', first: 2, count: 4, isRemoval: true }] as const;
  await expect(editWorkbook(await bookings(), undefined, [], { lines: all })).rejects.toThrow('"Guests"');
});

it('counts what is left when a row goes, also where an empty row would count', async () => {
  const rows = [
    ['Day', 'Paid'],
    ['2026-03-01', 5],
    ['2026-04-01', 6],
    ['2026-03-09', 7],
  ];
  const sums = [['=SUMPRODUCT((MONTH(Paid!A2:A4)=3)*Paid!B2:B4)', '=ROWS(Paid!A2:A4)', '=SUM(Paid!B2:B4)']];
  const book = await createWorkbook([
    { name: 'Paid', rows },
    { name: 'Sums', rows: sums },
  ]);
  const lines = [{ axis: 'row', first: 2, count: 1, isRemoval: true }] as const;
  const { bytes, cautions } = await editWorkbook(book, 'Paid', [], { lines });
  expect(cautions).toEqual([]);
  expect(readWorkbook(bytes, 'Sums').cells.map(({ value }) => value)).toEqual([7, 2, 13]);
});

it('puts a column into a table, and takes one out', async () => {
  const lines = [{ axis: 'column', first: 3, count: 1 }] as const;
  const cells = ['Bus', 5, 5, 5].map((value, index) => ({ ref: `C${index + 2}`, value }));
  const { bytes } = await editWorkbook(await bookings(), undefined, cells, { lines });
  expect(readWorkbook(bytes).sheet.rows.slice(1, 4)).toEqual([
    ['Name', 'Nights', 'Bus', 'Price'],
    ['Miller', 2, 5, 40],
    ['Osei', 3, 5, 60],
  ]);
  expect(readWorkbook(bytes, 'Sum').cells[1]).toMatchObject({ formula: 'SUM(Stays!D3:D5)', value: 120 });
  expect(textOf(bytes, SHEET)).toContain('<mergeCell ref="A1:D1"/><mergeCell ref="E3:E4"/>');
  const table = textOf(bytes, 'xl/tables/table1.xml');
  expect(table).toContain('<tableColumn id="2" name="Nights"/><tableColumn id="4" name="Bus"/>');
  expect(table).toContain('colId="3"');
  await expect(editWorkbook(await bookings(), undefined, [], { lines })).rejects.toThrow(
    'heading of its own in C2',
  );

  const out = await editWorkbook(bytes, undefined, [], { lines: [{ ...lines[0], isRemoval: true }] });
  expect(textOf(out.bytes, 'xl/tables/table1.xml')).toBe(textOf(await bookings(), 'xl/tables/table1.xml'));
});

it('leaves a formula its whole column when one comes beside it, and adds that to a total across', async () => {
  const rows = [['Item', 'Price', '=SUM(A2:B2)'], ['Tea', 3], ['=SUM(2:2)']];
  const book = await createWorkbook([
    { name: 'A', rows },
    { name: 'Sum', rows: [['=SUM(A!B:B)', '=SUMIFS(A!$B:$B,A!A:A,"Tea")']] },
  ]);
  const changed = async (axis: 'row' | 'column') => {
    const { bytes } = await editWorkbook(book, 'A', [], { lines: [{ axis, first: 3, count: 1 }] });
    return ['A', 'Sum'].flatMap((sheet) =>
      readWorkbook(bytes, sheet).cells.flatMap((cell) => cell.formula ?? []),
    );
  };
  const others = ['SUM(A!B:B)', 'SUMIFS(A!$B:$B,A!A:A,"Tea")'];
  expect(await changed('column')).toEqual(['SUM(A2:C2)', 'SUM(2:2)', ...others]);
  expect(await changed('row')).toEqual(['SUM(A2:B2)', 'SUM(2:2)', ...others]);
});

it('adds a sheet like another, whose formulas, table and print area are its own', async () => {
  const book = await bookings();
  const newSheet = { name: 'Next year', like: 'stays' };
  const { bytes } = await editWorkbook(book, undefined, [{ ref: 'B3', value: 7 }], { newSheet });
  const { sheets, cells } = readWorkbook(bytes, 'Next year');
  expect(sheets).toEqual(['Stays', 'Next year', 'Sum']);
  expect(cells.find(({ ref }) => ref === 'B6')).toMatchObject({ formula: 'SUM(B3:B5)', value: 11 });
  expect(readWorkbook(bytes).cells).toEqual(readWorkbook(book).cells);
  expect(textOf(bytes, 'xl/tables/table2.xml')).toContain('id="2" name="Guests_2" displayName="Guests_2"');
  expect(textOf(bytes, 'xl/workbook.xml')).toContain('localSheetId="1">&apos;Next year&apos;!$A$1:$C$6');
  await expect(editWorkbook(book, undefined, [], { newSheet: { name: 'Sum' } })).rejects.toThrow('already');
});

it('keeps the heavy line below a block that gets more rows', async () => {
  const rows = [['Name', 'Days'], ...['Ann', 'Bo', 'Cy'].map((name, index) => [name, index])];
  const parts = readArchive(await createWorkbook([{ name: 'A', rows }]));
  const line = (style: string) => `<border><left/><bottom style="${style}"/></border>`;
  const styles = `<styleSheet><borders count="2">${line('thin')}${line('thick')}</borders><cellXfs count="2"><xf borderId="0"/><xf borderId="1"/></cellXfs></styleSheet>`;
  const sheet = String(findPart(parts, SHEET)).replace(
    /r="([AB])(\d)" s="\d"/g,
    (_, column: string, row: string) => `r="${column}${row}" s="${row === '4' ? 1 : 0}"`,
  );
  const book = writeArchive(
    putPart(putPart(parts, SHEET, Buffer.from(sheet)), 'xl/styles.xml', Buffer.from(styles)),
  );
  const edits = ['Di', 'Ed'].map((value, index) => ({ ref: `A${index + 5}`, value }));
  const { bytes } = await editWorkbook(book, undefined, edits, {
    lines: [{ axis: 'row', first: 5, count: 2 }],
  });
  const looks = textOf(bytes, SHEET).matchAll(/r="A\d" s="(\d)"|r="A\d"/g);
  expect(Array.from(looks, ([, style = '0']) => style)).toEqual(['0', '0', '0', '0', '0', '1']);
});

/** Cells with lines around them: plain (1), green (2), grey (3), and red and struck through (4). */
const LOOKS = [
  '<fonts count="2"><font><sz val="11"/><color theme="1"/></font><font><strike/><sz val="11"/><color rgb="FFFF0000"/></font></fonts>',
  '<fills count="4"><fill/><fill/><fill><patternFill/></fill><fill><patternFill/></fill></fills><cellXfs count="5"><xf numFmtId="0"/>',
  ...['0" fontId="0', '2" fontId="0', '3" fontId="0', '0" fontId="1'].map(
    (look) => `<xf numFmtId="4" borderId="1" fillId="${look}"/>`,
  ),
  '</cellXfs>',
].join('');

it.each([
  ['after one who declined', '11114', 6, 1, '111141'],
  ['where all are green', '12222', 6, 1, '122222'],
  ['below a green one', '11122', 6, 2, '1112211'],
  ['between two colours', '12233', 4, 1, '122133'],
  ['where rows take turns', '11313', 6, 2, '1131313'],
  ['right below the heading', '12223', 2, 1, '122223'],
])('gives a new row the look that its list has: %s', async (_, looks, first, count, expected) => {
  const rows = [['Day', 'Who'], ...['Mon', 'Tue', 'Wed', 'Thu'].map((day) => [day, 'Ann'])];
  const parts = readArchive(await createWorkbook([{ name: 'A', rows }]));
  const xml = String(findPart(parts, SHEET)).replace(
    /(r="A(\d)") s="\d+"/g,
    (__, place: string, row: string) => `${place} s="${looks[Number(row) - 1]}"`,
  );
  const styles = Buffer.from(`<styleSheet>${LOOKS}</styleSheet>`);
  const book = writeArchive(putPart(putPart(parts, SHEET, Buffer.from(xml)), 'xl/styles.xml', styles));
  const edits = Array.from({ length: count }, (__, index) => ({ ref: `A${first + index}`, value: 'new' }));
  const lines = [{ axis: 'row', first, count } as const];
  const { bytes } = await editWorkbook(book, undefined, edits, { lines });
  const now = Array.from(textOf(bytes, SHEET).matchAll(/r="A\d"(?: s="(\d)")?/g), ([, style]) => style);
  expect(now.join('')).toBe(expected);
});

it('lets colours by value and drop-downs go on with the next rows of a list', async () => {
  const parts = readArchive(await createWorkbook([{ name: 'A', rows: [['In'], [5], [6]] }]));
  const rules =
    '<conditionalFormatting sqref="A2:A3"><cfRule type="aboveAverage" priority="1"/></conditionalFormatting>';
  const xml = String(findPart(parts, SHEET)).replace('</sheetData>', `</sheetData>${rules}`);
  const book = writeArchive(putPart(parts, SHEET, Buffer.from(xml)));
  const placeWith = async (...values: (string | number)[]) => {
    const edits = values.map((value, index) => ({ ref: `A${index + 4}`, value }));
    return /sqref="(A2[^"]*)/.exec(textOf((await editWorkbook(book, undefined, edits)).bytes, SHEET))?.[1];
  };
  expect(await placeWith(7, 8)).toBe('A2:A5');
  expect(await placeWith('=SUM(A2:A3)')).toBe('A2:A3');
  expect(await placeWith('Thanks')).toBe('A2:A3');
});
