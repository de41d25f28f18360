// Chromium's windows are opaque. A floating panel looks transparent because its window is cut to the pixels that
// its page paints, which are read from a screencast of the page.
import { isDeepStrictEqual } from 'node:util';
import type { Timer } from '../../../shared/basics/time.ts';
import type { Rect, Size } from '../../../shared/geometry/rect.ts';
import type { BrowserPage } from '../browser/browser-page.ts';
import { type AlphaPlane, readAlpha } from './png-alpha.ts';

/** Fainter pixels, such as a shadow's, are left out: there is nothing behind them to blend with. */
const LEAST_ALPHA = 128;
/** In a picture that was scaled down, a thin line is fainter than it was painted. */
const LEAST_ALPHA_WHEN_SCALED = 48;
const CUT_INTERVAL_MS = 50;
/** A panel as large as the screen is traced from a smaller picture. */
const LARGEST_PICTURE = { maxWidth: 960, maxHeight: 960 };
/** How long a picture of the window at its new size may take to come by itself. Doubled each time that it does not. */
const PICTURE_WAIT_MS = 200;
/** Encoding every frame of an animation takes a whole core. The browser holds back the newest until we ask. */
const ONE_FRAME_AT_A_TIME = { maxFramesInFlight: 1, sendLastFrame: true };

function paintedRuns(
  alpha: Uint8Array,
  width: number,
  row: number,
  leastAlpha: number,
): [start: number, end: number][] {
  const runs: [number, number][] = [];
  let start = -1;
  for (let column = 0; column <= width; column++) {
    const isPainted = column < width && (alpha[row * width + column] ?? 0) >= leastAlpha;
    if (isPainted && start < 0) start = column;
    if (isPainted || start < 0) continue;
    runs.push([start, column]);
    start = -1;
  }
  return runs;
}

/** The painted parts of a picture, as rectangles in a window of the size `target`. */
export function paintedAreas({ alpha, size }: AlphaPlane, target: Size): Rect[] {
  const toX = (column: number) => Math.round((column * target.width) / size.width);
  const toY = (row: number) => Math.round((row * target.height) / size.height);
  const leastAlpha = target.width > LARGEST_PICTURE.maxWidth ? LEAST_ALPHA_WHEN_SCALED : LEAST_ALPHA;
  const areas: Rect[] = [];
  let above = new Map<string, Rect>();
  for (let row = 0; row < size.height; row++) {
    const here = new Map<string, Rect>();
    for (const [start, end] of paintedRuns(alpha, size.width, row, leastAlpha)) {
      const key = `${start}-${end}`;
      const area = above.get(key) ?? { x: toX(start), y: toY(row), width: toX(end) - toX(start), height: 0 };
      if (!above.has(key)) areas.push(area);
      area.height = toY(row + 1) - area.y;
      here.set(key, area);
    }
    above = here;
  }
  return areas;
}

/** A window that changes its size can be pictured in between, with a part missing or squeezed. */
function isWhole(picture: Size, shown: Size, window: Size): boolean {
  const isSqueezed = Math.abs(picture.height - (picture.width * shown.height) / shown.width) > 1;
  return !isSqueezed && shown.width === window.width && shown.height === window.height;
}

export class PaintedShape {
  readonly #page: Pick<BrowserPage, 'on' | 'tell'>;
  readonly #cut: (areas: Rect[]) => void;
  #window: Size = { width: 0, height: 0 };
  #areas: Rect[] | undefined;
  #isWanted = false;
  #pictureWaitMs = PICTURE_WAIT_MS;
  #askAgain: Timer | undefined;

  constructor(page: Pick<BrowserPage, 'on' | 'tell'>, cut: (areas: Rect[]) => void) {
    this.#page = page;
    this.#cut = cut;
    // A screencast cannot start while its page is being replaced, and does not survive a crash.
    page.on('Page.loadEventFired', () => this.#isWanted && this.start());
    page.on('Page.screencastFrame', ({ data, metadata, sessionId }) => {
      const hasMoved = this.#trace(data, { width: metadata.deviceWidth, height: metadata.deviceHeight });
      const acknowledge = () => page.tell('Page.screencastFrameAck', { sessionId });
      // A panel that grows is cut off by as much as it grew since the last picture.
      if (hasMoved) acknowledge();
      else setTimeout(acknowledge, CUT_INTERVAL_MS);
    });
  }

  start(): void {
    this.stop();
    this.#isWanted = true;
    this.#page.tell('Page.startScreencast', { format: 'png', ...LARGEST_PICTURE, ...ONE_FRAME_AT_A_TIME });
  }

  /** While the window changes its size, the browser at times leaves out the last picture, of how it stays. */
  resized(window: Size): void {
    if (window.width === this.#window.width && window.height === this.#window.height) return;
    this.#window = { width: window.width, height: window.height };
    this.#pictureWaitMs = PICTURE_WAIT_MS;
    this.#awaitPicture();
  }

  stop(): void {
    this.#isWanted = false;
    clearTimeout(this.#askAgain);
    this.#page.tell('Page.stopScreencast');
  }

  #awaitPicture(): void {
    clearTimeout(this.#askAgain);
    if (!this.#isWanted) return;
    this.#askAgain = setTimeout(() => {
      this.#pictureWaitMs *= 2;
      this.start();
      this.#awaitPicture();
    }, this.#pictureWaitMs).unref();
  }

  /** Whether the outline has changed. */
  #trace(png: string, size: Size): boolean {
    this.#awaitPicture();
    // The browser sends an empty frame when it could not encode one.
    if (!png) return false;
    const picture = readAlpha(Buffer.from(png, 'base64'));
    if (isWhole(picture.size, size, this.#window)) clearTimeout(this.#askAgain);
    const areas = paintedAreas(picture, size);
    // Most motion stays inside the panel's outline.
    if (isDeepStrictEqual(areas, this.#areas)) return false;
    this.#areas = areas;
    this.#cut(areas);
    return true;
  }
}
