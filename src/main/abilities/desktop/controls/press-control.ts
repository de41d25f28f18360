// Reading, pressing and filling the controls that apps publish to Windows, with the pointer as the last resort.
import { sleep } from '../../../../shared/basics/time.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { pause } from '../../../agent/tools/pause.ts';
import { browserLink } from '../../../agent/tools/surfaces/desktop-links.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { clip } from '../../../agent/tools/observation.ts';
import {
  getUiTree,
  uiAction,
  type UiActionResult,
  type UiWriteResult,
} from '../../../core/win32/controls.ts';
import { getTextAtCaret } from '../../../core/win32/focus.ts';
import { HELPER_DOWN_MESSAGE } from '../../../core/win32/helper.ts';
import { pressKeys, typeText } from '../../../core/win32/keys.ts';
import { focusApp } from '../../../core/win32/launch.ts';
import { agentClicked } from '../../overlay/bridge.ts';
import { HELPER_BROWSERS } from '../apps/browsers.ts';
import { findWindow, WITHOUT_HELPER } from '../apps/windows.ts';
import { isOwnProcess, OWN_WINDOW } from '../input/own-windows.ts';
import { pointText } from '../pointer/coordinates.ts';
import { clickRect } from '../pointer/cursor.ts';
import { fingerprintForeground, renderUiTree } from './ui-tree.ts';

/** For a window that has just come forward to finish drawing. */
export const AFTER_FOCUS_MS = 220;
const AFTER_PRESS_MS = 350;
const BEFORE_TYPING_MS = 60;
const SHOWN_CHARS = 200;

const WHICH_ONE = 'which one? pass the ref number from screen.state';
const CONTROLS_UNREAD =
  'this window does not tell what is in it. HINT: look at it with screen.capture, and work it with keys.press and cursor.click.';
const BROWSER_NOTE =
  "NOTE: that is the browser's own window chrome, not the page. Chrome is connected, so use page.state for what is in the tab — it is exact, and this list is not.";
const BACKGROUND_NOTE =
  'NOTE: this window is in the BACKGROUND and was not brought forward. screen.click and screen.fill work on it as they are. keys.press and text.type will NOT — those go to whatever the user has focused, which is not this. If you need to type here, say so and ask, rather than typing into their document.';

async function describeControls(hwnd: number, note = ''): Promise<ToolResult> {
  const tree = await getUiTree(hwnd);
  if (tree.error !== undefined) return failed(`${CONTROLS_UNREAD} (${tree.error})`);
  if (isOwnProcess(tree.process)) return failed(OWN_WINDOW);
  const pageIsReadable =
    HELPER_BROWSERS.includes(tree.process.toLowerCase()) && browserLink.current?.isBrowserConnected();
  const text = [renderUiTree(tree), pageIsReadable ? BROWSER_NOTE : note].filter(Boolean).join('\n\n');
  return { ok: true, text, state: { surface: 'screen', text } };
}

async function readInBackground(app: string): Promise<ToolResult> {
  const { window, reliable } = await findWindow(app);
  if (window) return describeControls(window.hwnd, BACKGROUND_NOTE);
  return failed(
    `"${app}" has no window open${reliable ? '' : ' that could be found reliably'}. HINT: app.open starts it. If it must not take the focus, say so — some apps insist on it when they launch.`,
  );
}

/** Of the window in front, or of the named app's. */
export async function readControls(app: string, background: boolean): Promise<ToolResult> {
  if (!app) return describeControls(0);
  if (background) return readInBackground(app);
  const { ok, running, unavailable } = await focusApp(app);
  if (unavailable) {
    return failed(`${HELPER_DOWN_MESSAGE}. ${WITHOUT_HELPER}`);
  }
  if (!ok) {
    const why = running ? 'it would not come forward' : 'it is not running; use app.open';
    return failed(`could not focus "${app}" — ${why}`);
  }
  await sleep(AFTER_FOCUS_MS);
  return describeControls(0);
}

function controlName(ref: number, { name = '' }: UiActionResult): string {
  return `[${ref}] "${name}"`;
}

function evidenceOfPress(before: string | null, after: string | null): string {
  if (before === null || after === null) {
    return 'The window could not be read either side of it, so there is no evidence it landed.';
  }
  return before === after
    ? 'The window is UNCHANGED afterwards. Either it missed or that control does nothing here — do not press the same place again; look at the window and try another way in.'
    : 'The window changed straight afterwards, so the press landed on something.';
}

