// Finding, focusing and closing the windows of other apps, by name.
import { asNumber, asString } from '../../../../shared/basics/records.ts';
import { fail } from '../../../agent/tools/failure.ts';
import { pause } from '../../../agent/tools/pause.ts';
import type { ToolFailure } from '../../../agent/tools/tool.ts';
import { encodeHelperArg } from '../../../core/win32/commands.ts';
import { getUiTree } from '../../../core/win32/controls.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { query } from '../../../core/win32/helper.ts';
import { pressKeys } from '../../../core/win32/keys.ts';
import { focusApp, type FocusAppResult } from '../../../core/win32/launch.ts';
import { refreshApps } from './app-index.ts';
import { justLaunched } from './launches.ts';
import { isFolderWindow, matchApp, matchesProcess, processAliases, titleMatches } from './names.ts';

const WINDOW_TIMEOUT_MS = 10_000;
const LAUNCH_WAIT_MS = 8000;
const CLOSE_WAIT_MS = 4000;
const POLL_MS = 250;
const BEFORE_ALT_F4_MS = 200;

/** What to do where no window can be reached. */
export const WITHOUT_HELPER =
  'Other apps would fail in the same way for now. A file still opens with files.open, and shell.run can start a program by its name. Where neither will do, say what happened and stop.';

export interface WindowRef {
  /** 0 where it is not known. */
  hwnd: number;
  process: string;
  title: string;
}

export interface Refused {
  ok: false;
  error: ToolFailure;
}

type FocusResult = { ok: true; window: WindowRef } | Refused;
type CloseResult = { ok: true; closed: string } | Refused;

export function refused(code: string, message: string, hint?: string): Refused {
  return { ok: false, error: fail(code, message, hint) };
}

export const NO_APP_NAME = refused('BAD_ARGS', 'No app name was given.');

function focusedRef({ process, title }: Partial<WindowRef>, target: string): WindowRef {
  return { hwnd: 0, process: process || target, title: title ?? '' };
}

/** Not `reliable`: the helper did not search, and the answer is a guess from the window in front. */
export async function findWindow(name: string): Promise<{ window: WindowRef | null; reliable: boolean }> {
  const reply = await query('findwindow', encodeHelperArg(name));
  if (typeof reply?.found === 'boolean') {
    const window = {
      hwnd: asNumber(reply.hwnd),
      process: asString(reply.process),
      title: asString(reply.title),
    };
    return { window: reply.found ? window : null, reliable: true };
  }
  const front = await getForegroundWindow();
  return { window: front && matchesProcess(front.process, name) ? front : null, reliable: false };
}

export async function waitForWindow(
  name: string,
  processHint: string,
  timeoutMs = WINDOW_TIMEOUT_MS,
  signal?: AbortSignal,
): Promise<WindowRef | null> {
  const deadline = Date.now() + timeoutMs;
  while (Date.now() < deadline && !signal?.aborted) {
    for (const candidate of [processHint, name].filter(Boolean)) {
      const { window } = await findWindow(candidate);
      if (window) return window;
    }
    await pause(POLL_MS, signal);
  }
  return null;
}

/** What to ask Windows for, and what to call it. */
async function identify(name: string): Promise<{ target: string; shownName: string; isInstalled: boolean }> {
  const entry = matchApp(name, await refreshApps())?.entry;
  return {
    target: entry?.process ?? entry?.name ?? name,
    shownName: entry?.name ?? name,
    isInstalled: entry !== undefined,
  };
}

interface FocusAttempt extends FocusAppResult {
  target: string;
}

const mayTryMore = ({ ok, unavailable }: FocusAppResult) => !ok && !unavailable;

async function focusByAnyName(name: string, target: string): Promise<FocusAttempt> {
  const first = { ...(await focusApp(target)), target };
  for (const alias of mayTryMore(first) ? processAliases(name) : []) {
    const next = await focusApp(alias);
    if (!mayTryMore(next)) return { ...next, target: alias };
  }
  return first;
}

function focusFailure(name: string, { unavailable, running }: FocusAppResult): Refused {
  if (unavailable) {
    return refused('HELPER_UNAVAILABLE', `Could not tell whether "${name}" is running.`, WITHOUT_HELPER);
  }
  if (!running) return refused('APP_NOT_RUNNING', `"${name}" is not running.`, 'Use app.open to start it.');
  return refused(
    'WINDOW_NOT_FOUND',
    `"${name}" is running but its window would not come forward.`,
    'It may be minimised to the tray or showing a modal dialog.',
  );
}

