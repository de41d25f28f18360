// Reads the selection to fix, and puts the corrected text in its place.
import { platform } from '../../../../platform/current.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { withEdgesOf } from '../../../../shared/text/spacing.ts';
import { logger } from '../../../core/log/logger.ts';
import { getFocusContext, getSelectedText, type SelectedText } from '../../../core/win32/focus.ts';
import { CLIPBOARD_RESTORE_DELAY_MS, deliverText } from '../../../shell/delivery/deliver-text.ts';
import { captureSelection } from '../../../shell/delivery/selection.ts';

const log = logger('fix');

const VERIFY_WINDOW_MS = 900;
const VERIFY_POLL_MS = 80;
const VERIFY_READ_MS = 600;
const AFTER_RESTORE_MS = CLIPBOARD_RESTORE_DELAY_MS + 300;

export interface Selection extends SelectedText {
  /** It was read by copying, so the helper cannot see whether it is still there. */
  viaClipboard?: boolean;
}

export async function readSelection(): Promise<Selection> {
  const selected = await getSelectedText();
  if (selected?.text.trim()) return selected;
  const [focus, copied] = await Promise.all([getFocusContext(), captureSelection()]);
  return { text: copied, hwnd: 0, process: focus?.process ?? '', rect: null, viaClipboard: true };
}

/** A read-only field takes the paste keystroke and keeps its selection. */
async function replacementLanded(selection: Selection): Promise<boolean> {
  const deadline = Date.now() + VERIFY_WINDOW_MS;
  do {
    await sleep(VERIFY_POLL_MS);
    const selected = await getSelectedText(VERIFY_READ_MS);
    if (selected?.text.trim() !== selection.text.trim()) return true;
  } while (Date.now() < deadline);
  return false;
}

function copyAfterRestore(text: string): void {
  sleep(AFTER_RESTORE_MS)
    .then(() => platform().clipboard.writeText(text))
    .catch((error: unknown) => log.warn('could not copy the corrected text:', error));
}

/** Unless it was replaced, the corrected text is left on the clipboard. */
export async function replaceSelection(
  selection: Selection,
  text: string,
): Promise<'replaced' | 'notPasted' | 'notReplaced'> {
  const target = {
    hwnd: selection.hwnd || null,
    process: selection.process,
    fieldName: '',
    editable: true,
    isPassword: false,
  };
  const delivery = await deliverText(withEdgesOf(selection.text, text), target, {
    requireTextField: false,
    restoreClipboard: true,
  });
  if (!delivery.ok || delivery.clipboardOnly) return 'notPasted';
  if (selection.viaClipboard || (await replacementLanded(selection))) return 'replaced';
  log.warn('the paste did not replace the selection — leaving the corrected text on the clipboard');
  copyAfterRestore(text);
  return 'notReplaced';
}