async function pressWithPointer(control: string, rect: ScreenBox, signal: AbortSignal): Promise<ToolResult> {
  const before = await fingerprintForeground();
  const { ok, landed, error = 'no reason given' } = await clickRect(rect);
  if (!ok) {
    return failed(
      `${control} exposes no way for Windows to activate it, and the pointer could not reach it either — ${error}.\nHINT: scroll it into view, or take a screen.capture and use cursor.click on what you can see.`,
    );
  }
  agentClicked(landed.x, landed.y);
  await pause(AFTER_PRESS_MS, signal);
  const evidence = evidenceOfPress(before, await fingerprintForeground());
  return succeeded(
    `pressed ${control} with the mouse at ${pointText(landed)} — this app publishes no way for Windows to activate its controls, so the pointer was used instead. ${evidence}`,
  );
}

/** `beforePointer` runs only when the pointer has to be used: on a window that is not in front, say. */
export async function pressControl(
  ref: number,
  signal: AbortSignal,
  beforePointer?: () => Promise<void>,
): Promise<ToolResult> {
  if (!ref) return failed(WHICH_ONE);
  const pressed = await uiAction(ref, 'invoke');
  const control = controlName(ref, pressed);
  if (pressed.ok) return succeeded(`pressed ${control} (${pressed.did ?? 'invoke'})`);
  if (pressed.did === 'nopattern' && pressed.rect) {
    await beforePointer?.();
    return pressWithPointer(control, pressed.rect, signal);
  }
  return failed(pressed.error ?? 'that control would not activate');
}

/** `now` is what the field reads, as far as the program tells. */
async function typeInto(
  rect: ScreenBox,
  text: string,
  beforePointer?: () => Promise<void>,
): Promise<{ ok: boolean; now: string | null }> {
  await beforePointer?.();
  if (!(await clickRect(rect)).ok) return { ok: false, now: null };
  await sleep(BEFORE_TYPING_MS);
  // Typing nothing over a selection would leave it as it is.
  const ok = (await pressKeys('ctrl+a')) && (await (text ? typeText(text) : pressKeys('delete')));
  await sleep(BEFORE_TYPING_MS);
  return { ok, now: ok ? await getTextAtCaret() : null };
}

async function fillByTyping(
  control: string,
  rect: ScreenBox,
  text: string,
  beforePointer?: () => Promise<void>,
): Promise<ToolResult | null> {
  const { ok, now } = await typeInto(rect, text, beforePointer);
  if (!ok) return null;
  const how = `${control} by clicking it and typing — this app publishes no writable value for Windows to set`;
  const lastLine = text.trimEnd().split('\n').at(-1) ?? '';
  if (now === null) return succeeded(`filled ${how}. Read it back with screen.state before relying on it.`);
  if (now.includes(lastLine)) return succeeded(`filled ${how}. It was read back, and holds the text.`);
  return failed(
    `tried to fill ${how}. It now reads ${JSON.stringify(clip(now, SHOWN_CHARS))}, not what was typed.`,
  );
}

/** What the control made of the text that it took. */
function describeFilled(control: string, { kept, before, after = '' }: UiWriteResult): ToolResult {
  if (kept === true) return succeeded(`filled ${control}, and read it back: it holds the text`);
  if (kept !== false)
    return succeeded(`filled ${control}. It does not tell what it holds, so this is not confirmed.`);
  const reads = `now reads ${JSON.stringify(after)}`;
  if (after === before) {
    return failed(
      `${control} took the text and did not keep it: it ${reads}, as before. HINT: click it and type instead, or pick from its list.`,
    );
  }
  return succeeded(
    `filled ${control}, which changed the text: it ${reads}. Check that this is what was wanted before going on.`,
  );
}

export async function fillControl(
  ref: number,
  text: string,
  beforePointer?: () => Promise<void>,
): Promise<ToolResult> {
  if (!ref) return failed(WHICH_ONE);
  const filled = await uiAction(ref, 'value', text);
  const control = controlName(ref, filled);
  if (filled.ok) return describeFilled(control, filled);
  const typed =
    filled.did === 'nopattern' && filled.rect
      ? await fillByTyping(control, filled.rect, text, beforePointer)
      : null;
  return typed ?? failed(filled.error ?? 'that control would not take text');
}