/** Windows can report a focus as done and leave another app in front. */
async function checkInFront(name: string, attempt: FocusAttempt): Promise<FocusResult> {
  const front = await getForegroundWindow();
  if (!front || matchesProcess(front.process, attempt.target) || titleMatches(front.title, name)) {
    return { ok: true, window: focusedRef(attempt, attempt.target) };
  }
  return refused(
    'VERIFY_FAILED',
    `"${name}" did not come to the front — ${front.process} is still there.`,
    'Windows blocks focus changes while another app holds it. Try again, or ask the user to click it.',
  );
}

export async function focusWindow(wanted: string): Promise<FocusResult> {
  const name = wanted.trim();
  if (!name) return refused('BAD_ARGS', 'No window or app name was given.');
  const attempt = await focusByAnyName(name, (await identify(name)).target);
  if (attempt.ok) return checkInFront(name, attempt);
  if (attempt.unavailable) return focusFailure(name, attempt);

  const front = await getForegroundWindow();
  if (front && titleMatches(front.title, name) && !isFolderWindow(front, name)) {
    return { ok: true, window: focusedRef(front, name) };
  }

  const launch = attempt.running ? null : justLaunched(name, attempt.target);
  const window = launch && (await waitForWindow(name, launch.processHint, LAUNCH_WAIT_MS));
  if (!window) return focusFailure(name, attempt);
  const target = window.process || launch.processHint;
  const late = await focusApp(target);
  return late.ok ? checkInFront(name, { ...late, target }) : { ok: true, window };
}

async function isGone(target: string): Promise<boolean> {
  const { window, reliable } = await findWindow(target);
  return reliable && !window;
}

function nothingToClose(name: string): Refused {
  return refused('APP_NOT_RUNNING', `"${name}" is not running, so there was nothing to close.`);
}

async function askToClose(name: string, target: string, signal?: AbortSignal): Promise<Refused | null> {
  const reply = await query('appclose', encodeHelperArg(target));
  if (reply?.supported) {
    return reply.ok ? null : nothingToClose(name);
  }
  const focused = await focusWindow(target);
  if (!focused.ok) return focused;
  await pause(BEFORE_ALT_F4_MS, signal);
  return (await pressKeys('alt+f4', 1)) ? null : refused('INTERNAL', `Could not ask "${name}" to close.`);
}

/** What the app's open dialog says, with its buttons; empty when it has none. */
async function questionOf(target: string): Promise<string> {
  const { window } = await findWindow(target);
  const tree = window && (await getUiTree(window.hwnd));
  if (!tree || tree.error !== undefined || tree.hwnd === window.hwnd) return '';
  const named = (role: string) => tree.elements.filter((each) => each.role === role && each.name);
  const words = named('Text').map(({ name }) => name);
  const buttons = named('Button').map(({ name }) => `[${name}]`);
  return [tree.title, ...words, ...buttons].join(' ');
}

function stillOpen(app: string, question: string): Refused {
  const why = question ? `It asks: ${question}` : 'It is most likely asking about unsaved changes.';
  return refused(
    'STILL_OPEN',
    `${app} was asked to close, and its window is still there. ${why}`,
    "The answer is the user's: closing it in another way could lose their work. Tell them what it asks.",
  );
}

/** Only asks, so an app with unsaved work can keep its window. */
export async function closeApp(wanted: string, signal?: AbortSignal): Promise<CloseResult> {
  const name = wanted.trim();
  if (!name) return NO_APP_NAME;
  const { target, shownName: closed, isInstalled } = await identify(name);
  // "All my tabs" and "my account" have no window either.
  if (await isGone(target)) return isInstalled ? { ok: true, closed } : nothingToClose(name);

  const refusal = await askToClose(name, target, signal);
  if (refusal) return refusal;
  const deadline = Date.now() + CLOSE_WAIT_MS;
  while (Date.now() < deadline) {
    await pause(POLL_MS);
    if (await isGone(target)) return { ok: true, closed };
  }
  return stillOpen(closed, await questionOf(target));
}
