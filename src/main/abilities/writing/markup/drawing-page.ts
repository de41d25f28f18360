// The hidden page in which a picture is measured and drawn on. It reads every format that a browser does.
import { platform } from '../../../../platform/current.ts';
import { asRecord, asNumber, asString } from '../../../../shared/basics/records.ts';
import type { Size } from '../../../../shared/geometry/rect.ts';
import type { MarkShape } from './marks.ts';
import { paint } from './paint.ts';

const PNG_URL = 'data:image/png;base64,';
const EMPTY_PAGE = '<!DOCTYPE html><meta charset="utf-8"><title>Markup</title>';

export interface DrawingPage {
  /** Null when it cannot be read. */
  size: Size | null;
  /** The picture with the shapes over it, as PNG. */
  draw(shapes: readonly MarkShape[]): Promise<Buffer>;
}

function loadProgram(dataUrl: string): string {
  return `new Promise((resolve) => {
    const picture = (globalThis.picture = new Image());
    picture.onload = () => resolve({ width: picture.naturalWidth, height: picture.naturalHeight });
    picture.onerror = () => resolve(null);
    picture.src = ${JSON.stringify(dataUrl)};
  })`;
}

function drawProgram(shapes: readonly MarkShape[]): string {
  return `(async () => {
    const { picture } = globalThis;
    await picture.decode();
    const canvas = document.createElement('canvas');
    canvas.width = picture.naturalWidth;
    canvas.height = picture.naturalHeight;
    const context = canvas.getContext('2d');
    context.drawImage(picture, 0, 0);
    (${paint.toString()})(context, ${JSON.stringify(shapes)});
    return canvas.toDataURL('image/png');
  })()`;
}

/** The page is gone when `use` has ended, however it ends. */
export async function withDrawingPage<Result>(
  dataUrl: string,
  use: (page: DrawingPage) => Promise<Result>,
): Promise<Result> {
  const window = platform().studio.openWindow({ name: 'picture-markup', size: { width: 400, height: 300 } });
  try {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    window.on('loaded', resolve);
    window.on('load-failed', (reason) => reject(new Error(reason)));
    const lost = new Promise<never>((_, fail) =>
      window.on('crashed', () => fail(new Error('the drawing page stopped'))),
    );
    lost.catch(() => {});
    const run = (script: string) => Promise.race([window.evaluate(script), lost]);
    window.load({ html: EMPTY_PAGE });
    await Promise.race([promise, lost]);
    const measured = asRecord(await run(loadProgram(dataUrl)));
    const size = { width: asNumber(measured.width), height: asNumber(measured.height) };
    return await use({
      size: size.width && size.height ? size : null,
      async draw(shapes) {
        const drawn = asString(await run(drawProgram(shapes)));
        if (!drawn.startsWith(PNG_URL)) throw new Error('the drawing came back empty');
        return Buffer.from(drawn.slice(PNG_URL.length), 'base64');
      },
    });
  } finally {
    window.close();
  }
}
