// Dictating into the program's own pages, which needs neither keystrokes nor the clipboard.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { TAKES_DICTATION } from '../../../shared/focus/own-field.ts';
import { within } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';

const PROBE_TIMEOUT_MS = 250;

/**
 * Runs in the page, and says what its focused element is: "text", "password" or "none". On a page that is there to dictate into,
 * its field takes the focus from what is none.
 */
const FIELD_PROBE = `(() => {
  const kindOf = (element) => {
    if (!element) return 'none';
    if (element.isContentEditable) return 'text';
    if (element.readOnly || element.disabled) return 'none';
    if (element.tagName === 'TEXTAREA') return 'text';
    if (element.tagName !== 'INPUT') return 'none';
    const type = (element.getAttribute('type') ?? 'text').toLowerCase();
    if (type === 'password') return 'password';
    return ['text', 'search', 'email', 'url', 'tel', 'number', ''].includes(type) ? 'text' : 'none';
  };
  const focused = kindOf(document.activeElement);
  const waiting = focused === 'none' && document.querySelector('[${TAKES_DICTATION}]');
  if (!waiting) return focused;
  waiting.focus();
  return kindOf(document.activeElement);
})()`;

/** Runs in the page. A field for a number or an e-mail address doesn't tell where its caret stands. */
const BEFORE_CARET = `(() => {
  const { value, selectionStart } = document.activeElement ?? {};
  return typeof selectionStart === 'number' ? value.slice(0, selectionStart).slice(-10) : undefined;
})()`;

export function focusedOwnWindow(): AppWindow | undefined {
  return platform()
    .windows.all()
    .find((window) => window.isFocused());
}

/** Undefined where the page does not answer in time. */
function ask(window: AppWindow, script: string): Promise<unknown> {
  const answer = window.evaluate(script).catch(() => undefined);
  return within(PROBE_TIMEOUT_MS, answer, undefined);
}

const focusIn = (window: AppWindow) => ask(window, FIELD_PROBE);

/** The program's window that has the focus, when that focus is in a field that takes text. */
export async function focusedOwnTextField(): Promise<AppWindow | undefined> {
  const window = focusedOwnWindow();
  return window && (await focusIn(window)) === 'text' ? window : undefined;
}

/** The last characters before the caret or the selection. Undefined unless a field of ours has the focus and can tell. */
export async function textBeforeOwnCaret(): Promise<string | undefined> {
  const window = await focusedOwnTextField();
  const text = window && (await ask(window, BEFORE_CARET));
  return typeof text === 'string' ? text : undefined;
}

/** The page itself says so, so whatever is pasted there is lost. */
export async function isOutsideFields(window: AppWindow): Promise<boolean> {
  return (await focusIn(window)) === 'none';
}

export async function insertIntoOwnField(window: AppWindow, text: string, submit: boolean): Promise<boolean> {
  if (window.isClosed()) return false;
  try {
    await window.insertText(text);
    if (submit) await window.pressEnter();
    return true;
  } catch (error) {
    logger('deliver').warn("could not type into Dorvane's own field:", error);
    return false;
  }
}
