// Placing a floating window on the part of a display that the taskbar leaves free.
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { centreOf, type Point, type Rect, roundPoint } from '../../../../shared/geometry/rect.ts';
import type { ScreenEdge } from '../../../../shared/settings/blocks.ts';

const WORK_AREA_INSET = 4;
/** What a panel of the greatest height still leaves free, above and below together. */
const PANEL_HEIGHT_MARGIN = 32;

export function workAreaNear(point: Point): Rect {
  return platform().screen.displayNearest(roundPoint(point)).workArea;
}

/** Where the window is larger than the area, the far edge wins. */
export function clampInto(area: Rect, { x, y, width, height }: Rect, inset: number): Rect {
  return {
    x: Math.round(clamp(x, area.x + inset, area.x + area.width - width - inset)),
    y: Math.round(clamp(y, area.y + inset, area.y + area.height - height - inset)),
    width,
    height,
  };
}

export function clampToWorkArea(rect: Rect): Rect {
  return clampInto(workAreaNear(centreOf(rect)), rect, WORK_AREA_INSET);
}

export function panelHeight(wanted: number, least: number, most: number, area: Rect): number {
  return clamp(Math.round(wanted), least, Math.min(most, area.height - PANEL_HEIGHT_MARGIN));
}

export function nearestEdge(rect: Rect): ScreenEdge {
  const area = workAreaNear(centreOf(rect));
  const distances: [ScreenEdge, number][] = [
    ['left', rect.x - area.x],
    ['right', area.x + area.width - rect.x - rect.width],
    ['top', rect.y - area.y],
    ['bottom', area.y + area.height - rect.y - rect.height],
  ];
  return distances.reduce((nearest, next) => (next[1] < nearest[1] ? next : nearest))[0];
}

/** The global hook and the caret speak in physical pixels. A point that cannot be converted stays as it is. */
export function toDip(point: Point): Point {
  const { app, screen } = platform();
  return orElse(() => (app.os === 'win32' ? screen.toLogical(point) : point), point);
}
