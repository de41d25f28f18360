// A PDF's pages as Markdown, with OCR for those that are pictures.
import { askDocumentWorker } from '../document-worker.ts';
import { MAX_PAGES_PER_CALL, ocrAvailable, ocrPdf } from '../ocr/windows-ocr.ts';
import { inkedChars } from './layout.ts';
import type { PdfPageText, PdfText } from './pdfjs.ts';

const MAX_OCR_PAGES = 120;
const MIN_OCR_CHARS = 4;

type PageRange = [first: number, last: number];
type ReadPage = PdfPageText & { source: 'text' | 'none' | 'ocr' };

export interface PdfReadResult extends PdfText {
  pages: ReadPage[];
  ocrPages: number;
  /** Scanned pages that are still without text. */
  unreadPages: number;
}

function readPdfText(file: string, { maxPages }: { maxPages?: number } = {}): Promise<PdfText> {
  return askDocumentWorker('readPdfText', { file, maxPages });
}

/** 0 where that cannot be told. */
export function pdfPageCount(file: string): Promise<number> {
  return readPdfText(file, { maxPages: 0 }).then(
    ({ pageCount }) => pageCount,
    () => 0,
  );
}

/** The page numbers as runs of consecutive ones, none longer than `longest`. */
function pageRuns(pageNumbers: readonly number[], longest: number): PageRange[] {
  const runs: PageRange[] = [];
  for (const page of [...new Set(pageNumbers)].sort((first, second) => first - second)) {
    const run = runs.at(-1);
    if (run?.[1] === page - 1 && page - run[0] < longest) run[1] = page;
    else runs.push([page, page]);
  }
  return runs;
}

async function recognise(file: string, pages: ReadPage[]): Promise<void> {
  const candidates = pages.filter(({ scanned, chars }) => scanned || chars === 0).map(({ page }) => page);
  for (const [first, last] of pageRuns(candidates.slice(0, MAX_OCR_PAGES), MAX_PAGES_PER_CALL)) {
    const answer = await ocrPdf(file, first, last);
    for (const { page, text } of answer.ok ? answer.pages : []) {
      const read = pages[page - 1];
      const chars = inkedChars(text);
      if (read && chars >= MIN_OCR_CHARS)
        pages[page - 1] = { ...read, markdown: text.trim(), chars, source: 'ocr' };
    }
  }
}

/** A failure of the OCR never fails the reading. */
export async function readPdf(file: string): Promise<PdfReadResult> {
  const text = await readPdfText(file);
  const pages = text.pages.map((page): ReadPage => ({ ...page, source: page.chars > 0 ? 'text' : 'none' }));
  if (ocrAvailable()) await recognise(file, pages);
  return {
    ...text,
    pages,
    ocrPages: pages.filter(({ source }) => source === 'ocr').length,
    unreadPages: pages.filter(({ source, scanned }) => source === 'none' && scanned).length,
  };
}
