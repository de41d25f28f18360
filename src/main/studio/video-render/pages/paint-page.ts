// A hidden page that draws frames, and the taking of their pictures. A picture counts only when the marker under it
// carries the number of the frame that was asked for.
import type { Paint, PaintWindow } from '../../../../platform/studio.ts';
import { asCount, asList, asNumber, asRecord, asStrings } from '../../../../shared/basics/records.ts';
import { isMarkedAs, MARKER_AT, MARKER_ROWS } from '../../../../shared/video-render/frame-marker.ts';
import { logger } from '../../../core/log/logger.ts';
import { videoSession } from '../media/session.ts';
import { closeAll, followConsole, isDebugging, loadVideoPage, lossOf } from './open-page.ts';

const REPAINT_MS = 250;
/**
 * Ten minutes for one frame: what takes longer has stopped, and is not merely slow. They are counted, since none passes
 * while the computer sleeps.
 */
const MOST_REPAINTS = 2400;
const LOGGED_PAINTS = 6;

const log = logger('video paint');

export interface Capture {
  /** Blue, green, red and alpha of each pixel; or a PNG, which nobody has looked into yet. */
  bytes: Uint8Array;
  isPng: boolean;
  width: number;
  height: number;
  /** From the asking to the picture. */
  ms: number;
}

export interface DrawingSpec {
  kind: 'storyboard' | 'footage' | 'graphic' | 'testcard';
  payload: unknown;
  width: number;
  height: number;
  fps: number;
  /** The window must be transparent too. */
  transparent?: boolean;
}

interface DrawingFacts {
  totalFrames: number;
  events: unknown[];
  errors: unknown[];
  fontsMs: number;
  missingFonts: string[];
  places: unknown[];
}

export interface RenderPage {
  win: PaintWindow;
  load(spec: DrawingSpec): Promise<DrawingFacts>;
  capture(frame: number): Promise<Capture>;
}

/** Whether a reported paint shows the frame. It may still be the one before. */
function shows(paint: Paint, frame: number, width: number, height: number): boolean {
  if (paint.size.width < width || paint.size.height < height + 2) return false;
  const [blue, green, red, alpha] = paint.pixelAt({ x: MARKER_AT.x, y: height + MARKER_AT.y });
  if (alpha === undefined) return false;
  return isMarkedAs(frame, red ?? 0, green ?? 0, blue ?? 0);
}

function logFirstPaints({ paints }: PaintWindow, height: number, wanted: () => number): void {
  if (!isDebugging() || paints.kind !== 'reported') return;
  let left = LOGGED_PAINTS;
  const stop = paints.on(({ size, pixelAt }) => {
    if (left-- <= 0) return stop();
    const marker = pixelAt({ x: MARKER_AT.x, y: height + MARKER_AT.y }).join();
    log.info(`${size.width}x${size.height} want ${wanted()} marker ${marker}`);
  });
}

function readFacts(answer: unknown): DrawingFacts {
  const { totalFrames, events, errors, fontsMs, missingFonts, places } = asRecord(answer);
  return {
    totalFrames: asCount(totalFrames),
    events: asList(events),
    errors: asList(errors),
    fontsMs: asNumber(fontsMs),
    missingFonts: asStrings(missingFonts),
    places: asList(places),
  };
}

/** The picture of a frame, from the paints as they are reported. */
async function awaitPaint(
  paints: Extract<PaintWindow['paints'], { kind: 'reported' }>,
  draw: () => Promise<unknown>,
  isWanted: (paint: Paint) => boolean,
): Promise<Omit<Capture, 'ms'>> {
  const { promise, resolve } = Promise.withResolvers<Omit<Capture, 'ms'>>();
  const stop = paints.on((paint) => {
    if (isWanted(paint)) resolve({ bytes: paint.toBitmap(), isPng: false, ...paint.size });
  });
  try {
    await Promise.race([draw(), promise]);
    return await promise;
  } finally {
    stop();
  }
}

/** Opens a page that draws at `width` × `height`, with the marker's rows beneath. */
export async function openRenderWindow(
  width: number,
  height: number,
  { isTransparent = false } = {},
): Promise<RenderPage> {
  const size = { width, height: height + MARKER_ROWS };
  const win = videoSession().openPainter({ name: 'video-paint', size, isTransparent });
  const lost = lossOf(win, 'the drawing page was lost');
  let wanted = -1;
  followConsole(win, 'paint');
  logFirstPaints(win, height, () => wanted);
  try {
    await loadVideoPage(win, 'render');
  } catch (error) {
    await closeAll([win]);
    throw error;
  }
  const run = (script: string) => Promise.race([win.evaluate(script), lost]);

  async function takePicture(frame: number): Promise<Omit<Capture, 'ms'>> {
    const draw = () => run(`__dvRender.frame(${frame})`);
    const { paints } = win;
    if (paints.kind === 'reported')
      return awaitPaint(paints, draw, (paint) => shows(paint, frame, width, height));
    return { bytes: await draw().then(paints.take), isPng: true, ...size };
  }

  return {
    win,
    load: async (spec) => readFacts(await run(`__dvRender.load(${JSON.stringify(spec)})`)),
    async capture(frame) {
      const start = performance.now();
      wanted = frame;
      const { promise: late, reject } = Promise.withResolvers<never>();
      let repaints = 0;
      const timer = setInterval(() => {
        if (++repaints > MOST_REPAINTS) reject(new Error(`frame ${frame} never painted`));
        else if (win.paints.kind === 'reported') win.paints.askForOne();
      }, REPAINT_MS);
      try {
        const picture = await Promise.race([takePicture(frame), lost, late]);
        return { ...picture, ms: performance.now() - start };
      } finally {
        clearInterval(timer);
      }
    },
  };
}
