// Recognises the words of a scanned PDF: the first pages before it opens, the others while it is being read.
import fs from 'node:fs/promises';
import path from 'node:path';
import { createHash } from 'node:crypto';
import { platform } from '../../../../platform/current.ts';
import { asStrings, parseJson } from '../../../../shared/basics/records.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { OcrAnswer } from '../../../abilities/documents/ocr/answer.ts';
import { ocrPdf } from '../../../abilities/documents/ocr/windows-ocr.ts';
import { textQuality } from '../../../abilities/documents/text-quality.ts';

const FIRST_BATCH = 4;
const NEXT_BATCH = 20;
const MAX_OCR_PAGES = 1200;
const LEAST_CHARS = 20;

export interface ScanListener {
  /** `firstPage` counts from 0. */
  onPages(firstPage: number, texts: string[]): void;
  /** After the last pages, and when no more can be had. Not after a cancel. */
  onEnd(): void;
}

let running: { file: string; cancel: AbortController } | undefined;

export function ocrPending(file: string): boolean {
  return running?.file === path.resolve(file);
}

export function cancelOcr(): void {
  running?.cancel.abort();
  running = undefined;
}

function isUsable(texts: readonly string[]): boolean {
  const text = texts.join('\n');
  return (text.match(/\S/g)?.length ?? 0) >= LEAST_CHARS && textQuality(text).readable;
}

async function cacheFile(file: string): Promise<string> {
  const { size, mtimeMs } = await fs.stat(file);
  const key = createHash('sha1')
    .update(`${path.resolve(file)}|${size}|${mtimeMs}`)
    .digest('hex');
  return path.join(platform().app.paths.temp, 'dorvane-read-ocr', `${key}.json`);
}

async function readCache(file: string): Promise<string[] | null> {
  try {
    const texts = asStrings(parseJson(await fs.readFile(await cacheFile(file), 'utf8')));
    return isUsable(texts) ? texts : null;
  } catch {
    return null;
  }
}

/** What is read in incognito leaves no copy. */
async function writeCache(file: string, texts: readonly string[]): Promise<void> {
  if (isIncognito()) return;
  try {
    const cache = await cacheFile(file);
    await fs.mkdir(path.dirname(cache), { recursive: true });
    await fs.writeFile(cache, JSON.stringify(texts), { mode: 0o600 });
  } catch {
    // The pages are recognised again the next time.
  }
}

function fill(texts: string[], { pages }: OcrAnswer): void {
  for (const { page, text } of pages) if (page >= 1 && page <= texts.length) texts[page - 1] = text;
}

async function recogniseRest(
  file: string,
  texts: string[],
  start: number,
  listener: ScanListener,
  signal: AbortSignal,
): Promise<void> {
  let next = start;
  for (; next < texts.length; next += NEXT_BATCH) {
    const end = Math.min(next + NEXT_BATCH, texts.length);
    const answer = await ocrPdf(file, next + 1, end);
    if (signal.aborted) return;
    if (!answer.ok) break;
    fill(texts, answer);
    listener.onPages(next, texts.slice(next, end));
  }
  if (next >= texts.length) await writeCache(file, texts);
  if (signal.aborted) return;
  running = undefined;
  listener.onEnd();
}

/** An entry for each page, empty where it is blank or not recognised yet. Null when the words cannot be had. */
export async function openByOcr(file: string, listener: ScanListener): Promise<string[] | null> {
  const cached = await readCache(file);
  if (cached) return cached;
  cancelOcr();
  const opening = { file: path.resolve(file), cancel: new AbortController() };
  running = opening;
  const { signal } = opening.cancel;

  const first = await ocrPdf(file, 1, FIRST_BATCH);
  const texts = Array<string>(Math.min(first.pageCount, MAX_OCR_PAGES)).fill('');
  fill(texts, first);
  if (first.ok && !isUsable(texts)) {
    const more = await ocrPdf(file, FIRST_BATCH + 1, FIRST_BATCH + NEXT_BATCH);
    if (more.ok) fill(texts, more);
  }
  const isReadable = first.ok && first.pages.length > 0 && isUsable(texts);
  const mark = Math.max(0, ...first.pages.map(({ page }) => page));
  const next = texts.findIndex((text, index) => index >= mark && !text);
  if (isReadable && next >= 0 && !signal.aborted) {
    void recogniseRest(file, texts, next, listener, signal);
    return [...texts];
  }
  if (running === opening) running = undefined;
  if (!isReadable) return null;
  await writeCache(file, texts);
  return texts;
}
