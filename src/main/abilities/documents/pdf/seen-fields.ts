// Whether what was filled into a form is seen on its pages: they are drawn once with its fields, and once without.
import type { PDFPageProxy } from 'pdfjs-dist';
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { withLetters } from './field-names.ts';
import { openToDraw } from './drawing.ts';

/** A longer form takes too long to draw. */
const MAX_PAGES = 30;
/** What is nearer to the edge belongs to the field's border. */
const EDGE = 2;

interface Place {
  name: string;
  rect: number[];
}

async function placesOn(page: PDFPageProxy, names: ReadonlySet<string>): Promise<Place[]> {
  return (await page.getAnnotations()).map(asRecord).flatMap(({ fieldName, rect }) => {
    const name = withLetters(asString(fieldName));
    return names.has(name) ? [{ name, rect: asList(rect).map((side) => asNumber(side)) }] : [];
  });
}

/** Those of the fields that no page shows, by their names. */
export async function unseenFields(bytes: Uint8Array, names: readonly string[]): Promise<string[]> {
  const { task, pdfjs, draw } = await openToDraw(bytes);
  const seen = new Set<string>();
  try {
    const pdf = await task.promise;
    if (pdf.numPages > MAX_PAGES) return [];
    for (let number = 1; number <= pdf.numPages; number++) {
      const page = await pdf.getPage(number);
      const places = await placesOn(page, new Set(names));
      if (places.length === 0) continue;
      const viewport = page.getViewport({ scale: 1 });
      const [full, bare] = [
        await draw(page, pdfjs.AnnotationMode.ENABLE),
        await draw(page, pdfjs.AnnotationMode.DISABLE),
      ];
      for (const { name, rect } of places) {
        const [x = 0, y = 0, right = 0, above = 0] = rect;
        const corners = [
          viewport.convertToViewportPoint(x, y),
          viewport.convertToViewportPoint(right, above),
        ];
        const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = corners.flat().map(Number);
        const [left, top] = [Math.min(x1, x2) + EDGE, Math.min(y1, y2) + EDGE];
        const [width, height] = [Math.abs(x2 - x1) - 2 * EDGE, Math.abs(y2 - y1) - 2 * EDGE];
        const area = [left, top, Math.max(1, width), Math.max(1, height)].map(Math.round) as [
          number,
          number,
          number,
          number,
        ];
        const [shown, empty] = [full, bare].map((canvas) =>
          Buffer.from(canvas.getContext('2d').getImageData(...area).data),
        );
        if (shown && empty && !shown.equals(empty)) seen.add(name);
      }
      page.cleanup();
    }
  } finally {
    await task.destroy().catch(() => {});
  }
  return names.filter((name) => !seen.has(name));
}
