// Readers for the pieces that many of the helper's replies share.
import {
  asNumber,
  asRecord,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import type { ScreenBox } from '../../../shared/focus/focus-context.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { logger } from '../log/logger.ts';

const log = logger('win32');

export function readPoint(value: unknown): Point {
  const { x, y } = asRecord(value);
  return { x: asNumber(x), y: asNumber(y) };
}

export function readBox(value: unknown): ScreenBox | null {
  return isRecord(value) ? { ...readPoint(value), w: asNumber(value.w), h: asNumber(value.h) } : null;
}

/** PowerShell writes a list of one as the item itself. */
export function readList(value: unknown): unknown[] {
  if (Array.isArray(value)) return value;
  return value === undefined || value === null ? [] : [value];
}

export function readTexts(value: unknown): string[] {
  return readList(value).filter((item) => typeof item === 'string');
}

export function optionalText(value: unknown): string | undefined {
  return asString(value) || undefined;
}

/** Logs the reply's error under `what`, and says whether the reply reports success. */
export function succeeded(what: string, reply: UnknownRecord | null): boolean {
  if (reply?.error) log.error(`${what} failed:`, reply.error);
  return reply?.ok === true;
}
