// From a point in a page to a point on the desktop, and points inside things that are only drawn. All pure.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { centreOf, type Point, type Rect } from '../../../../shared/geometry/rect.ts';

/** The most of a window's width and height that may be something other than page. */
const MAX_SIDE_CHROME = 32;
const MAX_TOP_CHROME = 400;
const MIN_CELL_PX = 6;
const ZOOM_TOLERANCE = 0.001;
const PIXEL_RATIO_TOLERANCE = 0.01;

export const NO_SIZE = 'that region has no size on screen';

export interface PageLocation {
  window: Record<'screenX' | 'screenY' | 'outerWidth' | 'outerHeight' | 'innerWidth' | 'innerHeight', number>;
  /** Inside the viewport. */
  client: Point;
  zoom: number | null;
  devicePixelRatio: number;
  onScreen: boolean;
  /** A refusal that the browser has already decided. */
  reason?: string;
}

export interface Grid {
  columns: number;
  rows: number;
  bottomUp?: boolean;
  rightToLeft?: boolean;
}

/** A reason is a sentence in lower case without a full stop. */
export type Aim<More = unknown> = ({ ok: true; point: Point } & More) | { ok: false; reason: string };

const { round } = Math;

function refusal(reason: string): { ok: false; reason: string } {
  return { ok: false, reason };
}

function whyUntrusted(
  { reason, zoom, onScreen, devicePixelRatio }: PageLocation,
  scale: number,
): string | null {
  if (reason) return reason;
  if (zoom === null || !Number.isFinite(zoom)) {
    return "the browser would not report the tab's zoom level, so the coordinates cannot be trusted";
  }
  if (Math.abs(zoom - 1) > ZOOM_TOLERANCE) {
    return `the page is at ${round(zoom * 100)}% zoom — reset it to 100% (Ctrl+0) and the pointer can be aimed accurately`;
  }
  if (!onScreen) {
    return 'the element is still outside the viewport after scrolling to it, so there is nothing on screen to point at';
  }
  if (Math.abs(devicePixelRatio - scale) <= PIXEL_RATIO_TOLERANCE) return null;
  return `the page reports a pixel ratio of ${devicePixelRatio} on a display scaled to ${scale} — the two disagree, so screen coordinates cannot be derived safely`;
}

/** In logical pixels. The window's edges are taken to be equal on both sides, and its toolbars to lie on top. */
export function pointerTargetFor(location: PageLocation, scaleFactor: number): Aim {
  const untrusted = whyUntrusted(location, scaleFactor);
  if (untrusted) return refusal(untrusted);

  const { screenX, screenY, outerWidth, outerHeight, innerWidth, innerHeight } = location.window;
  const [side, top] = [outerWidth - innerWidth, outerHeight - innerHeight];
  const undock = 'undock it or use the browser tools instead';
  if (side < 0 || side > MAX_SIDE_CHROME) {
    return refusal(
      `${side}px of the window's width is not page — devtools is probably docked to a side; ${undock}`,
    );
  }
  if (top < 0 || top > MAX_TOP_CHROME) {
    return refusal(
      `${top}px of the window's height is not page — devtools is probably docked below; ${undock}`,
    );
  }
  const x = round(screenX + side / 2 + location.client.x);
  const y = round(screenY + top + location.client.y);
  const isInside = x >= screenX && x <= screenX + outerWidth && y >= screenY && y <= screenY + outerHeight;
  if (isInside) return { ok: true, point: { x, y } };
  return refusal(`the computed point ${x},${y} falls outside the browser window, so the mapping is wrong`);
}

function hasSize({ width, height }: Rect): boolean {
  return width > 0 && height > 0;
}

export function cellIn(
  region: Rect,
  grid: Grid,
  { column, row }: { column: number; row: number },
): Aim<{ rect: Rect }> {
  const { columns, rows } = grid;
  if (![columns, rows].every((count) => Number.isInteger(count) && count >= 1)) {
    return refusal(`a grid needs whole positive columns and rows, not ${columns}x${rows}`);
  }
  if (!hasSize(region)) return refusal(NO_SIZE);
  if (![column, row].every(Number.isInteger))
    return refusal(`a cell is addressed by whole numbers, not ${column},${row}`);
  if (column < 0 || column >= columns || row < 0 || row >= rows) {
    return refusal(
      `cell ${column},${row} is outside a ${columns}x${rows} grid — columns run 0..${columns - 1}, rows 0..${rows - 1}`,
    );
  }
  const [width, height] = [region.width / columns, region.height / rows];
  if (Math.min(width, height) < MIN_CELL_PX) {
    return refusal(
      `each cell would be ${round(width)}x${round(height)} pixels, which is too small to aim at — zoom in, or use a coarser grid`,
    );
  }
  const x = region.x + (grid.rightToLeft ? columns - 1 - column : column) * width;
  const y = region.y + (grid.bottomUp ? rows - 1 - row : row) * height;
  const rect = { x, y, width, height };
  const centre = centreOf(rect);
  return { ok: true, rect, point: { x: round(centre.x), y: round(centre.y) } };
}

/** 0 is the left or the top edge. The very edge belongs to the neighbour, so the ends stay a pixel inside. */
export function alongAxis(
  region: Rect,
  fraction: number,
  orientation: 'horizontal' | 'vertical' = 'horizontal',
): Aim {
  if (!hasSize(region)) return refusal(NO_SIZE);
  if (!Number.isFinite(fraction)) return refusal(`${fraction} is not a position along anything`);
  const along = (length: number) => {
    const inset = Math.min(1, length / 4);
    return inset + (length - 2 * inset) * clamp(fraction, 0, 1);
  };
  const { x, y, width, height } = region;
  const [across, down] = orientation === 'vertical' ? [width / 2, along(height)] : [along(width), height / 2];
  return { ok: true, point: { x: round(x + across), y: round(y + down) } };
}

export function describeGrid(
  { x, y, width, height }: Rect,
  { columns, rows, bottomUp, rightToLeft }: Grid,
): string {
  const side = rightToLeft ? 'column 0 is on the right' : 'column 0 is on the left';
  const order = bottomUp ? 'row 0 is the bottom row' : 'row 0 is the top row';
  const area = `${round(width)}x${round(height)} pixels at ${round(x)},${round(y)}`;
  return `a ${columns}x${rows} grid over ${area} — each cell ${round(width / columns)}x${round(height / rows)}, ${side}, ${order}`;
}
