// office.word where there is no Word: works on the file itself.
import { basename, extname } from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { countWords } from '../../../../shared/text/letters.ts';
import { collapseSpaces, counted } from '../../../../shared/text/strings.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { noteKnown } from '../../../agent/tools/sharing/known-files.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { extractText } from '../../documents/extract.ts';
import type { TableCell } from '../../documents/formats/word-places.ts';
import { toRef } from '../../documents/workbook/references.ts';
import { backUpAndWrite, confirmed, writeBytes } from '../../files/changing/change.ts';
import { measure } from '../../files/operation.ts';
import { writeDocx } from '../../writing/write-document.ts';
import { capped, fileRecord, LIMITS } from '../outcomes.ts';
import { beginsWithTitle, paragraphsToMarkdown } from './markdown.ts';
import {
  casesIn,
  cellIn,
  cellsToSwap,
  formatIn,
  nameOfPart,
  paragraphsIn,
  partToRemove,
  placeToFormat,
  rowPlaceIn,
  rowsIn,
  suggestionsIn,
  textsIn,
} from './word-request.ts';
import { WHICH_PARAGRAPHS } from './append-script.ts';
import { settledClaim } from './suggestions-script.ts';
import { refuseNoFormat, refuseNoPlace } from './format-script.ts';
import {
  holdsNewRows,
  inLongerWords,
  inOtherLetters,
  missingParagraphs,
  notFound,
  picturesList,
  tablesToMarkdown,
} from './word-text.ts';

const TITLE_CHARS = 80;
const QUOTED_CHARS = 60;
const TABLE_ROWS_SHOWN = 40;
const KIND = 'document';

const whyNot = () => (isWindows() ? 'Word is not installed on this PC' : 'Word is only on Windows');

