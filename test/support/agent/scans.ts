// Scanned documents, and tesseract in the place of the text recognition of Windows.
import { createCanvas } from '@napi-rs/canvas';
import { execFileSync } from 'node:child_process';
import { readdirSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { OcrRunner } from '../../../src/main/abilities/documents/ocr/windows-ocr.ts';
import { makePdf } from './pdf.ts';

/** A PDF with a picture of each line on a page of its own. */
export function scanOf(lines: readonly string[]): Promise<Buffer> {
  return makePdf(async (pdf) => {
    for (const line of lines) {
      const picture = createCanvas(1000, 80);
      const context = picture.getContext('2d');
      context.fillStyle = 'white';
      context.fillRect(0, 0, 1000, 80);
      context.fillStyle = 'black';
      context.font = '26px sans-serif';
      context.fillText(line, 20, 50);
      const image = await pdf.embedPng(picture.toBuffer('image/png'));
      pdf.addPage([720, 57.6]).drawImage(image, { width: 720, height: 57.6 });
    }
  });
}

/** Reads the pages of a PDF: `setOcrRunner(readByTesseract)`. */
export const readByTesseract: OcrRunner = async ({
  DV_OCR_FIRST: first = '',
  DV_OCR_LAST: last = '',
  DV_OCR_IN: source = '',
  DV_OCR_OUT: out = '',
}) => {
  const pictures = `${out}-page`;
  execFileSync('pdftoppm', ['-r', '100', '-f', first, '-l', last, '-gray', source, pictures]);
  const names = readdirSync(dirname(out)).filter((name) => name.startsWith(basename(pictures)));
  const pages = names.toSorted().map((name, index) => ({
    page: Number(first) + index,
    text: execFileSync('tesseract', [join(dirname(out), name), '-', '--psm', '6'], {
      encoding: 'utf8',
      stdio: 'pipe',
    }),
  }));
  const pageCount = Number(
    /Pages: +(\d+)/.exec(execFileSync('pdfinfo', [source], { encoding: 'utf8' }))?.[1],
  );
  writeFileSync(out, JSON.stringify({ ok: true, pageCount, pages }));
};
