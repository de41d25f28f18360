// The fix chip: a small button beside the pointer that never takes the focus, so the selection stays.
import type { FixState } from '../../../../shared/commands/fix-state.ts';
import { containsPoint, type Point, type Rect } from '../../../../shared/geometry/rect.ts';
import {
  createFloatingWindow,
  pushWhenLoaded,
  SingleWindow,
} from '../../../shell/panels/floating/floating-window.ts';
import { fadeInWindow } from '../../../shell/panels/floating/opacity.ts';
import { clampInto, workAreaNear } from '../../../shell/panels/floating/work-area.ts';

const WIDTH = 264;
const HEIGHT = 56;
const CURSOR_GAP = 96;
/** Far enough to the right of the pointer to clear the context menu. */
const MENU_CLEARANCE = 300;
const BELOW_POINTER = 12;
const SCREEN_INSET = 4;

const chip = new SingleWindow(() =>
  createFloatingWindow({
    name: 'fix',
    route: '/fix',
    bounds: { x: 0, y: 0, width: WIDTH, height: HEIGHT },
    focusable: false,
  }),
);

export const createFixChipWindow = chip.ensure;
export const getFixChipWindow = chip.get;
export const isFixChipVisible = chip.isVisible;

function boundsBeside(point: Point): Rect {
  const area = workAreaNear(point);
  const onTheLeft = point.x - WIDTH - CURSOR_GAP;
  const x = onTheLeft < area.x + SCREEN_INSET ? point.x + MENU_CLEARANCE : onTheLeft;
  return clampInto(
    area,
    { x: Math.round(x), y: Math.round(point.y + BELOW_POINTER), width: WIDTH, height: HEIGHT },
    SCREEN_INSET,
  );
}

export function showFixChip(point: Point): void {
  const target = createFixChipWindow();
  target.setBounds(boundsBeside(point));
  if (target.isVisible()) return;
  target.show();
  fadeInWindow(target);
}

export function hideFixChip(): void {
  if (isFixChipVisible()) getFixChipWindow()?.hide();
}

export function isOnFixChip(point: Point): boolean {
  const bounds = getFixChipWindow()?.bounds();
  return bounds !== undefined && containsPoint(bounds, point);
}

export function sendToFixChip(state: FixState): void {
  pushWhenLoaded(getFixChipWindow(), 'fix:state', state);
}
