// Pressing Paste, Copy and Enter in whatever has the focus. Each tries its ways in order until one works, and
// none is tried after a press that may already have happened.
import { platform } from '../../../../platform/current.ts';
import type { DeliveryReason } from '../../../../shared/focus/delivery.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { pressChordWithLibrary, pressWithLibrary } from '../../../core/input/library-keys.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  isOnWayland,
  pasteThroughYdotool,
  ydotoolEnter,
  ydotoolPaste,
} from '../../../core/machine/machine.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { isContextAvailable } from '../../../core/win32/helper.ts';
import { activateAndPaste, attemptTyping, pasteInto, pressKeys, sendCopy } from '../../../core/win32/keys.ts';

const log = logger('deliver');

const BY_HELPER = 'win32 SendInput (ctrl+v)';
export const BY_HELPER_AFTER_REFOCUS = 'win32 SendInput (refocused + ctrl+v)';

const YDOTOOL_PASTE_KEYS = 8;
/** Shift+Insert, since it finds a letter by what the keyboard types, and an Arabic one types no "v". */
const SEND_KEYS_PASTE =
  "Add-Type -AssemblyName System.Windows.Forms; [System.Windows.Forms.SendKeys]::SendWait('+{INSERT}')";
const SEND_KEYS_TIMEOUT_MS = 10_000;

export interface PasteOutcome {
  ok: boolean;
  method: string;
  reason?: DeliveryReason;
  error?: string;
}

/** Null when the helper refused, and another way may be tried. */
async function pasteWithHelper(hwnd: number | null): Promise<PasteOutcome | null> {
  const { ok, answered, focusChanged } = await pasteInto(hwnd);
  if (ok) return { ok, method: BY_HELPER };
  if (!answered) {
    log.warn('the paste helper did not answer in time — not pressing Ctrl+V again, in case it already did');
    return { ok: false, method: BY_HELPER, reason: 'helper-silent' };
  }
  if (!focusChanged) return null;
  if (!(await activateAndPaste(hwnd)).ok) return { ok: false, method: BY_HELPER, reason: 'focus-changed' };
  log.info('focus had moved — restored the original window and pasted');
  return { ok: true, method: BY_HELPER_AFTER_REFOCUS };
}

function pressWithYdotool(press: () => Promise<boolean>, keys: number): Promise<boolean> {
  return whileInjecting({ keys }, press).catch(() => false);
}

async function pasteWithSendKeys(): Promise<PasteOutcome> {
  const { ok, code, error } = await runPowerShell(SEND_KEYS_PASTE, { timeoutMs: SEND_KEYS_TIMEOUT_MS });
  if (ok) return { ok, method: 'powershell SendKeys (shift+insert)' };
  return { ok, method: 'powershell SendKeys', error: error || `SendKeys exited with code ${code}` };
}

async function pasteWithLibrary(): Promise<PasteOutcome | 'failed' | 'unavailable'> {
  const { clipboard } = platform();
  const inTerminal = (await clipboard.pasteKeys?.()) === 'shift+insert';
  const method = inTerminal ? 'nut-js (shift+insert)' : 'nut-js (ctrl/cmd+v)';
  const fetched = clipboard.nextFetch?.();
  const pressed = await pressWithLibrary(inTerminal ? 'paste-selected' : 'paste', 'insert');
  if (pressed !== 'pressed') return pressed;
  return (await fetched) === false ? { ok: false, method, reason: 'not-fetched' } : { ok: true, method };
}

/** Only the helper can aim at the window `hwnd`. */
export async function sendPasteKeystroke(hwnd: number | null): Promise<PasteOutcome> {
  const byHelper = isContextAvailable() && (await pasteWithHelper(hwnd));
  if (byHelper) return byHelper;

  if (pasteThroughYdotool()) {
    if (await pressWithYdotool(ydotoolPaste, YDOTOOL_PASTE_KEYS))
      return { ok: true, method: 'ydotool (ctrl+v)' };
    log.warn(
      'ydotool did not paste (is its daemon running?) — trying the keyboard library, which only reaches X11 apps',
    );
  }

  const byLibrary = await pasteWithLibrary();
  if (typeof byLibrary === 'object') return byLibrary;
  if (isWindows()) return pasteWithSendKeys();
  const error =
    byLibrary === 'failed'
      ? 'keyboard injection failed'
      : 'the keyboard library is unavailable on this platform';
  return { ok: false, method: 'none', error };
}

export async function sendCopyKeystroke(): Promise<boolean> {
  if (isContextAvailable() && (await sendCopy())) return true;
  return (await pressWithLibrary('copy', 'selection')) === 'pressed';
}

/** True only when Enter is known to have been pressed. */
export async function sendEnterKeystroke(): Promise<boolean> {
  const byHelper = isContextAvailable() ? await attemptTyping('\n') : 'not-typed';
  if (byHelper !== 'not-typed') return byHelper === 'typed';
  if (pasteThroughYdotool() && (await pressWithYdotool(ydotoolEnter, 1))) return true;
  return (await pressWithLibrary('enter', 'insert')) === 'pressed';
}

/** Presses a chord such as "ctrl+z". On Wayland only Enter reaches every program. */
export async function sendChord(chord: string, times = 1): Promise<boolean> {
  if (isWindows()) return pressKeys(chord, times);
  if (chord === 'enter') return sendEnterKeystroke();
  return !isOnWayland() && (await pressChordWithLibrary(chord, 'action', times)) === 'pressed';
}
