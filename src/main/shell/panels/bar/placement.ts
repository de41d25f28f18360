// Where the dictation bar goes: at rest, at a dock spot, beside the caret or below the pointer.
import { platform } from '../../../../platform/current.ts';
import type { CaretAnchor } from '../../../../shared/focus/focus-context.ts';
import type { Rect, Size } from '../../../../shared/geometry/rect.ts';
import { clampBarScale } from '../../../../shared/settings/bar-scale.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { clampToWorkArea, toDip, workAreaNear } from '../floating/work-area.ts';

const BAR_CANVAS = { width: 420, height: 76 };
const ANCHOR_GAP = 12;
const DOCK_MARGIN = 8;
/** The canvas has room around the bar already, so the bottom spots sit closer to the taskbar. */
const BOTTOM_DOCK_MARGIN = 2;
const BOTTOM_INSET = 4;
const CARET_OFFSET = 8;
const POINTER_OFFSET = 26;

export function pillSize(): Size {
  const scale = clampBarScale(getSettings().barScale);
  return { width: Math.round(BAR_CANVAS.width * scale), height: Math.round(BAR_CANVAS.height * scale) };
}

/** Always on the primary display. A word that names no side means the middle. */
export function dockPosition(spot: string, size = pillSize()): Rect {
  const area = platform().screen.primaryDisplay().workArea;
  const [row, column] = spot.split('-');
  const spareWidth = area.width - size.width;
  const spareHeight = area.height - size.height;
  let left = spareWidth / 2;
  if (column === 'left') left = DOCK_MARGIN;
  if (column === 'right') left = spareWidth - DOCK_MARGIN;
  let top = spareHeight / 2;
  if (row === 'top') top = DOCK_MARGIN;
  if (row === 'bottom') top = spareHeight - BOTTOM_DOCK_MARGIN;
  return { x: Math.round(area.x + left), y: Math.round(area.y + top), ...size };
}

export function pillRestingRect(): Rect {
  const { x, y } = getSettings().barPosition;
  const isStored = x !== 0 || y !== 0;
  return isStored ? clampToWorkArea({ x, y, ...pillSize() }) : dockPosition('bottom-center');
}

/** Under the caret or the focused element, or above it where there is no room. */
export function positionForAnchor(anchor: CaretAnchor): Rect {
  const size = pillSize();
  const topLeft = toDip({ x: anchor.x, y: anchor.y });
  const bottomRight = toDip({ x: anchor.x + anchor.w, y: anchor.y + anchor.h });
  const width = Math.max(1, bottomRight.x - topLeft.x);
  const height = Math.max(1, bottomRight.y - topLeft.y);
  const centre = topLeft.x + (anchor.source === 'caret' ? CARET_OFFSET : width / 2);
  const below = topLeft.y + height + ANCHOR_GAP;
  const area = workAreaNear({ x: centre, y: below });
  const fitsBelow = below + size.height <= area.y + area.height - BOTTOM_INSET;
  const y = fitsBelow ? below : topLeft.y - size.height - ANCHOR_GAP;
  return clampToWorkArea({ x: centre - size.width / 2, y, ...size });
}

export function positionForCursor(): Rect {
  const size = pillSize();
  const { x, y } = platform().screen.pointer();
  return clampToWorkArea({ x: x - size.width / 2, y: y + POINTER_OFFSET, ...size });
}
