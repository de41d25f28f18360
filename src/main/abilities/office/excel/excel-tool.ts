// office.excel: works in a workbook, and believes only what Excel reads back.
import { basename } from 'node:path';
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { asNumber, asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { shapeNotes } from '../../documents/workbook/asked-shape.ts';
import { isFormula } from '../../documents/workbook/cells.ts';
import { gridToMarkdown } from '../../documents/workbook/grid-table.ts';
import { goingOnNote, grownNote, stoppingNote } from '../../documents/workbook/formulas/longer-lists.ts';
import { columnLetters, toRef } from '../../documents/workbook/references.ts';
import { textNumbersNote } from '../../documents/workbook/text-numbers.ts';
import { capped, fileRecord, fitting, LIMITS, openNote } from '../outcomes.ts';
import { asGrid, listOf, type OfficeAnswer } from '../script/answer.ts';
import { firstCell } from '../script/ranges.ts';
import { runOfficeTool, type OfficeApp } from '../work-in-office.ts';
import { excelFallback } from './excel-fallback.ts';
import { excelRequest } from './excel-request.ts';
import { excelScript, type ExcelRequest } from './excel-script.ts';
import { formulaLines } from './formula-list.ts';
import { withRowsSettled } from './new-rows.ts';
import { verifyRange } from './verify-range.ts';

const ROWS_SHOWN = 40;
const DIFFERENCES_SHOWN = 12;

/** What every answer of Excel is told with. */
interface Told {
  answer: OfficeAnswer;
  name: string;
  sheet: string;
  address: string;
  /** Whether the workbook was open, and where its previous version is. */
  notes: string;
  backup: string;
  made: Pick<ToolResult, 'file'>;
}

type RequestFor<Action> = Extract<ExcelRequest, { action: Action }>;

const cornerOf = ({ address }: Told) => firstCell(address) ?? { column: 1, row: 1 };

/** With the cells' real addresses. */
function gridIn(told: Told): string {
  return gridToMarkdown(asGrid(told.answer.values), ROWS_SHOWN, cornerOf(told));
}

const namesIn = ({ answer }: Told) => listOf(answer.sheets).map(toText).join(', ');

/** With changes of the person's own in it, the workbook was not. */
const savedIn = ({ answer }: Told) => (answer.hadEdits === true ? '' : ', saved');

function proved({ made }: Told, text: string, claim: string, detail: string): ToolResult {
  return { ...succeeded(capped(text, LIMITS.changed)), ...made, readBack: { claim, detail } };
}

/** What the person does not see, such as "rows 5, 6 and columns C". */
function hiddenNote({ answer, ...told }: Told): string {
  const corner = cornerOf({ answer, ...told });
  const rows = listOf(answer.hiddenRows).map((line) => String(corner.row + asNumber(line) - 1));
  const columns = listOf(answer.hiddenColumns).map((line) =>
    columnLetters(corner.column + asNumber(line) - 1),
  );
  const parts = [
    rows.length > 0 && `rows ${rows.join(', ')}`,
    columns.length > 0 && `columns ${columns.join(', ')}`,
  ];
  const hidden = parts.filter(Boolean).join(' and ');
  return hidden && `Hidden from the person: ${hidden}.`;
}

/** How to read on, where the answer does not hold all that was asked for. */
function restNote(told: Told, shownRows: number): string {
  const { answer } = told;
  const { column, row } = cornerOf(told);
  const width = asGrid(answer.values)[0]?.length ?? 1;
  const allRows = asNumber(answer.allRows, shownRows);
  const allColumns = asNumber(answer.allColumns, width);
  const range = (right: number, down: number) =>
    `"${toRef(column + right, row + down)}:${toRef(column + allColumns - 1, row + allRows - 1)}"`;
  return [
    allRows > shownRows &&
      `Rows ${row + shownRows} to ${row + allRows - 1} are not shown. Read on with "range": ${range(0, shownRows)}.`,
    allColumns > width &&
      `Columns ${columnLetters(column + width)} to ${columnLetters(column + allColumns - 1)} are not shown. Read them with "range": ${range(width, 0)}.`,
  ]
    .filter(Boolean)
    .join('\n');
}

function afterRead(told: Told): ToolResult {
  const { answer, name, sheet, address } = told;
  const values = asGrid(answer.values);
  const heading = `${name} — sheet "${sheet}", ${address} (used range ${asString(answer.used)}). Sheets: ${namesIn(told)}.`;
  const written = formulaLines(asGrid(answer.formulas), cornerOf(told));
  const formulas = fitting(written, LIMITS.read / 4);
  const left = written.length - formulas.count;
  const texts = textNumbersNote(
    values,
    asGrid(answer.formulas).flatMap((row) => row.filter(isFormula)),
    cornerOf(told),
  );
  const notes = [
    hiddenNote(told),
    texts,
    written.length > 0 &&
      `Formulas (where you write such a cell back, write its formula):\n${formulas.text}${left > 0 ? `\n(${left} more; read a smaller range to see them)` : ''}`,
  ];
  const below = notes.filter(Boolean).join('\n\n');
  // The first two lines are the letters and the line under them.
  const lines = gridToMarkdown(values, values.length, cornerOf(told)).split('\n');
  const table = fitting(lines, LIMITS.read - heading.length - below.length);
  const shownRows = values.length === 0 ? 0 : table.count - 2;
  return succeeded([heading, table.text, restNote(told, shownRows), below].filter(Boolean).join('\n\n'));
}

function afterWrite(
  { range, values, shape = {}, formulas = [] }: RequestFor<'write'>,
  told: Told,
): ToolResult {
  const { answer, name, sheet, address, notes, backup } = told;
  const differences = verifyRange(range, values, asGrid(answer.values), asGrid(answer.formulas));
  const grid = gridIn(told);
  if (differences.length > 0) {
    const lines = differences.slice(0, DIFFERENCES_SHOWN).map(({ cell, wanted, got, why }) => {
      const note = why === 'error' ? ' (the formula gives an error)' : '';
      return `${cell}: wanted ${JSON.stringify(wanted)}, Excel has ${JSON.stringify(got)}${note}`;
    });
    const heading = `written and read back from Excel, but ${differences.length} cell(s) differ:`;
    return failed(capped(`${[heading, ...lines].join('\n')}${backup}\n\n${grid}`, LIMITS.changed));
  }
  if (answer.saved === false && answer.hadEdits !== true)
    return failed(`the cells were written but Excel did not save the workbook.${backup}`);
  const changes = [...shapeNotes(shape), ...goingOnNote(formulas)];
  const also = changes.map((change) => ` ${change}`).join('');
  if (values.length === 0) {
    const text = `Changed "${sheet}" in ${name}${savedIn(told)}.${also}${notes}\n\n${grid}`;
    return proved(told, text, changes.join(' '), 'the sheet read back from Excel');
  }
  const width = widthOfRows(values);
  const stopping = [
    ...grownNote(listOf(answer.grown).map(toText)),
    ...stoppingNote(listOf(answer.stopping).map(toText)),
  ]
    .map((note) => ` ${note}`)
    .join('');
  return proved(
    told,
    `Wrote ${address} on "${sheet}" in ${name}${savedIn(told)}, and read it back from Excel after it calculated — every cell matches.${also}${notes}${stopping}\n\n${grid}`,
    `${address} on "${sheet}" in ${name} holds the ${values.length * width} value(s) written`,
    `read back from Excel after it calculated${savedIn(told) && ' and saved'}`,
  );
}

/** Excel writes a currency and quoted texts in a way of its own. */
const plainFormat = (format: unknown) =>
  toText(format)
    .replace(/\[\$([^\]-]*)(?:-[^\]]*)?\]/g, '$1')
    .replace(/["\\]/g, '')
    .toLowerCase();

function afterFormat({ bold, italic, numberFormat }: RequestFor<'format'>, told: Told): ToolResult {
  const { answer, name, sheet, address, notes, backup } = told;
  const differs = (wanted: boolean | undefined, got: unknown) =>
    wanted !== undefined && wanted !== Boolean(got);
  const missed: string[] = [];
  if (differs(bold, answer.bold)) missed.push('bold');
  if (differs(italic, answer.italic)) missed.push('italic');
  if (numberFormat && plainFormat(answer.numberFormat) !== plainFormat(numberFormat))
    missed.push(`number format (Excel has "${toText(answer.numberFormat)}")`);
  if (missed.length > 0)
    return failed(
      `formatted ${address}, but reading it back shows ${missed.join(', ')} did not take.${backup}`,
    );
  return proved(
    told,
    `Formatted ${address} on "${sheet}" in ${name}${savedIn(told)}, and read the format back.${notes}`,
    `${address} in ${name} is formatted as asked`,
    "the first cell's format read back from Excel",
  );
}

function afterChart(told: Told): ToolResult {
  const { answer, name, sheet, notes, backup } = told;
  const series = asNumber(answer.series);
  if (series <= 0)
    return failed(
      `a chart was added but it has no data series. Check the range holds labels and numbers.${backup}`,
    );
  const title = asString(answer.title);
  return proved(
    told,
    `Added a chart ${title && `"${title}" `}with ${series} series on "${sheet}" in ${name} (${asNumber(answer.charts)} chart(s) on that sheet now)${savedIn(told)}.${notes}`,
    `a chart with ${series} series is on "${sheet}" in ${name}`,
    'the chart read back from Excel',
  );
}

function afterCreate(told: Told): ToolResult {
  const { name, made } = told;
  if (!made.file) return failed('Excel said it created the workbook, but the file is not there.');
  return proved(
    told,
    `Created ${name} with sheets ${namesIn(told)}.`,
    `${name} exists`,
    `${made.file.bytes} bytes on disk`,
  );
}

function afterSave({ as }: RequestFor<'save'>, told: Told): ToolResult {
  const { answer, name, sheet, made, backup } = told;
  if (!made.file || answer.exists !== true)
    return failed(`Excel said it saved, but the file is not there.${backup}`);
  const { bytes } = made.file;
  const isPart = sheet !== '' && listOf(answer.sheets).length > 1;
  const only = isPart ? ` A .csv file holds one sheet, and this one holds "${sheet}" alone.` : '';
  return proved(
    told,
    `Saved ${name} as ${as} (${bytes} bytes).${only}${backup}`,
    `${basename(as)} was saved`,
    `${bytes} bytes on disk`,
  );
}

async function report(request: ExcelRequest, answer: OfficeAnswer, backup: string): Promise<ToolResult> {
  const { action, path } = request;
  const told: Told = {
    answer,
    name: basename(path),
    sheet: asString(answer.sheet),
    address: asString(answer.address),
    notes: `${openNote(answer, 'workbook')}${backup}`,
    backup,
    made: await fileRecord(action === 'save' ? request.as : path),
  };
  switch (action) {
    case 'read':
      return afterRead(told);
    case 'write':
      return afterWrite(request, told);
    case 'format':
      return afterFormat(request, told);
    case 'chart':
      return afterChart(told);
    case 'create':
      return afterCreate(told);
    case 'save':
      return afterSave(request, told);
  }
}

const EXCEL: OfficeApp<ExcelRequest> = {
  id: 'excel',
  name: 'Excel',
  reading: said('reading the workbook in Excel'),
  endings: ['.xlsx', '.xlsm', '.xls'],
  wrongFile: 'office.excel works on .xlsx/.xlsm/.xls workbooks. A .csv is text: sheet.read and files.write.',
  request: excelRequest,
  settled: withRowsSettled,
  script: excelScript,
  report,
  withoutApp: excelFallback,
};

export function excelTool(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return runOfficeTool(EXCEL, args, context);
}
