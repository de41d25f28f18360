// Brings back selected text that a letter has replaced. Only the program that holds it can, by its own Undo.
import { platform } from '../../../../platform/current.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { FieldInfo } from '../../../../shared/focus/focus-context.ts';
import { inputLibrary } from '../../../core/input/input-library.ts';
import { pressChordWithLibrary } from '../../../core/input/library-keys.ts';
import { getSelectedText, getTextAtCaret } from '../../../core/win32/focus.ts';
import { pressBackspace, pressKeys, typeText } from '../../../core/win32/keys.ts';
import { classifySurface } from '../../../core/win32/surface.ts';

/** For the program to work off a key. */
const WITHIN_MS = 400;
const POLL_MS = 25;
/** For what a busy program, or a helper that has just started, leaves unanswered. */
const TRIES = 3;

/** In a terminal the selection stands apart from what is typed, and Ctrl+Z suspends what runs there. */
export function hasUndo(field: FieldInfo): boolean {
  return field.editable === true && classifySurface({ ...field, singleLine: false }) !== 'terminal';
}

/** Nobody waits for the answer while the key is down, and without it the selected text would be lost. */
export async function patiently<T>(read: () => Promise<T>, isTold: (answer: T) => unknown): Promise<T> {
  let answer = await read();
  for (let tries = 1; tries < TRIES && !isTold(answer); tries++) answer = await read();
  return answer;
}

/** The time may pass in one pause of our own, so that it alone says nothing. */
async function soon(check: () => Promise<boolean>): Promise<boolean> {
  const latest = Date.now() + WITHIN_MS;
  for (let tries = 0; tries < TRIES || Date.now() < latest; tries++) {
    if (await check()) return true;
    await sleep(POLL_MS);
  }
  return false;
}

/** Some boxes give nothing for a caret at their end. */
const textAtCaret = () => patiently(getTextAtCaret, Boolean);
const selectedText = async () => (await patiently(() => getSelectedText(), Boolean))?.text;

/**
 * "undone" when what the letters replaced is selected again, and "erased" when nothing was, and they alone are gone. False
 * when they are still there.
 */
export async function undoReplacement(
  letters: number,
  signal: AbortSignal,
): Promise<'undone' | 'erased' | false> {
  const [typed, selected] = [await textAtCaret(), await selectedText()];
  // The letters stand there, so a box that shows no text would not show either what an Undo takes along.
  const canBeFollowed = typed && selected === '';
  if (!canBeFollowed || signal.aborted || !(await pressKeys('ctrl+z'))) return false;
  const returned = async () => (await selectedText()) ?? '';
  if (await soon(async () => Boolean(await returned()))) {
    // A text box can also bring back what was replaced long before, in place of all that was written since.
    const [now, back] = [(await textAtCaret()) ?? '', await returned()];
    const others = now.length - back.length;
    if (/[\r\n]/.test(back) || others === typed.length - letters) return 'undone';
  }

  // These letters had replaced nothing, and other words may have gone with the letters. Where there is no Redo, Undo takes itself back.
  const isAsTyped = async () => (await textAtCaret()) === typed;
  for (const redo of ['ctrl+y', 'ctrl+z']) {
    if ((await isAsTyped()) || signal.aborted) break;
    await pressKeys(redo);
    await soon(isAsTyped);
  }
  // Such a program selects what has come back, and a Backspace would take it all.
  const back = await selectedText();
  if (!back || signal.aborted) return false;
  const words = back.slice(0, -letters);
  return (await (words ? typeText(words) : pressBackspace(1))) && 'erased';
}

/** The hook and the display tell of the same moment one after the other. */
const SLACK_MS = 500;

/**
 * Where the helper is missing, a display may tell that text was selected then. Undo is not for terminals, nor for the time
 * while the letter is down: it would be pressed with our Ctrl.
 */
export async function canUndoLater(since: number): Promise<boolean> {
  const selectedAt = inputLibrary()?.selectedAt?.() ?? 0;
  if (selectedAt < since - SLACK_MS) return false;
  return (await platform().clipboard.selectedInTerminal?.()) === null;
}

/** False when the program did not select anew what the letters had replaced. */
export async function undoNow({ aborted }: AbortSignal): Promise<boolean> {
  const pressedAt = Date.now();
  if (aborted || (await pressChordWithLibrary('ctrl+z', 'longpress')) !== 'pressed') return false;
  return soon(async () => (inputLibrary()?.selectedAt?.() ?? 0) >= pressedAt);
}
