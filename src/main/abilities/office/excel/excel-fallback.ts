// office.excel where there is no Excel: reads and changes the values in the file itself.
import { basename, extname } from 'node:path';
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { said } from '../../../../shared/language/said.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { noteKnown } from '../../../agent/tools/sharing/known-files.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { shapeNotes } from '../../documents/workbook/asked-shape.ts';
import { isFormula, type CellValue } from '../../documents/workbook/cells.ts';
import { markedForExcel } from '../../documents/workbook/csv.ts';
import { goingOnNote } from '../../documents/workbook/formulas/longer-lists.ts';
import { backUpAndWrite, confirmed, writeBytes, writeFile } from '../../files/changing/change.ts';
import { measure } from '../../files/operation.ts';
import { capped, fileRecord, LIMITS, saveTarget } from '../outcomes.ts';
import { saveFormat } from '../script/frame.ts';
import { firstCell, rangeFor } from '../script/ranges.ts';
import { changedShape, editsFrom, sheetNamesIn, startIn, valuesIn } from './excel-request.ts';
import { sameFormula } from './verify-range.ts';

const ROWS_SHOWN = 200;
const DIFFERENCES_SHOWN = 8;
const KIND = 'workbook';

interface FileCall {
  path: string;
  name: string;
  /** The first one when empty. */
  sheet: string;
  args: UnknownRecord;
  context: ToolContext;
}

const whyNot = () => (isWindows() ? 'Excel is not installed on this PC' : 'Excel is only on Windows');

const needsItself = (what: string) =>
  `${whyNot()}, so ${what} needs Excel itself. Say so in the answer; the values can still be read and written.`;
const needsExcel = (what: string) => failed(needsItself(what));

function whyOnlyExcel(action: string): string {
  if (action === 'chart')
    return `${needsItself('a chart')} Or draw them in a document of their own: doc.write makes a chart of a code block of the language chart.`;
  return needsItself(action === 'format' ? 'cell formatting' : 'that');
}

async function readFromFile({ path, name, sheet, args }: FileCall): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist.`);
  const area = { file: path, sheet, range: str(args.range), maxRows: ROWS_SHOWN };
  const shown = await askDocumentWorker('showSheet', area, KIND);
  const heading = `${name} — sheet "${shown.name}", used range ${shown.used} (read from the file; ${whyNot()}).`;
  const blocks = [
    heading,
    shown.formulas && `Formulas: ${shown.formulas}`,
    shown.textNumbers,
    shown.marks,
    shown.table,
  ];
  return succeeded(capped(blocks.filter(Boolean).join('\n\n'), LIMITS.read));
}

function isAsStored(stored: CellValue, value: CellValue, formula: string | null): boolean {
  if (isFormula(stored)) return formula !== null && sameFormula(stored, `=${formula}`);
  return (stored ?? '') === (value ?? '');
}

/** Only the cells that are given. Those beside a short row stay as they are. */
async function writeIntoFile({ path, name, sheet, args, context }: FileCall): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist. Create it first.`);
  const values = valuesIn(args);
  const width = widthOfRows(values);
  const shape = changedShape(args, values);
  const changes = shapeNotes(shape);
  const start = startIn(args);
  const range = rangeFor(start, values.length, width);
  if (!firstCell(start) || (!range && (changes.length === 0 || width > 0)))
    return failed('give "range" (the top-left cell, like B2) and "values" as rows of cells.');
  const edits = editsFrom(start, values);
  const on = shape.newSheet?.name ?? sheet;
  // Asked first, so that nothing that is saved meanwhile is written over.
  const detail = said('Change cells in {path}: {n}.', { path, n: edits.length });
  const declined = await confirmed({ action: 'write', path, detail }, context);
  if (declined) return declined;
  noteKnown(path, context.runId);
  const { bytes, applied, others, cautions } = await askDocumentWorker(
    'editSheet',
    { file: path, sheet: on, edits, ...shape },
    KIND,
  );
  const backup = await backUpAndWrite(path, bytes, context);
  const refs = applied.map(({ ref }) => ref);
  const after = await askDocumentWorker('cellValues', { file: path, sheet: on, refs }, KIND);
  const different = applied.filter(
    ({ stored }, index) => !isAsStored(stored, after.values[index] ?? null, after.formulas[index] ?? null),
  );
  if (different.length > 0) {
    const first = different.slice(0, DIFFERENCES_SHOWN).map(({ ref }) => ref);
    return failed(
      `written, but reading the file back shows ${different.length} cell(s) differ: ${first.join(', ')}.${backup}`,
    );
  }
  const cells = range && `wrote ${range} into the file itself and read it back: every cell matches`;
  const done = [
    `${whyNot()}, so Dorvane ${cells || 'changed the file itself'}.`,
    ...changes,
    ...goingOnNote(applied.slice(edits.length).map(({ ref, to }) => ({ ref, value: to }))),
    ...others,
    'Formulas are stored and Excel calculates them when the file is opened.',
  ].join(' ');
  const notes = cautions.map((note) => ` ${note}`).join('');
  return {
    ...succeeded(`${done}${backup}${notes}`),
    ...(await fileRecord(path)),
    readBack: {
      claim: range ? `${range} in ${name} holds the ${edits.length} value(s) written` : changes.join(' '),
      detail: 'read back from the .xlsx written',
    },
  };
}

async function createFile({ path, name, args, context }: FileCall): Promise<ToolResult> {
  if (await measure(path)) return failed(`${path} already exists.`);
  // Excel opens no other format under these names.
  if (extname(path).toLowerCase() !== '.xlsx') return needsExcel('a new workbook that is no .xlsx');
  const names = sheetNamesIn(args);
  const sheets = (names.length > 0 ? names : ['Sheet1']).map((sheet) => ({ name: sheet, rows: [] }));
  const written = await writeBytes(path, await askDocumentWorker('createWorkbook', sheets, KIND), context);
  if (!written.ok) return written;
  const made = await fileRecord(path);
  return {
    ...succeeded(`Created ${name} (${whyNot()}, so Dorvane built it).`),
    ...made,
    ...(made.file && { readBack: { claim: `${name} exists`, detail: `${made.file.bytes} bytes on disk` } }),
  };
}

async function saveAsCsv({ path, sheet, args, context }: FileCall): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist.`);
  const target = saveTarget(args);
  if (saveFormat(target, 'excel') !== 'csv') return needsExcel('that');
  const made = await askDocumentWorker('sheetToCsv', { file: path, sheet }, KIND);
  const written = await writeFile(target, markedForExcel(made.csv), context);
  if (!written.ok) return written;
  const gaps =
    made.uncalculated > 0
      ? ` ${made.uncalculated} formula(s) in it have not been calculated yet, so their cells are empty there: Excel has to open and save the workbook first. Say so in the answer.`
      : '';
  return {
    ...succeeded(`Saved "${made.sheet}" as ${target}.${gaps}`),
    ...(await fileRecord(target)),
  };
}

const IN_FILE: ReadonlyMap<string, (call: FileCall) => Promise<ToolResult>> = new Map([
  ['read', readFromFile],
  ['write', writeIntoFile],
  ['create', createFile],
  ['save', saveAsCsv],
]);

/** Why only Excel can do this. Null where the file itself will do. */
export const onlyInExcel = (action: string): string | null =>
  IN_FILE.has(action) ? null : whyOnlyExcel(action);

export async function excelFallback(
  action: string,
  path: string,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  const call: FileCall = { path, name: basename(path), sheet: str(args.sheet).trim(), args, context };
  return IN_FILE.get(action)?.(call) ?? failed(whyOnlyExcel(action));
}
