// Reads a PDF's pages with pdf.js. It runs in the documents worker.
import { said } from '../../../../shared/language/said.ts';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import type { PDFPageProxy } from 'pdfjs-dist';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { noText, tidy, withoutControls, type ExtractedText } from '../extracted-text.ts';
import { MAX_PIXELS } from '../pictures/picture-size.ts';
import { readablePages } from '../text-quality.ts';
import { withGroupsApart } from './drawn-numbers.ts';
import { layoutPage, type PageLayout } from './layout.ts';
import { mayBeTurned, withLigatures } from './ligatures.ts';
import type { PdfTextItem } from './lines.ts';
import { withoutRunningLines } from './running-lines.ts';

const MAX_PDF_PAGES = 2000;
/** A page with less text than this may be a picture of a page. */
const FEW_CHARS = 16;
const FIELD_TEXT_HEIGHT = 10;
const IMAGE_OPERATORS = [
  'paintImageXObject',
  'paintInlineImageXObject',
  'paintImageMaskXObject',
  'paintJpegXObject',
];

export interface PdfPageText extends PageLayout {
  page: number;
  /** It looks like a picture of a page. */
  scanned: boolean;
}

export interface PdfText {
  pageCount: number;
  pages: PdfPageText[];
  title?: string;
}

interface ReadOptions {
  maxPages?: number;
}

function readerFolder(): string {
  try {
    return dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json')).replaceAll('\\', '/');
  } catch {
    throw new Error('the PDF reader is not installed');
  }
}

/** In Electron's worker processes pdf.js believes that it runs in a page, and would fetch its own data files. */
class ReaderFiles {
  readonly #folders: UnknownRecord;

  constructor(folders: UnknownRecord) {
    this.#folders = folders;
  }

  async fetch({ kind, filename }: { kind: string; filename: string }): Promise<Uint8Array> {
    return new Uint8Array(await readFile(`${asString(this.#folders[kind])}${filename}`));
  }
}

export async function openPdf(
  bytes: Uint8Array,
  options: { CanvasFactory?: object; maxImageSize?: number } = {},
) {
  const folder = readerFolder();
  // Imported here, its worker half runs on this thread and needs no address.
  const [pdfjs] = await Promise.all([
    import('pdfjs-dist/legacy/build/pdf.mjs'),
    import('pdfjs-dist/legacy/build/pdf.worker.mjs'),
  ]);
  const task = pdfjs.getDocument({
    data: new Uint8Array(bytes),
    disableFontFace: true,
    useSystemFonts: false,
    useWorkerFetch: false,
    BinaryDataFactory: ReaderFiles,
    verbosity: 0,
    maxImageSize: MAX_PIXELS,
    ...options,
    cMapUrl: `${folder}/cmaps/`,
    cMapPacked: true,
    standardFontDataUrl: `${folder}/standard_fonts/`,
    wasmUrl: `${folder}/wasm/`,
  });
  return { task, pdfjs };
}

/** Some PDFs hold each Arabic letter in the shape that it has in its word, and "fi" as one letter. No search finds those. */
export const plainLetters = (text: string) =>
  withoutControls(text).replace(/[\uFB00-\uFDFF\uFE70-\uFEFC]+/g, (shapes) => shapes.normalize('NFKC'));

/** What stands in the fields of a form is no part of the page's own text. */
async function fieldValuesOf(page: PDFPageProxy): Promise<PdfTextItem[]> {
  return (await page.getAnnotations().catch(() => [])).flatMap((annotation: unknown) => {
    const { fieldValue, rect, checkBox, radioButton, exportValue, buttonValue, options, hidden } =
      asRecord(annotation);
    const isButton = checkBox === true || radioButton === true;
    const isChosen = fieldValue === (checkBox ? exportValue : buttonValue);
    const choices = asList(options).map(asRecord);
    const shown = [fieldValue ?? []]
      .flat()
      .map((each) => toText(choices.find((choice) => choice.exportValue === each)?.displayValue ?? each));
    const value = isButton ? (isChosen ? '☑' : '') : shown.join(', ').trim();
    const [x = 0, y = 0, right = 0, top = 0] = asList(rect).map((side) => asNumber(side));
    if (!value || hidden === true) return [];
    const h = Math.min(FIELD_TEXT_HEIGHT, top - y);
    return [{ str: value, x, y: y + (top - y - h) / 2, w: right - x, h }];
  });
}

