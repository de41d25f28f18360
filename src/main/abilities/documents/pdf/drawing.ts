// Draws a PDF's pages with pdf.js, in the documents worker.
import type { Canvas } from '@napi-rs/canvas';
import type { PDFPageProxy } from 'pdfjs-dist';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { openPdf } from './pdfjs.ts';

type Skia = typeof import('@napi-rs/canvas');

/** Of a page, in pixels. */
const WIDTH = { least: 200, most: 4000 };
const JPEG_QUALITY = 80;

export async function openToDraw(bytes: Uint8Array) {
  const skia: Skia = await import('@napi-rs/canvas');
  // Where pdf.js takes a worker process for a page, it relies on these.
  for (const name of ['DOMMatrix', 'ImageData', 'Path2D'] as const)
    if (!(name in globalThis)) Reflect.set(globalThis, name, skia[name]);
  const opened = await openPdf(bytes, {
    CanvasFactory: class {
      create(width: number, height: number) {
        const canvas = skia.createCanvas(width, height);
        return { canvas, context: canvas.getContext('2d') };
      }
      reset({ canvas }: { canvas: { width: number; height: number } }, width: number, height: number) {
        Object.assign(canvas, { width, height });
      }
      destroy() {}
      getNoAlphaContext(canvas: Canvas) {
        return canvas.getContext('2d', { alpha: false });
      }
    },
  });
  async function draw(page: PDFPageProxy, annotationMode: number, scale = 1): Promise<Canvas> {
    const viewport = page.getViewport({ scale });
    const canvas = skia.createCanvas(Math.ceil(viewport.width), Math.ceil(viewport.height));
    // Its types know the canvas of a page only, which takes the same calls.
    const target = { canvas: canvas as unknown as HTMLCanvasElement };
    await page.render({ ...target, viewport, annotationMode }).promise;
    return canvas;
  }
  return { ...opened, draw };
}

async function withPdf<Result>(
  bytes: Uint8Array,
  use: (pageCount: number, draw: (number: number, width: number) => Promise<Canvas>) => Promise<Result>,
): Promise<Result> {
  const { task, pdfjs, draw } = await openToDraw(bytes);
  try {
    const pdf = await task.promise;
    return await use(pdf.numPages, async (number, width) => {
      const page = await pdf.getPage(number);
      const scale = clamp(width, WIDTH.least, WIDTH.most) / page.getViewport({ scale: 1 }).width;
      return draw(page, pdfjs.AnnotationMode.ENABLE, scale);
    });
  } finally {
    await task.destroy().catch(() => {});
  }
}

/** A PNG of one page, counted from 1. */
export const drawPage = (bytes: Uint8Array, number: number, width: number): Promise<Uint8Array> =>
  withPdf(bytes, async (pageCount, draw) => {
    if (number > pageCount) throw new Error(`it has ${pageCount} pages`);
    return (await draw(number, width)).toBuffer('image/png');
  });

/** The first pages, for somebody who reads them: as JPEG files, since scans make large ones of any other kind. */
export const drawFirstPages = (bytes: Uint8Array, most: number, width: number) =>
  withPdf(bytes, async (pageCount, draw) => {
    const pages: Uint8Array[] = [];
    for (let number = 1; number <= Math.min(most, pageCount); number++)
      pages.push((await draw(number, width)).toBuffer('image/jpeg', JPEG_QUALITY));
    return { pages, pageCount };
  });
