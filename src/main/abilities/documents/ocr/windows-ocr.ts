// Reads words off pictures with the text recognition of Windows: one PowerShell process for each request.
// Nothing here throws.
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { readFile, rm } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { underNumbers } from '../extracted-text.ts';
import { inkedChars } from '../pdf/layout.ts';
import { ocrFailure, parseOcrAnswer, type OcrAnswer } from './answer.ts';

export const MAX_PAGES_PER_CALL = 60;
const BASE_TIMEOUT_MS = 20_000;
const PER_PAGE_MS = 4000;
const MIN_DOCUMENT_CHARS = 20;

/** Settles when the script has finished. */
export type OcrRunner = (variables: Record<string, string>, timeoutMs: number) => Promise<void>;

let replacedRunner: OcrRunner | undefined;

/** For tests, which have another recogniser. Without one it is Windows' own again. */
export function setOcrRunner(runner?: OcrRunner): void {
  replacedRunner = runner;
}

export function ocrAvailable(): boolean {
  return replacedRunner !== undefined || isWindows();
}

export function ocrScript(): string {
  return readFileSync(join(platform().app.paths.root, 'resources', 'ocr.ps1'), 'utf8');
}

const powerShellRunner: OcrRunner = async (variables, timeoutMs) => {
  const { ended, error } = await runPowerShell(ocrScript(), {
    timeoutMs,
    env: { ...process.env, ...variables },
  });
  if (ended === 'timeout') throw new Error('reading the pages took too long');
  if (ended === 'not-started') throw new Error(error);
};

async function run(
  mode: 'pdf' | 'image' | 'boxes',
  file: string,
  [first, last] = [1, 1],
): Promise<OcrAnswer> {
  if (!ocrAvailable()) return ocrFailure('unsupported');
  const answerFile = scratchPath(`ocr-${randomBytes(12).toString('hex')}.json`);
  const variables = {
    DV_OCR_MODE: mode,
    DV_OCR_IN: resolve(file),
    DV_OCR_OUT: answerFile,
    DV_OCR_FIRST: String(first),
    DV_OCR_LAST: String(last),
  };
  try {
    await (replacedRunner ?? powerShellRunner)(variables, BASE_TIMEOUT_MS + PER_PAGE_MS * (last - first + 1));
    return parseOcrAnswer(await readFile(answerFile, 'utf8'));
  } catch (error) {
    return ocrFailure(errorMessage(error));
  } finally {
    await rm(answerFile, { force: true }).catch(() => {});
  }
}

const pageNumber = (page: number) => Math.max(1, Math.floor(page) || 1);

export function ocrPdf(file: string, first = 1, last = MAX_PAGES_PER_CALL): Promise<OcrAnswer> {
  const from = pageNumber(first);
  return run('pdf', file, [from, clamp(pageNumber(last), from, from + MAX_PAGES_PER_CALL - 1)]);
}

export function ocrImage(file: string): Promise<OcrAnswer> {
  return run('image', file);
}

export function ocrBoxes(file: string): Promise<OcrAnswer> {
  return run('boxes', file);
}

/** The first pages of a scanned PDF, each under its number. Null when next to nothing could be read. */
export async function pdfTextByOcr(
  file: string,
  maxPages = 30,
): Promise<{ text: string; read: number; total: number } | null> {
  const { ok, pages, pageCount } = await ocrPdf(file, 1, maxPages);
  if (!ok || inkedChars(pages.map(({ text }) => text).join('')) < MIN_DOCUMENT_CHARS) return null;
  return { text: underNumbers(pages), read: pages.length, total: pageCount };
}