/** What each page draws, piece by piece and letter by letter. Without its pictures, which would take most of the time. */
class DrawnLetters {
  readonly #bytes: Uint8Array;
  #opened: ReturnType<typeof openPdf> | undefined;

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes;
  }

  async on(number: number): Promise<string[][]> {
    this.#opened ??= openPdf(this.#bytes, { maxImageSize: 1 });
    const { task, pdfjs } = await this.#opened;
    const page = await (await task.promise).getPage(number);
    const { fnArray, argsArray } = await page.getOperatorList();
    page.cleanup();
    return fnArray.flatMap((operator, index) =>
      operator === pdfjs.OPS.showText
        ? [
            asList(asList(argsArray[index])[0]).map((glyph) =>
              plainLetters(asString(asRecord(glyph).unicode)),
            ),
          ]
        : [],
    );
  }

  async close(): Promise<void> {
    await (await this.#opened)?.task.destroy();
  }
}

async function runsOf(page: PDFPageProxy, letters: DrawnLetters): Promise<PdfTextItem[]> {
  // pdf.js turns Arabic round. A letter that stands for two must not have been parted before.
  const { items } = await page.getTextContent({ disableNormalization: true });
  const read = items.flatMap((item) => {
    if (!('str' in item)) return [];
    const [a = 0, b = 0, c = 0, d = 0, x = 0, y = 0] = item.transform.map((value) => asNumber(value));
    return [
      {
        str: plainLetters(item.str),
        x,
        y,
        w: item.width || 0,
        h: item.height > 0 ? item.height : Math.hypot(c, d) || Math.hypot(a, b),
      },
    ];
  });
  const drawn = mayBeTurned(read) ? await letters.on(page.pageNumber).catch(() => []) : [];
  const runs = withGroupsApart(
    withLigatures(read, drawn.flat()),
    drawn.map((piece) => piece.join('')),
  );
  // Each right after what is written on its line, as if they were part of the page's own text.
  for (const value of await fieldValuesOf(page)) {
    const label = runs.findLastIndex(({ y }) => Math.abs(y - value.y) < value.h / 2);
    runs.splice(label < 0 ? runs.length : label + 1, 0, value);
  }
  return runs;
}

interface PagesRead<Read> {
  pageCount: number;
  title: string;
  pages: Read[];
}

async function eachPage<Read>(
  bytes: Uint8Array,
  read: (runs: PdfTextItem[], page: PDFPageProxy, operators: UnknownRecord) => Read | Promise<Read>,
  { maxPages = MAX_PDF_PAGES }: ReadOptions = {},
): Promise<PagesRead<Read>> {
  const { task, pdfjs } = await openPdf(bytes);
  const letters = new DrawnLetters(bytes);
  try {
    const pdf = await task.promise;
    const metadata = await pdf.getMetadata().catch(() => null);
    const title = asString(asRecord(metadata?.info).Title).trim();
    const pages: Read[] = [];
    for (let number = 1; number <= Math.min(pdf.numPages, maxPages); number++) {
      const page = await pdf.getPage(number);
      try {
        pages.push(await read(await runsOf(page, letters), page, asRecord(pdfjs.OPS)));
      } finally {
        page.cleanup();
      }
    }
    return { pageCount: pdf.numPages, pages, title };
  } finally {
    await Promise.allSettled([task.destroy(), letters.close()]);
  }
}

export async function readPdfBytes(bytes: Uint8Array, options: ReadOptions = {}): Promise<PdfText> {
  const readPage = async (
    runs: PdfTextItem[],
    page: PDFPageProxy,
    operators: UnknownRecord,
  ): Promise<PdfPageText> => {
    const layout = layoutPage(runs);
    const paintsImage = () =>
      page.getOperatorList().then(
        ({ fnArray }) => IMAGE_OPERATORS.some((name) => fnArray.includes(asNumber(operators[name]))),
        () => layout.chars === 0,
      );
    return {
      page: page.pageNumber,
      ...layout,
      scanned: layout.chars < FEW_CHARS && (await paintsImage()),
    };
  };
  const { title, ...read } = await eachPage(bytes, readPage, options);
  return { ...read, ...(title && { title }) };
}

/** A listener is spared what every page bears. */
async function markdownPages(bytes: Uint8Array, isForListener: boolean): Promise<PagesRead<PageLayout>> {
  if (!isForListener) return eachPage(bytes, (runs) => layoutPage(runs));
  const { pages, ...read } = await eachPage(bytes, (runs) => runs);
  return { ...read, pages: withoutRunningLines(pages).map(layoutPage) };
}

/** Null when it finds no text, or nonsense. */
export async function fromPdfjs(bytes: Uint8Array, isForListener = false): Promise<ExtractedText | null> {
  try {
    const { pageCount, pages } = await markdownPages(bytes, isForListener);
    const readable = readablePages(pages.map(({ markdown }) => tidy(markdown)));
    return readable?.text ? { ...readable, kind: 'pdf', parts: pageCount } : null;
  } catch (error) {
    if (asRecord(error).name !== 'PasswordException') throw error;
    return noText('pdf', said('this PDF is locked with a password, so it cannot be read'));
  }
}
