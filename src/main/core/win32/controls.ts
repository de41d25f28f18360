// Reading and working the controls of other programs, through UI Automation.
import {
  asNumber,
  asString,
  isFiniteNumber,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import type { ScreenBox } from '../../../shared/focus/focus-context.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { encodeHelperArg } from './commands.ts';
import { HELPER_DOWN_MESSAGE, query } from './helper.ts';
import { optionalText, readBox, readList, readPoint } from './replies.ts';

const NO_ANSWER = 'the Windows helper did not answer';

export interface UiElement {
  /** Names the element only until the next reading. */
  ref: number;
  /** The control type: "Button", "Edit", "ListItem" and so on. */
  role: string;
  name: string;
  value?: string;
  rect: ScreenBox | null;
  disabled: boolean;
  checked?: boolean;
  focused: boolean;
}

export interface UiReading {
  error?: undefined;
  hwnd: number;
  process: string;
  title: string;
  elements: UiElement[];
  /** The window has more controls than are listed. */
  truncated: boolean;
  ms: number;
}

export type UiTree = UiReading | { error: string };

export interface PointerTarget {
  process: string;
  /** The window's title. */
  window: string;
  /** Innermost first. */
  chain: { role: string; name: string; value: string; depth: number }[];
  point: Point;
}

export interface UiActionResult {
  ok: boolean;
  /** How it was done; "nopattern" when the element offers no way, and `rect` is then where to click instead. */
  did?: string;
  name?: string;
  error?: string;
  rect?: ScreenBox | null;
}

/** After a control was given a value. It is read again, since a program can take a value and not keep it. */
export interface UiWriteResult extends UiActionResult {
  /** Numbers for a range control, texts for any other. */
  before?: number | string;
  after?: number | string;
  /** It holds what was written; null when it does not say, as a password box. */
  kept?: boolean | null;
}

export interface UiValueResult extends UiWriteResult {
  /** The control publishes a numeric range. */
  readable?: boolean;
  min?: number;
  max?: number;
  step?: number;
  orientation?: string;
  /** Of a control that was named by its `ref`. */
  hwnd?: number;
}

export interface FileDialogRequest {
  mode?: 'open' | 'save' | '';
  /** One file name, or several, each in double quotes. */
  names: string;
  folder?: string;
  overwrite?: boolean;
}

export interface FileDialogResult {
  ok: boolean;
  error?: string;
  title?: string;
  /** What Windows said in a message box meanwhile. */
  message?: string;
  /** The kind of dialog that was found. */
  mode?: string;
  replaced?: boolean;
}

const wholeNumber = (value = 0) => Math.max(0, Math.round(asNumber(value)));
const optionalNumber = (value: unknown) => (isFiniteNumber(value) ? value : undefined);
const numberOrText = (value: unknown) => (typeof value === 'string' ? value : optionalNumber(value));

function readElement(element: UnknownRecord): UiElement {
  return {
    ref: asNumber(element.ref),
    role: asString(element.role),
    name: asString(element.name),
    value: optionalText(element.value),
    rect: readBox(element.rect),
    disabled: element.disabled === true,
    checked: typeof element.checked === 'boolean' ? element.checked : undefined,
    focused: element.focused === true,
  };
}

/** `hwnd` 0 is the foreground window. */
export async function getUiTree(hwnd = 0): Promise<UiTree> {
  const reply = await query('uitree', String(wholeNumber(hwnd)));
  if (!reply || reply.error) return { error: optionalText(reply?.error) ?? NO_ANSWER };
  return {
    hwnd: asNumber(reply.hwnd),
    process: asString(reply.process),
    title: asString(reply.title),
    elements: readList(reply.elements).filter(isRecord).map(readElement),
    truncated: reply.truncated === true,
    ms: asNumber(reply.ms),
  };
}

/** Without a point, what lies under the pointer now. */
export async function getPointerTarget(
  point?: Point | null,
  timeoutMs?: number,
): Promise<PointerTarget | null> {
  const reply = await query(
    'pointer',
    point ? `${Math.round(point.x)},${Math.round(point.y)}` : '',
    timeoutMs,
  );
  if (reply?.ok !== true) return null;
  return {
    process: asString(reply.process),
    window: asString(reply.window),
    chain: readList(reply.chain)
      .filter(isRecord)
      .map(({ role, name, value, depth }) => ({
        role: asString(role),
        name: asString(name),
        value: toText(value),
        depth: asNumber(depth),
      })),
    point: readPoint(reply.point),
  };
}

function readWriteResult(reply: UnknownRecord): UiWriteResult {
  return {
    ...readActionResult(reply),
    before: numberOrText(reply.before),
    after: numberOrText(reply.after),
    kept: typeof reply.kept === 'boolean' ? reply.kept : null,
  };
}

function readActionResult(reply: UnknownRecord): UiActionResult {
  return {
    ok: reply.ok === true,
    did: optionalText(reply.did),
    name: optionalText(reply.name),
    error: optionalText(reply.error),
    rect: readBox(reply.rect),
  };
}

export async function uiAction(
  ref: number,
  action: 'invoke' | 'value' = 'invoke',
  text = '',
): Promise<UiWriteResult> {
  const reply = await query('uiact', [wholeNumber(ref), action, encodeHelperArg(text)].join('|'));
  return reply ? readWriteResult(reply) : { ok: false, error: NO_ANSWER };
}

/** The control is named by its `ref` in the last reading, or by its `name` within the window `hwnd`. */
export async function uiSetValue(
  { ref, name = '', hwnd }: { ref?: number; name?: string; hwnd?: number },
  text: string,
  mode: 'get' | 'set' = 'set',
): Promise<UiValueResult> {
  const fields = [mode, wholeNumber(ref), encodeHelperArg(name), wholeNumber(hwnd), encodeHelperArg(text)];
  const reply = await query('uivalue', fields.join('|'));
  if (!reply) return { ok: false, error: HELPER_DOWN_MESSAGE };
  return {
    ...readWriteResult(reply),
    readable: reply.readable === true,
    min: optionalNumber(reply.min),
    max: optionalNumber(reply.max),
    step: optionalNumber(reply.step),
    orientation: optionalText(reply.orientation),
    hwnd: optionalNumber(reply.hwnd),
  };
}

export async function driveFileDialog(request: FileDialogRequest): Promise<FileDialogResult> {
  const { mode = '', names, folder = '', overwrite } = request;
  const fields = [mode, encodeHelperArg(names), encodeHelperArg(folder), overwrite ? 1 : 0];
  const reply = await query('filedlg', fields.join('|'));
  if (!reply) return { ok: false, error: HELPER_DOWN_MESSAGE };
  return {
    ok: reply.ok === true,
    error: optionalText(reply.error),
    title: optionalText(reply.title),
    message: optionalText(reply.message),
    mode: optionalText(reply.mode),
    replaced: reply.replaced === true,
  };
}
