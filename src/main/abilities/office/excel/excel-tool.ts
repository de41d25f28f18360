// office.excel: works in a workbook, and believes only what Excel reads back.
import { basename } from 'node:path';
import { asNumber, asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { gridToMarkdown } from '../../documents/workbook/grid-table.ts';
import { capped, fileRecord, LIMITS } from '../outcomes.ts';
import { asGrid, listOf, type OfficeAnswer } from '../script/answer.ts';
import { firstCell } from '../script/ranges.ts';
import { runOfficeTool, type OfficeApp } from '../work-in-office.ts';
import { excelFallback } from './excel-fallback.ts';
import { excelRequest } from './excel-request.ts';
import { excelScript, type ExcelRequest } from './excel-script.ts';
import { verifyRange } from './verify-range.ts';

const ROWS_SHOWN = { read: 200, changed: 40 };
const DIFFERENCES_SHOWN = 12;
const ALREADY_OPEN =
  ' (The workbook was already open in Excel, so it was changed where it is and left open.)';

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

/** With the cells' real addresses. */
function gridIn({ answer, address }: Told, limit: number): string {
  return gridToMarkdown(asGrid(answer.values), limit, firstCell(address) ?? undefined);
}

const namesIn = ({ answer }: Told) => listOf(answer.sheets).map(toText).join(', ');

function proved({ made }: Told, text: string, claim: string, detail: string): ToolResult {
  return { ...succeeded(capped(text, LIMITS.changed)), ...made, readBack: { claim, detail } };
}

function afterRead(told: Told): ToolResult {
  const { answer, name, sheet, address } = told;
  const heading = `${name} — sheet "${sheet}", ${address} (used range ${asString(answer.used)}). Sheets: ${namesIn(told)}.`;
  return succeeded(capped(`${heading}\n\n${gridIn(told, ROWS_SHOWN.read)}`, LIMITS.read));
}

function afterWrite({ range, values }: RequestFor<'write'>, told: Told): ToolResult {
  const { answer, name, sheet, address, notes, backup } = told;
  const differences = verifyRange(range, values, asGrid(answer.values), asGrid(answer.formulas));
  const grid = gridIn(told, ROWS_SHOWN.changed);
  if (differences.length > 0) {
    const lines = differences.slice(0, DIFFERENCES_SHOWN).map(({ cell, wanted, got, why }) => {
      const note = why === 'error' ? ' (the formula gives an error)' : '';
      return `${cell}: wanted ${JSON.stringify(wanted)}, Excel has ${JSON.stringify(got)}${note}`;
    });
    const heading = `written and read back from Excel, but ${differences.length} cell(s) differ:`;
    return failed(capped(`${[heading, ...lines].join('\n')}${backup}\n\n${grid}`, LIMITS.changed));
  }
  if (answer.saved === false)
    return failed(`the cells were written but Excel did not save the workbook.${backup}`);
  const width = values.reduce((widest, row) => Math.max(widest, row.length), 0);
  return proved(
    told,
    `Wrote ${address} on "${sheet}" in ${name}, saved, and read it back from Excel after it calculated — every cell matches.${notes}\n\n${grid}`,
    `${address} on "${sheet}" in ${name} holds the ${values.length * width} value(s) written`,
    'read back from Excel after it calculated and saved',
  );
}

function afterFormat({ bold, italic, numberFormat }: RequestFor<'format'>, told: Told): ToolResult {
  const { answer, name, sheet, address, notes, backup } = told;
  const differs = (wanted: boolean | undefined, got: unknown) =>
    wanted !== undefined && wanted !== Boolean(got);
  const missed: string[] = [];
  if (differs(bold, answer.bold)) missed.push('bold');
  if (differs(italic, answer.italic)) missed.push('italic');
  if (numberFormat && answer.numberFormat !== numberFormat)
    missed.push(`number format (Excel has "${toText(answer.numberFormat)}")`);
  if (missed.length > 0)
    return failed(
      `formatted ${address}, but reading it back shows ${missed.join(', ')} did not take.${backup}`,
    );
  return proved(
    told,
    `Formatted ${address} on "${sheet}" in ${name}, saved, and read the format back.${notes}`,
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
    `Added a chart ${title && `"${title}" `}with ${series} series on "${sheet}" in ${name} (${asNumber(answer.charts)} chart(s) on that sheet now), and saved.${notes}`,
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
  const { answer, name, made, backup } = told;
  if (!made.file || answer.exists !== true)
    return failed(`Excel said it saved, but the file is not there.${backup}`);
  const { bytes } = made.file;
  return proved(
    told,
    `Saved ${name} as ${as} (${bytes} bytes).${backup}`,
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
    notes: `${answer.wasOpen === true ? ALREADY_OPEN : ''}${backup}`,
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
  file: 'workbook',
  endings: ['.xlsx', '.xlsm', '.xls'],
  wrongFile: 'office.excel works on .xlsx/.xlsm/.xls workbooks. A .csv is text: sheet.read and files.write.',
  request: excelRequest,
  script: excelScript,
  report,
  withoutApp: excelFallback,
};

export function excelTool(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return runOfficeTool(EXCEL, args, context);
}
