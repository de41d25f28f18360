// Carries an entry picked in the transcript clipboard to where the user was typing.
import { platform } from '../../../../platform/current.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { pasteFailed, type ClipboardPasteResult } from '../../../../shared/panels/clipboard.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { deliverSaid } from '../../delivery/deliver-text.ts';
import { clipboardTarget, hideClipboard, showClipboardNotice } from './clipboard-window.ts';

/** For the focus to go back to the user's program. */
const FOCUS_RETURN_MS = 60;

async function deliver(text: string, hwnd: number | undefined): Promise<ClipboardPasteResult> {
  const target = hwnd ? { hwnd, process: '', fieldName: '', editable: null, isPassword: false } : null;
  try {
    const options = { restoreClipboard: getSettings().clipboardRestore, requireTextField: false };
    const { ok, clipboardOnly } = await deliverSaid(text, target, options);
    return { ok, clipboardOnly };
  } catch (error) {
    logger('clipboard').error('could not paste that entry:', error);
    await platform().clipboard.writeText(text);
    return { ok: false, clipboardOnly: true };
  }
}

export async function pasteClipboardEntry(picked: string): Promise<ClipboardPasteResult> {
  const text = picked.trim();
  if (!text) return { ok: false };
  const target = clipboardTarget();
  hideClipboard();
  await sleep(FOCUS_RETURN_MS);
  const result = await deliver(text, target?.hwnd);
  if (pasteFailed(result)) showClipboardNotice(target);
  return result;
}
