// sheet.read, sheet.edit and sheet.create: workbooks and CSV files, without any spreadsheet program.
import { basename, extname } from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { joined, said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { noteKnown } from '../../../agent/tools/sharing/known-files.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import type { SheetToCreate } from '../../documents/documents.worker.ts';
import { wrongFormat, type AskedFormats } from '../../documents/workbook/new/asked-formats.ts';
import { shapeIn, shapeNotes } from '../../documents/workbook/asked-shape.ts';
import { isFormula, type CellValue } from '../../documents/workbook/cells.ts';
import { failuresNote } from '../../documents/workbook/formulas/failed-results.ts';
import { markedForExcel, toCsv } from '../../documents/workbook/csv.ts';
import type { CellEdit } from '../../documents/workbook/edit.ts';
import { writeBytes, writeFile } from '../../files/changing/change.ts';
import { onFile } from './gate.ts';

const ROWS = { usual: 200, most: 500 };
const LONG_ANSWER = 14_000;
const EDIT_ANSWER = 10_000;
const CHANGES_ASKED = 12;
const WORKBOOK = 'workbook';
/** By file ending. */
const SEPARATORS = new Map([
  ['.csv', ','],
  ['.tsv', '\t'],
]);

const separatorOf = (path: string) => SEPARATORS.get(extname(path).toLowerCase());

/** What a text means, such as an amount or a version, is told by its column. */
function asValue(value: unknown): CellValue {
  if (value == null) return null;
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return Number.isFinite(value) ? value : String(value);
  return str(value);
}

export function readSheet(args: UnknownRecord): Promise<ToolResult> {
  return onFile(args.path, async (path) => {
    const maxRows = clamp(Math.round(num(args.limit, ROWS.usual)), 1, ROWS.most);
    const area = { file: path, range: str(args.range), maxRows };
    const name = basename(path);
    const separator = separatorOf(path);
    if (separator) {
      const { rows, columns, table } = await askDocumentWorker(
        'showCsv',
        { ...area, isTabbed: separator === '\t' },
        'table',
      );
      return succeeded(clip(`${name} — ${rows} rows, ${columns} columns.\n\n${table}`, LONG_ANSWER));
    }
    const sheet = await askDocumentWorker('showSheet', { ...area, sheet: str(args.sheet) }, WORKBOOK);
    const others = sheet.sheets.filter((other) => other !== sheet.name).join(', ');
    const heading = [
      `${name} — sheet "${sheet.name}", used range ${sheet.used}`,
      others && `Other sheets: ${others}`,
      sheet.outOfDate && 'Its formulas are calculated only when a spreadsheet program opens it',
    ];
    const blocks = [
      heading.filter(Boolean).join('. '),
      sheet.formulas && `Formulas: ${sheet.formulas}`,
      sheet.textNumbers,
      sheet.marks,
      sheet.table,
    ];
    return succeeded(clip(blocks.filter(Boolean).join('\n\n'), LONG_ANSWER));
  });
}

/** A model that has not read the tool's description also writes { "B2": 15 }. */
function editsIn({ cells, edits }: UnknownRecord): CellEdit[] {
  const named = isRecord(cells) ? Object.entries(cells).map(([ref, value]) => ({ ref, value })) : cells;
  return asList(named ?? edits)
    .filter(isRecord)
    .flatMap((edit) => {
      const ref = str(edit.ref ?? edit.cell ?? edit.at)
        .trim()
        .toUpperCase();
      return ref ? [{ ref, value: asValue(edit.value ?? edit.to ?? edit.text) }] : [];
    });
}

const shown = (value: CellValue | undefined) => String(value ?? '') || '(empty)';

/** The question then says what a yes changes. */
function askingAbout(changes: readonly string[], context: ToolContext): ToolContext {
  const { confirmFile } = context;
  const more = changes.length - CHANGES_ASKED;
  const list = [...changes.slice(0, CHANGES_ASKED), ...(more > 0 ? [`…and ${more} more`] : [])].join('\n');
  return {
    ...context,
    confirmFile:
      confirmFile &&
      ((request) => confirmFile({ ...request, detail: joined([request.detail, list], '\n\n') })),
  };
}

const withReplaced = (text: string, { replaced }: ToolResult) => [text, replaced].filter(Boolean).join(' ');

export function editSheet(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return onFile(args.path, async (path) => {
    if (extname(path).toLowerCase() !== '.xlsx') {
      return failed(
        `${path} is not a .xlsx file. A .csv is plain text — read it with sheet.read and write it back with files.write, or make a workbook "from" it with sheet.create where it is long.`,
      );
    }
    const edits = editsIn(args);
    const shape = shapeIn(args);
    const others = shapeNotes(shape);
    if (edits.length + others.length === 0)
      return failed('no cells to change — give "cells": [{ "ref": "B2", "value": … }]');
    context.progress(said('writing cells: {n}', { n: edits.length }));
    const sheet = shape.newSheet?.name ?? str(args.sheet);
    noteKnown(path, context.runId);
    const change = { file: path, sheet, edits, ...shape };
    const {
      bytes,
      applied,
      others: along,
      cautions,
    } = await askDocumentWorker('editSheet', change, WORKBOOK);
    const changes = [
      ...others,
      ...applied.map(({ ref, from, to }) => `${ref}: ${shown(from)} → ${shown(to)}`),
    ];
    const result = await writeBytes(path, bytes, askingAbout(changes, context));
    if (!result.ok) return result;
    const refs = applied.map(({ ref }) => ref);
    const after = await askDocumentWorker('cellValues', { file: path, sheet, refs }, WORKBOOK);
    const values = applied.map(({ ref, from, to }, index) => {
      const value = after.shown[index];
      const calculated = value == null ? '(Excel will calculate it on open)' : `(${shown(value)})`;
      const now = isFormula(to) ? `${to} ${calculated}` : shown(value);
      return `  ${ref}: ${shown(from)} → ${now}`;
    });
    const heading = `Edited "${after.sheet}" in ${basename(path)} and read it back:`;
    const rest = [...others, ...along, 'Everything else in the workbook is untouched.', ...cautions];
    const text = [heading, ...values, '', ...rest].join('\n');
    return { ...result, text: withReplaced(clip(text, EDIT_ANSWER), result) };
  });
}

const formatsIn = (formats: unknown): AskedFormats =>
  isRecord(formats)
    ? Object.fromEntries(Object.entries(formats).map(([at, format]) => [at, str(format)]))
    : {};

/** A file that was there before the run is somebody's, whatever the model says of it. */
const isNewer = (path: string, { elapsedMs }: ToolContext) =>
  (statOrNull(path)?.birthtimeMs ?? 0) >= Date.now() - elapsedMs();

function sheetsIn(args: UnknownRecord, context: ToolContext): SheetToCreate[] {
  const { sheets, rows, from, sheet, formats, formulas } = args;
  const alone = Array.isArray(rows) || from ? [{ name: str(sheet, 'Sheet1'), rows, from, formulas }] : [];
  const given: unknown[] = Array.isArray(sheets) ? sheets : alone;
  return given.filter(isRecord).map((each, index) => {
    const file = resolvePath(str(each.from));
    return {
      name: str(each.name, `Sheet${index + 1}`),
      rows: asList(each.rows).map((row) => (Array.isArray(row) ? row : [row]).map(asValue)),
      from: file,
      formulas: (each.formulas ?? formulas) === true && isNewer(file, context),
      formats: formatsIn(each.formats ?? (given === alone ? formats : undefined)),
    };
  });
}

/** Why a sheet cannot get its rows from that file. */
function refusalOf({ from }: SheetToCreate): string | null {
  if (!from) return null;
  return separatorOf(from)
    ? refuse(from)
    : `${from} is no .csv or .tsv file, so no sheet can be made "from" it`;
}

export function createSheet(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return onFile(args.path, async (path) => {
    const sheets = sheetsIn(args, context);
    const [first] = sheets;
    const separator = separatorOf(path);
    if (!first || sheets.every(({ rows, from }) => rows.length === 0 && (!from || separator)))
      return failed('there are no rows — give "rows": [["Header"],["value"]]');
    const wrong = sheets.map((sheet) => refusalOf(sheet) ?? wrongFormat(sheet.formats ?? {})).find(Boolean);
    if (wrong) return failed(wrong);
    if (separator) {
      if (sheets.length > 1)
        return failed('a CSV holds one sheet. Write a .xlsx, or write one CSV per sheet.');
      const result = await writeFile(path, markedForExcel(toCsv(first.rows, separator)), context);
      const text = withReplaced(`Wrote ${first.rows.length} rows to ${path}.`, result);
      return result.ok ? { ...result, text } : result;
    }
    context.progress(said('building the workbook'));
    const { bytes, looks, sizes, leftAsText } = await askDocumentWorker('workbookAndLooks', sheets, WORKBOOK);
    if (sizes.every(({ rows }) => rows === 0)) return failed('there are no rows in that file');
    const result = await writeBytes(path, bytes, context);
    if (!result.ok) return result;
    const { texts, failed: failing } = await askDocumentWorker('troubleIn', path, WORKBOOK);
    const described = sheets.map(
      ({ name }, index) => `"${name}" (${sizes[index]?.rows} rows × ${sizes[index]?.columns} columns)`,
    );
    const created = `Created ${path} with ${described.join(', ')}.`;
    const advice =
      'An amount such as "1.035 €" can mean two numbers, so it stays a text: write it as a number.';
    const asText =
      leftAsText > 0 &&
      `NOT CALCULATED: ${counted(leftAsText, 'cell')} of that file begin with "=" and stay texts, since a file of somebody else's must not calculate here. If you wrote all of it yourself for this request, create the workbook again with "formulas": true beside "from".`;
    const notes = [asText, ...texts, texts.length > 0 && advice, ...failuresNote(failing), looks];
    return { ...result, text: withReplaced([created, ...notes].filter(Boolean).join(' '), result) };
  });
}
