// Reading what has the focus: the window, the field, the caret and the selection.
import { platform } from '../../../platform/current.ts';
import {
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import type {
  CaretAnchor,
  FieldInfo,
  FocusContext,
  ForegroundWindow,
  ScreenBox,
  WindowEdges,
} from '../../../shared/focus/focus-context.ts';
import type { HelperCommand } from './commands.ts';
import { query } from './helper.ts';
import { readBox, readPoint, succeeded } from './replies.ts';
import { classifySurface } from './surface.ts';

const SINGLE_LINE_MAX_HEIGHT = 64;
const ANCHOR_MAX_HEIGHT = 400;
/** An element that covers this much of its window is the page, and says nothing of where the user writes. */
const PAGE_SHARE = { width: 0.7, height: 0.6 };
const FULL_SCREEN_SLACK = 4;

export interface SelectedText {
  text: string;
  hwnd: number;
  process: string;
  rect: ScreenBox | null;
}

/** A read that the helper failed at tells as little as silence does. */
async function read(command: HelperCommand, timeoutMs?: number): Promise<UnknownRecord | null> {
  const reply = await query(command, '', timeoutMs);
  return reply?.error ? null : reply;
}

function readAnchor(value: unknown): CaretAnchor | null {
  const { x, y, w, h, source } = asRecord(value);
  if (!isFiniteNumber(x) || !isFiniteNumber(y)) return null;
  return { x, y, w: asNumber(w), h: asNumber(h), source: asString(source) };
}

function usableAnchor(anchor: CaretAnchor | null, window: ScreenBox): CaretAnchor | null {
  if (!anchor || anchor.source === 'caret') return anchor;
  const coversWindow =
    window.w > 0 &&
    window.h > 0 &&
    anchor.w >= window.w * PAGE_SHARE.width &&
    anchor.h >= window.h * PAGE_SHARE.height;
  return coversWindow || anchor.h > ANCHOR_MAX_HEIGHT ? null : anchor;
}

export async function getFocusContext(): Promise<FocusContext | null> {
  const reply = await read('ctx');
  if (!reply) return null;
  const element = asRecord(reply.focus);
  const controlType = asString(element.controlType);
  const height = readBox(element.rect)?.h ?? 0;
  const window = readBox(reply.window) ?? { x: 0, y: 0, w: 0, h: 0 };
  const focus = {
    process: asString(reply.process),
    exePath: asString(reply.exePath),
    title: asString(reply.title),
    windowClass: asString(reply.class),
    fieldName: asString(element.name),
    controlType,
    isPassword: element.isPassword === true,
    singleLine: height > 0 && height <= SINGLE_LINE_MAX_HEIGHT && controlType !== 'Document',
    anchor: usableAnchor(readAnchor(reply.anchor), window),
    cursor: readPoint(reply.cursor),
    window,
  };
  return { ...focus, kind: classifySurface(focus) };
}

function readWindowIdentity(reply: UnknownRecord) {
  return {
    hwnd: asNumber(reply.hwnd),
    pid: asNumber(reply.pid),
    process: asString(reply.process),
    title: asString(reply.title),
  };
}

export async function getFieldInfo(timeoutMs?: number): Promise<FieldInfo | null> {
  const reply = await read('field', timeoutMs);
  if (!reply) return null;
  return {
    ...readWindowIdentity(reply),
    controlType: asString(reply.controlType),
    fieldName: asString(reply.fieldName),
    className: asString(reply.className),
    isPassword: reply.isPassword === true,
    hasCaret: reply.hasCaret === true,
    editable: typeof reply.editable === 'boolean' ? reply.editable : null,
    rect: readBox(reply.rect),
  };
}

function readEdges(value: unknown): WindowEdges | null {
  if (!isRecord(value)) return null;
  const { left, top, right, bottom } = value;
  return { left: asNumber(left), top: asNumber(top), right: asNumber(right), bottom: asNumber(bottom) };
}

export async function getForegroundWindow(): Promise<ForegroundWindow | null> {
  const reply = await read('fg');
  return (
    reply && {
      ...readWindowIdentity(reply),
      rect: readEdges(reply.rect),
      maximized: reply.maximized === true,
    }
  );
}

/** Whether what has the focus runs with more rights than we do, so that no hook or input of ours reaches it. */
export async function elevatedWindowInFront(): Promise<boolean> {
  return (await read('fg'))?.elevated === true;
}

/** Gives the keyboard to the window with that handle. */
export async function activateWindow(hwnd: number): Promise<boolean> {
  return succeeded('activate', await query('activate', String(hwnd)));
}

/** The paragraph that the caret is in; null when the program does not tell it, as of a password. */
export async function getTextAtCaret(timeoutMs?: number): Promise<string | null> {
  const text = (await read('carettext', timeoutMs))?.text;
  return typeof text === 'string' ? text : null;
}

/** Read through UI Automation, so no key is pressed and the clipboard is left alone. */
export async function getSelectedText(timeoutMs?: number): Promise<SelectedText | null> {
  const reply = await read('seltext', timeoutMs);
  if (reply?.ok !== true) return null;
  const { hwnd, process } = readWindowIdentity(reply);
  return { text: asString(reply.text), hwnd, process, rect: readBox(reply.rect) };
}

export function rectIsFullscreen(rect: WindowEdges | null | undefined, maximized = false): boolean {
  if (!rect || maximized) return false;
  const width = rect.right - rect.left;
  const height = rect.bottom - rect.top;
  if (width <= 0 || height <= 0) return false;
  const { screen } = platform();
  const centre = screen.toLogical({ x: rect.left + width / 2, y: rect.top + height / 2 });
  const { bounds, scaleFactor } = screen.displayNearest(centre);
  // The rectangle is in physical pixels, the display's bounds in logical ones.
  const fills = (side: number, displaySide: number) =>
    side >= (displaySide - FULL_SCREEN_SLACK) * scaleFactor;
  return fills(width, bounds.width) && fills(height, bounds.height);
}
