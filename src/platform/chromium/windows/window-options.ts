// A window's options in the browser's terms.
import type { Protocol } from 'puppeteer-core';
import { isFiniteNumber } from '../../../shared/basics/records.ts';
import { centreOf, type Rect, type Size } from '../../../shared/geometry/rect.ts';
import type { WindowOptions } from '../../windows.ts';

const DEFAULT_SIZE: Size = { width: 800, height: 600 };
const HEX_COLOUR = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i;

/** In whole pixels and never empty: X knows nothing else. */
export function changeBounds(bounds: Rect, change: Partial<Rect> = {}): Rect {
  const side = (name: keyof Rect) => Math.round(isFiniteNumber(change[name]) ? change[name] : bounds[name]);
  return {
    x: side('x'),
    y: side('y'),
    width: Math.max(1, side('width')),
    height: Math.max(1, side('height')),
  };
}

/** A window without a position is centred. */
export function firstBounds({ bounds }: WindowOptions, workArea: Rect): Rect {
  const { width, height } = bounds ?? DEFAULT_SIZE;
  const centre = centreOf(workArea);
  const x = Math.max(workArea.x, centre.x - width / 2);
  const y = Math.max(workArea.y, centre.y - height / 2);
  return changeBounds({ x, y, width, height }, bounds);
}

export function backgroundOf({ kind, backgroundColor = '' }: WindowOptions): Protocol.DOM.RGBA | undefined {
  const [r, g, b] = (HEX_COLOUR.exec(backgroundColor)?.slice(1) ?? []).map((digits) => parseInt(digits, 16));
  if (r !== undefined && g !== undefined && b !== undefined) return { r, g, b };
  const isClear = kind === 'floating' || backgroundColor === 'transparent';
  return isClear ? { r: 0, g: 0, b: 0, a: 0 } : undefined;
}