async function readFromFile(path: string): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist.`);
  const isDocx = extname(path).toLowerCase() === '.docx';
  const text = isDocx
    ? await askDocumentWorker('docxText', { file: path }, KIND)
    : (await extractText(path))?.text;
  if (!text) return failed('that file could not be read.');
  const tables = isDocx ? await askDocumentWorker('docxTables', { file: path }, KIND) : [];
  const grids = tablesToMarkdown(tables, TABLE_ROWS_SHOWN);
  // Their cells stand in the text as well.
  const pictures = isDocx ? await askDocumentWorker('docxPictures', { file: path }, KIND) : [];
  const list = picturesList(pictures);
  const shown =
    (grids && `\n\n${capped(grids, LIMITS.read / 2)}`) + (list && `\n\n${capped(list, LIMITS.read / 8)}`);
  const words = counted(countWords(text), 'word');
  const heading = `${basename(path)} (${words}, read from the file; ${whyNot()}):\n\n`;
  return succeeded(`${capped(heading + text, LIMITS.read - shown.length)}${shown}`);
}

async function createFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const paragraphs = paragraphsIn(args);
  const [first] = paragraphs;
  if (!first) return failed(WHICH_PARAGRAPHS);
  if (await measure(path))
    return failed(`${path} already exists, and ${whyNot()} to change it in place. Give a new file name.`);
  // A title of its own stands in the text, whole.
  const title = beginsWithTitle(paragraphs) ? undefined : cutText(first.text, TITLE_CHARS);
  const { bytes } = await writeDocx(paragraphsToMarkdown(paragraphs), { name: title });
  const written = await writeBytes(path, bytes, context);
  if (!written.ok) return written;
  const missing = missingParagraphs(
    paragraphs.map(({ text }) => text),
    [(await extractText(path))?.text],
  );
  if (missing.length > 0) {
    const quoted = missing.map((text) => `"${cutText(text, QUOTED_CHARS)}"`).join('; ');
    return failed(`the document was written but reading it back misses: ${quoted}`);
  }
  const name = basename(path);
  const count = paragraphs.length;
  return {
    ...succeeded(
      `${whyNot()}, so Dorvane built ${name} itself and read it back: all ${count} paragraph(s) are in it.`,
    ),
    ...(await fileRecord(path)),
    readBack: {
      claim: `${count} paragraph(s) are in ${name}, read back from the file`,
      detail: 'read back from the .docx written',
    },
  };
}

/** Asked first, so that nothing that is saved meanwhile is written over. Null when the file may be changed. */
async function refusalToChange(path: string, context: ToolContext): Promise<ToolResult | null> {
  if (!(await measure(path))) return failed(`${path} does not exist.`);
  const declined = await confirmed(
    { action: 'write', path, detail: said('Change {path}.', { path }) },
    context,
  );
  noteKnown(path, context.runId);
  return declined;
}

/** Whoever the document goes back to looks for what is marked. */
const UNMARKED =
  ' The document tracks changes, and this one is not marked in it: tell the person, so that nobody overlooks it.';

/** `claim` is what the file was read back for. */
async function readBack(path: string, claim: string, notes: string): Promise<ToolResult> {
  return {
    ...succeeded(
      `${whyNot()}, so Dorvane changed ${basename(path)} itself and read it back: ${claim}, and its look and all else stayed.${notes}`,
    ),
    ...(await fileRecord(path)),
    readBack: { claim: `${claim} in ${basename(path)}`, detail: 'read back from the .docx written' },
  };
}

async function changed(path: string, claim: string, backup: string): Promise<ToolResult> {
  const isTracked = await askDocumentWorker('docxTracksChanges', { file: path }, KIND);
  return readBack(path, claim, (isTracked ? UNMARKED : '') + backup);
}

const notThere = (path: string, backup: string) =>
  failed(`written, but reading ${basename(path)} back does not show the change.${backup}`);

async function fillCell(
  path: string,
  cell: TableCell,
  text: string,
  context: ToolContext,
): Promise<ToolResult> {
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const bytes = await askDocumentWorker('fillCellInDocx', { file: path, cell, text }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  const tables = await askDocumentWorker('docxTables', { file: path }, KIND);
  const says = tables[cell.table - 1]?.[cell.row - 1]?.[cell.column - 1] ?? '';
  if (collapseSpaces(says) !== collapseSpaces(text)) return notThere(path, backup);
  return changed(path, `cell ${toRef(cell.column, cell.row)} has its new text`, backup);
}

async function swapInFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const cells = cellsToSwap(args);
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const bytes = await askDocumentWorker('swapInDocx', { file: path, ...cells }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  const [one, other] = [cells.cell, cells.other].map(({ column, row }) => toRef(column, row));
  return changed(path, `${one} and ${other} changed places, with their colours`, backup);
}

async function removeInFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const asked = partToRemove(args);
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const left = async () => {
    if (asked.row) return (await askDocumentWorker('docxTables', { file: path }, KIND)).flat().length;
    return asked.picture
      ? (await askDocumentWorker('docxPictures', { file: path }, KIND)).length
      : (await askDocumentWorker('docxText', { file: path }, KIND)).length;
  };
  const before = await left();
  const bytes = await askDocumentWorker('removeFromDocx', { file: path, ...asked }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  if ((await left()) >= before) return notThere(path, backup);
  return changed(
    path,
    `${nameOfPart(asked)} is gone`,
    (asked.paragraph && (await aboutContents(path))) + backup,
  );
}

async function settleInFile(
  action: string,
  path: string,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  const wanted = suggestionsIn(action, args);
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const { bytes, count, left } = await askDocumentWorker('settleInDocx', { file: path, ...wanted }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  return readBack(path, settledClaim(action, count, left), backup);
}

async function replaceInFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const { find, replace } = textsIn(args);
  const cell = cellIn(args);
  if (cell && !find && args.replace != null) return fillCell(path, cell, replace, context);
  if (!find) return failed('give "find", the text to replace, and "replace".');
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const wanted = { file: path, find, replace, matchCase: casesIn(args), cell };
  const { bytes, count, matchCase } = await askDocumentWorker('replaceInDocx', wanted, KIND);
  if (count === 0) return failed(notFound(find, 'replace'));
  const countNow = async (text: string, sameLetters: boolean) => {
    const search = { ...wanted, find: text, matchCase: sameLetters };
    return (await askDocumentWorker('replaceInDocx', search, KIND)).count;
  };
  const others = matchCase ? (await countNow(find, false)) - count : 0;
  const backup = await backUpAndWrite(path, bytes, context);
  const [line] = replace.split(/\r?\n/).filter(Boolean);
  const after = await countNow(line ?? find, matchCase);
  if (line ? after < count : after > 0) return notThere(path, backup);
  const longer = inLongerWords(replace, (await extractText(path))?.text ?? '');
  const notes = inOtherLetters(find, others) + longer + backup;
  return changed(path, `"${find}" was replaced ${count} time(s)`, notes);
}

async function formatInFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const place = placeToFormat(args);
  const { find } = place;
  const format = formatIn(args);
  refuseNoPlace(place);
  refuseNoFormat(format);
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const { bytes, count } = await askDocumentWorker('formatDocx', { file: path, find, ...format }, KIND);
  if (count === 0) return failed(notFound(find, 'format'));
  const backup = await backUpAndWrite(path, bytes, context);
  return changed(
    path,
    find ? `"${find}" has its new look in ${count} place(s)` : 'all of its text has the new look',
    backup,
  );
}

/** Only Word knows on which page a heading stands. */
async function aboutContents(path: string): Promise<string> {
  const missing = await askDocumentWorker('missingInContents', path, KIND);
  if (missing === null) return '';
  const names = missing.map((text) => `"${cutText(text, QUOTED_CHARS)}"`).join(', ');
  return ` Its contents page ${names && `does not list ${names}, and `}may tell the pages from before: tell the person that in Word a right-click on it and "Update Field" puts that right.`;
}

async function appendToFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const paragraphs = paragraphsIn(args);
  if (paragraphs.length === 0) return failed(WHICH_PARAGRAPHS);
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const after = str(args.after);
  const bytes = await askDocumentWorker('appendToDocx', { file: path, paragraphs, after }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  const texts = paragraphs.map(({ text }) => text);
  if (missingParagraphs(texts, [(await extractText(path))?.text]).length > 0) return notThere(path, backup);
  const place = after ? `after "${cutText(after, QUOTED_CHARS)}"` : 'at the end';
  const notes = (await aboutContents(path)) + backup;
  return changed(path, `${texts.length} paragraph(s) were added ${place}`, notes);
}

async function addRowsToFile(path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const rows = rowsIn(args);
  const place = rowPlaceIn(args);
  if (rows.flat().length === 0) return failed('give "rows": [["value","value"]]');
  const refusal = await refusalToChange(path, context);
  if (refusal) return refusal;
  const bytes = await askDocumentWorker('addRowsToDocx', { file: path, rows, ...place }, KIND);
  const backup = await backUpAndWrite(path, bytes, context);
  const tables = await askDocumentWorker('docxTables', { file: path }, KIND);
  if (!tables.some((table) => holdsNewRows(table, rows))) return notThere(path, backup);
  const beside = `${place.before ? 'above' : 'below'} "${cutText(place.before || place.after, QUOTED_CHARS)}"`;
  return changed(path, `${rows.length} row(s) were added ${beside}`, backup);
}

function needsWord(action: string): string {
  const what = action === 'save' ? 'converted' : 'changed like that';
  return `${whyNot()}, so an existing document cannot be ${what}. "replace", "append", "swap", "remove", "accept", "reject", "format", and "table" with "after" or "before" work on the file itself. For the rest, read it with "action": "read", then write a new file with "action": "create" (or doc.write for a PDF), and say so in the answer.`;
}

type InFile = (path: string, args: UnknownRecord, context: ToolContext) => Promise<ToolResult>;

const IN_FILE: ReadonlyMap<string, InFile> = new Map<string, InFile>([
  ['read', readFromFile],
  ['create', createFile],
  ['replace', replaceInFile],
  ['append', appendToFile],
  ['swap', swapInFile],
  ['remove', removeInFile],
  ['accept', (...call) => settleInFile('accept', ...call)],
  ['reject', (...call) => settleInFile('reject', ...call)],
  ['format', formatInFile],
  ['table', addRowsToFile],
]);

/** A table that goes beside no row is a new one, which only Word draws. */
const inFile = (action: string, { after, before }: UnknownRecord) =>
  action === 'table' && !str(after) && !str(before) ? undefined : IN_FILE.get(action);

/** Why only Word can do this. Null where the file itself will do. */
export const onlyInWord = (action: string, args: UnknownRecord): string | null =>
  inFile(action, args) ? null : needsWord(action);

export async function wordFallback(
  action: string,
  path: string,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  return inFile(action, args)?.(path, args, context) ?? failed(needsWord(action));
}
