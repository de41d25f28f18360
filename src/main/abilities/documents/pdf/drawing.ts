// Draws a PDF's pages with pdf.js, in the documents worker.
import type { Canvas } from '@napi-rs/canvas';
import type { PDFPageProxy } from 'pdfjs-dist';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { openPdf } from './pdfjs.ts';

type Skia = typeof import('@napi-rs/canvas');

/** Of a page, in pixels. */
const WIDTH = { least: 200, most: 4000 };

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

/** A PNG of one page, counted from 1. */
export async function drawPage(bytes: Uint8Array, number: number, width: number): Promise<Uint8Array> {
  const { task, pdfjs, draw } = await openToDraw(bytes);
  try {
    const pdf = await task.promise;
    if (number > pdf.numPages) throw new Error(`it has ${pdf.numPages} pages`);
    const page = await pdf.getPage(number);
    const scale = clamp(width, WIDTH.least, WIDTH.most) / page.getViewport({ scale: 1 }).width;
    return (await draw(page, pdfjs.AnnotationMode.ENABLE, scale)).toBuffer('image/png');
  } finally {
    await task.destroy().catch(() => {});
  }
}
