// The size and place of the main window on a display, however small the display is.
import type { Rect } from '../../../shared/geometry/rect.ts';

const PREFERRED = { width: 1180, height: 760 };
const MINIMUM = { width: 980, height: 640 };
const WORK_AREA_SHARE = 0.92;
const SMALLEST_WORK_AREA = 320;

function fitSide(start: number, length: number, preferred: number, minimum: number) {
  const room = Math.max(SMALLEST_WORK_AREA, Math.floor(length));
  const least = Math.min(minimum, room);
  const size = Math.max(least, Math.min(preferred, Math.floor(WORK_AREA_SHARE * room)));
  return { at: Math.round(start + (room - size) / 2), size, least };
}

export function windowSizeFor(workArea: Rect): Rect & { minWidth: number; minHeight: number } {
  const across = fitSide(workArea.x, workArea.width, PREFERRED.width, MINIMUM.width);
  const down = fitSide(workArea.y, workArea.height, PREFERRED.height, MINIMUM.height);
  return {
    x: across.at,
    y: down.at,
    width: across.size,
    height: down.size,
    minWidth: across.least,
    minHeight: down.least,
  };
}
