// Brings back selected text that a letter has replaced. Only the program that holds it can, by its own Undo.
import { sleep } from '../../../../shared/basics/time.ts';
import type { FieldInfo } from '../../../../shared/focus/focus-context.ts';
import { getSelectedText, getTextAtCaret } from '../../../core/win32/focus.ts';
import { pressKeys } from '../../../core/win32/keys.ts';
import { classifySurface } from '../../../core/win32/surface.ts';

/** For the program to work off a key. */
const WITHIN_MS = 400;
const POLL_MS = 25;

/** In a terminal the selection stands apart from what is typed, and Ctrl+Z suspends what runs there. */
export function hasUndo(field: FieldInfo): boolean {
  return field.editable === true && classifySurface({ ...field, singleLine: false }) !== 'terminal';
}

async function soon(check: () => Promise<boolean>): Promise<boolean> {
  for (const latest = Date.now() + WITHIN_MS; Date.now() < latest; await sleep(POLL_MS))
    if (await check()) return true;
  return false;
}

/** True when what was replaced is selected again. Otherwise the field is as it was, with the letters in it. */
export async function undoReplacement(): Promise<boolean> {
  const typed = await getTextAtCaret();
  const isAsTyped = async () => (await getTextAtCaret()) === typed;
  if (typed === null || !(await pressKeys('ctrl+z'))) return false;
  if (await soon(async () => Boolean((await getSelectedText())?.text))) return true;
  // Nothing had been selected, and other words may have gone with the letters. Where there is no Redo, Undo takes itself back.
  for (const redo of ['ctrl+y', 'ctrl+z']) {
    if (await isAsTyped()) break;
    await pressKeys(redo);
    await soon(isAsTyped);
  }
  return false;
}
