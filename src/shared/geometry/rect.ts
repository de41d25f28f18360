// Points and rectangles on the desktop, in logical pixels unless their user says otherwise.

import { asNumber, isRecord } from '../basics/records.ts';

export interface Point {
  x: number;
  y: number;
}

export interface Size {
  width: number;
  height: number;
}

export interface Rect extends Point, Size {}

export function readRect(value: unknown): Rect | null {
  if (!isRecord(value)) return null;
  return {
    x: asNumber(value.x),
    y: asNumber(value.y),
    width: asNumber(value.width),
    height: asNumber(value.height),
  };
}

export function containsPoint(rect: Rect, point: Point): boolean {
  const insideX = point.x >= rect.x && point.x < rect.x + rect.width;
  return insideX && point.y >= rect.y && point.y < rect.y + rect.height;
}

export function centreOf(rect: Rect): Point {
  return { x: rect.x + rect.width / 2, y: rect.y + rect.height / 2 };
}

export function roundPoint({ x, y }: Point): Point {
  return { x: Math.round(x), y: Math.round(y) };
}
