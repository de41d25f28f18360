// Parses documents for the main process.
import { readFile } from 'node:fs/promises';
import { Worker } from 'node:worker_threads';
import { sum, widthOfRows } from '../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { readArchive } from '../../core/archive/read-zip.ts';
import { decodeText } from '../../core/files/text-encoding.ts';
import { serveWorker } from '../../core/workers/serve.ts';
import { checkDraft, describeReport } from './corpus/check-draft.ts';
import { corpusFromPages, type PagedDocument } from './corpus/corpus-from-pages.ts';
import { unsupportedFigures } from './corpus/figures.ts';
import type { ExtractedText } from './extracted-text.ts';
import { openPackage, partText } from './formats/document-package.ts';
import { docxWithTabs } from './formats/office.ts';
import { readableHtml } from './formats/readable-page.ts';
import { READERS } from './formats/readers.ts';
import { decodePage } from './formats/web-page.ts';
import { appendToDocx, type ParagraphsToAdd } from './formats/word-append.ts';
import { MAIN_TEXT, replaceInDocx, type TextToReplace } from './formats/word-edit.ts';
import { formatDocx, type LettersToChange } from './formats/word-letters.ts';
import { fillCellInDocx, swapCellsInDocx, type CellsToSwap, type CellToFill } from './formats/word-cells.ts';
import { missingInContents } from './formats/word-references.ts';
import { picturesIn, removeFromDocx, type PartToRemove } from './formats/word-remove.ts';
import { tablesIn } from './formats/word-places.ts';
import { addRowsToDocx, type RowsToAdd } from './formats/word-rows.ts';
import { settleInDocx, type SuggestionsToSettle } from './formats/word-suggestions.ts';
import { drawFirstPages, drawPage } from './pdf/drawing.ts';
import { describeFields, fillForm } from './pdf/form-fields.ts';
import { fromPdfjs, readPdfBytes } from './pdf/pdfjs.ts';
import { pictureIn, replacePicture, takePictures } from './pdf/pictures.ts';
import { plainPdfText } from './pdf/raw/plain-reader.ts';
import { createWorkbook, workbookAndLooks, type NewSheet } from './workbook/new/create.ts';
import { editWorkbook, type CellEdit, type SheetShape } from './workbook/edit.ts';
import { failedResultsIn } from './workbook/formulas/failed-results.ts';
import {
  cellValues,
  sheetToCsv,
  showCsv,
  showSheet,
  textNumbersIn,
  type AreaToShow,
} from './workbook/show.ts';
import { rowsForWorkbook } from './workbook/csv.ts';
import { delimitedParts, type TablePart, workbookParts } from './workbook/table-parts.ts';

const MAX_MEMORY_BYTES = 2 * 1024 ** 3;
const MAX_TEXT_CHARS = 64 * 1024 ** 2;

// The PDF libraries inflate without a bound, and without yielding. So a thread of its own ends this process before a
// hostile file can use up the computer's memory.
const MEMORY_WATCH = `setInterval(() => {
  if (process.memoryUsage.rss() > ${MAX_MEMORY_BYTES}) process.kill(process.pid, 'SIGKILL');
}, 100)`;
new Worker(MEMORY_WATCH, { eval: true, execArgv: [] }).unref();

function refuseOver(chars: number): void {
  if (chars > MAX_TEXT_CHARS) throw new Error('it holds too much text to read');
}

function bounded<Result extends ExtractedText | null>(extracted: Result): Result {
  refuseOver(extracted?.text.length ?? 0);
  return extracted;
}

function boundedParts(parts: TablePart[]): TablePart[] {
  refuseOver(sum(parts.map(({ markdown }) => markdown.length)));
  return parts;
}

interface SheetChange extends SheetShape {
  file: string;
  sheet: string;
  edits: CellEdit[];
}

export interface SheetToCreate extends NewSheet {
  /** A CSV or TSV file, whose rows it gets. */
  from?: string;
  /** Its formulas count as such. */
  formulas?: boolean;
}

interface DocumentToRead {
  file: string;
  kind: string;
  isForListener: boolean;
}

interface DraftToCheck {
  draft: string;
  folder: string;
  documents: PagedDocument[];
}

const TRACKS_CHANGES = /<w:trackRevisions(?!\s[^<>]*w:val="(?:0|false|off)")/;

