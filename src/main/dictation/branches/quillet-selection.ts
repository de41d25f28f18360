// The selection that a voice-coding request refers to.
import { getSelectedText } from '../../core/win32/focus.ts';
import { captureSelection } from '../../shell/delivery/selection.ts';

const AUTOMATION_READ_MS = 500;
/** With nothing selected, editors copy the whole current line. */
const ONE_WHOLE_LINE = /^[^\r\n]*\r?\n$/;

export async function readSelectionForQuillet(): Promise<string> {
  const selected = await getSelectedText(AUTOMATION_READ_MS).catch(() => null);
  if (selected) return selected.text.trim() ? selected.text : '';
  const copied = await captureSelection();
  return ONE_WHOLE_LINE.test(copied) ? '' : copied;
}
