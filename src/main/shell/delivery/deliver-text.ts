// Pasting a text through the clipboard. Whatever goes wrong after the first step, the words are on the clipboard.
import { platform } from '../../../platform/current.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { DeliveryReason, DeliveryResult, DeliveryTarget } from '../../../shared/focus/delivery.ts';
import { logger } from '../../core/log/logger.ts';
import { isContextAvailable } from '../../core/win32/helper.ts';
import { dictationKeyIsUp } from '../hotkeys/dispatch/keyboard.ts';
import {
  isReadyToPaste,
  restoreClipboard,
  snapshotClipboard,
  type ClipboardSnapshot,
} from './clipboard-snapshot.ts';
import { BY_HELPER_AFTER_REFOCUS, sendPasteKeystroke } from './keys/keystrokes.ts';
import { focusedOwnWindow } from './own-field.ts';
import { placeInFront, setApart, whileWriting } from './set-apart.ts';

const log = logger('deliver');

/** Long enough for a slow program to have fetched what was pasted. */
export const CLIPBOARD_RESTORE_DELAY_MS = 2500;

export interface PasteOptions {
  restoreClipboard?: boolean;
  requireTextField?: boolean;
  allowOwnWindow?: boolean;
  /** The target's window is no longer in front. */
  refocus?: boolean;
}

/** A result without its time. */
export type Delivery = Omit<DeliveryResult, 'ms'>;

export const IN_FIELD = { ok: true, clipboardOnly: false, clipboardRestored: false };
export const ON_CLIPBOARD = { ok: true, method: 'clipboard', clipboardOnly: true, clipboardRestored: false };
export const NOWHERE = { ok: false, method: 'none', clipboardOnly: false, clipboardRestored: false };

/** Writes the text, then goes on. When the write fails nothing follows: a paste would insert something else. */
export async function viaClipboard(
  text: string,
  next: () => Delivery | Promise<Delivery>,
): Promise<Delivery> {
  try {
    await platform().clipboard.writeText(text);
  } catch (error) {
    log.error('could not write to the clipboard:', error);
    return { ...NOWHERE, error: errorMessage(error) };
  }
  return next();
}

function blockedTarget(target: DeliveryTarget | null, options: PasteOptions): DeliveryReason | undefined {
  if (target?.isPassword) return 'password-field';
  if (options.requireTextField && target?.editable === false) return 'no-text-field';
  if (!target && !options.allowOwnWindow && focusedOwnWindow()) return 'dorvane-has-focus';
  if (options.refocus && !(isContextAvailable() && target?.hwnd)) return 'dorvane-has-focus';
  return undefined;
}

function scheduleRestore(snapshot: ClipboardSnapshot, text: string, method: string): boolean {
  if (method === BY_HELPER_AFTER_REFOCUS) {
    log.info('pasted after refocusing — leaving the transcript on the clipboard just in case');
    return false;
  }
  if (!snapshot.restorable) {
    log.info('previous clipboard held formats that cannot be rebuilt — leaving the transcript on it');
    return false;
  }
  if (snapshot.empty) return false;
  setTimeout(() => void restoreClipboard(snapshot, text), CLIPBOARD_RESTORE_DELAY_MS).unref();
  return true;
}

/** As `deliverText`, for a caller that notes what it writes itself. */
export async function pasteText(
  text: string,
  target: DeliveryTarget | null = null,
  options: PasteOptions = {},
): Promise<DeliveryResult> {
  if (!text.trim()) return { ...NOWHERE, reason: 'empty', ms: 0 };
  const startedAt = Date.now();
  const snapshot = options.restoreClipboard ? await snapshotClipboard() : undefined;
  // It may have gone down since the caller asked.
  await dictationKeyIsUp();
  const delivery = await viaClipboard(text, async () => {
    const reason = blockedTarget(target, options);
    if (reason) {
      log.info(`left on clipboard (${reason})`);
      return { ...ON_CLIPBOARD, reason };
    }
    if (!(await isReadyToPaste(text))) return { ...NOWHERE, error: 'another program keeps the clipboard' };
    const paste = await sendPasteKeystroke(target?.hwnd ?? null);
    if (!paste.ok) return { ...ON_CLIPBOARD, ...paste };
    const clipboardRestored = snapshot !== undefined && scheduleRestore(snapshot, text, paste.method);
    return { ...IN_FIELD, method: paste.method, clipboardRestored };
  });
  return { ...delivery, ms: Date.now() - startedAt };
}

/** Without a target, the text goes to whatever has the focus. Never rejects. */
export async function deliverText(
  text: string,
  target: DeliveryTarget | null = null,
  options: PasteOptions = {},
): Promise<DeliveryResult> {
  const place = target?.hwnd || (await placeInFront());
  return whileWriting(place, text, () => pasteText(text, target, options));
}

/** For what somebody has said, which is set apart from the text that it follows. */
export async function deliverSaid(
  text: string,
  target: DeliveryTarget | null,
  options: PasteOptions,
): Promise<DeliveryResult> {
  const inFront = await placeInFront();
  const spaced = await setApart(target?.hwnd || inFront, text, inFront);
  return deliverText(spaced, target, options);
}