const api = {
  ready: (_: undefined) => true as const,
  async readDocument({ file, kind, isForListener }: DocumentToRead) {
    return bounded(READERS.get(kind)?.(await readFile(file), kind, isForListener) ?? null);
  },
  readBytes: ({ bytes, kind }: { bytes: Uint8Array; kind: string }) =>
    bounded(READERS.get(kind)?.(Buffer.from(bytes), kind) ?? null),
  readPdfText: async ({ file, maxPages }: { file: string; maxPages?: number }) =>
    readPdfBytes(await readFile(file), { maxPages }),
  fromPdfjs: async ({ file, isForListener }: Omit<DocumentToRead, 'kind'>) =>
    bounded(await fromPdfjs(await readFile(file), isForListener)),
  plainPdfText: async (file: string) => bounded(plainPdfText(await readFile(file))),
  drawFirstPages: async ({ file, most, width }: { file: string; most: number; width: number }) =>
    drawFirstPages(await readFile(file), most, width),
  drawPage: async ({ file, page, width }: { file: string; page: number; width: number }) =>
    drawPage(await readFile(file), page, width),
  describeFields: async (file: string) => describeFields(await readFile(file)),
  fillForm: async ({ file, values }: { file: string; values: UnknownRecord }) =>
    fillForm(await readFile(file), values),
  takePictures,
  pictureIn,
  replacePicture,
  showCsv: async (area: AreaToShow) => showCsv(decodeText(await readFile(area.file)), area),
  showSheet: async (area: AreaToShow) => showSheet(await readFile(area.file), area),
  editSheet: async ({ file, sheet, edits, ...shape }: SheetChange) =>
    editWorkbook(await readFile(file), sheet, edits, shape),
  cellValues: async ({ file, sheet, refs }: { file: string; sheet: string; refs: string[] }) =>
    cellValues(await readFile(file), sheet, refs),
  sheetToCsv: async ({ file, sheet }: { file: string; sheet: string }) =>
    sheetToCsv(await readFile(file), sheet),
  async docxText({ file }: { file: string }) {
    const text = docxWithTabs(await readFile(file));
    refuseOver(text.length);
    return text;
  },
  docxTables: async ({ file }: { file: string }) =>
    tablesIn(openPackage(await readFile(file)).read(MAIN_TEXT)),
  docxPictures: async ({ file }: { file: string }) => picturesIn(openPackage(await readFile(file))),
  docxTracksChanges: async ({ file }: { file: string }) =>
    TRACKS_CHANGES.test(openPackage(await readFile(file)).read('word/settings.xml')),
  async missingInContents(file: string) {
    const parts = readArchive(await readFile(file));
    return missingInContents(partText(parts, MAIN_TEXT), parts);
  },
  removeFromDocx: async ({ file, ...removed }: PartToRemove & { file: string }) =>
    removeFromDocx(await readFile(file), removed),
  formatDocx: async ({ file, ...wanted }: LettersToChange & { file: string }) =>
    formatDocx(await readFile(file), wanted),
  replaceInDocx: async ({ file, ...wanted }: TextToReplace & { file: string }) =>
    replaceInDocx(await readFile(file), wanted),
  appendToDocx: async ({ file, ...added }: ParagraphsToAdd & { file: string }) =>
    appendToDocx(await readFile(file), added),
  addRowsToDocx: async ({ file, ...added }: RowsToAdd & { file: string }) =>
    addRowsToDocx(await readFile(file), added),
  fillCellInDocx: async ({ file, ...filled }: CellToFill & { file: string }) =>
    fillCellInDocx(await readFile(file), filled),
  swapInDocx: async ({ file, ...cells }: CellsToSwap & { file: string }) =>
    swapCellsInDocx(await readFile(file), cells),
  settleInDocx: async ({ file, ...wanted }: SuggestionsToSettle & { file: string }) =>
    settleInDocx(await readFile(file), wanted),
  createWorkbook: (sheets: NewSheet[]) => createWorkbook(sheets),
  async workbookAndLooks(given: SheetToCreate[]) {
    const sheets = await Promise.all(
      given.map(async ({ from, formulas, ...sheet }) => {
        if (!from) return sheet;
        const text = decodeText(await readFile(from));
        return { ...sheet, rows: rowsForWorkbook(text, /\.tsv$/i.test(from), formulas) };
      }),
    );
    const sizes = sheets.map(({ rows }) => ({ rows: rows.length, columns: widthOfRows(rows) }));
    const fromFiles = sheets.filter((_, at) => given[at]?.from).flatMap(({ rows }) => rows.flat());
    const leftAsText = fromFiles.filter((value) => String(value).startsWith(' =')).length;
    return { ...(await workbookAndLooks(sheets)), sizes, leftAsText };
  },
  async troubleIn(file: string) {
    const bytes = await readFile(file);
    return { texts: textNumbersIn(bytes), failed: failedResultsIn(bytes) };
  },
  readPage: async (file: string) => readableHtml(decodePage(await readFile(file))),
  async workbookParts(file: string) {
    const { parts, notes } = workbookParts(await readFile(file));
    return { parts: boundedParts(parts), notes };
  },
  delimitedParts: async ({ file, name, isTabbed }: { file: string; name: string; isTabbed: boolean }) =>
    boundedParts(delimitedParts(decodeText(await readFile(file)), name, isTabbed)),
  checkDraft({ draft, folder, documents }: DraftToCheck) {
    const corpus = corpusFromPages(folder, documents);
    const report = checkDraft(draft, corpus);
    return {
      ok: report.ok,
      text: describeReport(report, corpus),
      missingFigures: unsupportedFigures(draft, corpus),
    };
  },
};

export type DocumentsApi = typeof api;

serveWorker(api);
