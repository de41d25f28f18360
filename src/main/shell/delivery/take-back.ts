// Takes back what was written last, for somebody who asks for it by voice.
import {
  beforeCursor,
  noteBeforeCursor,
  writtenLast,
  type Before,
  type Place,
} from '../../core/input/before-cursor.ts';
import { undoBringsLettersBack } from '../hotkeys/dispatch/typed-letters.ts';
import { hookStatus } from '../hotkeys/hook/global-hook.ts';
import { sendChord } from './keys/keystrokes.ts';
import { placeInFront } from './set-apart.ts';

/** Nobody knows how many of these, or of line breaks, a Backspace takes. */
const UNCOUNTABLE = /[\n\p{Extended_Pictographic}]/u;

/** Undefined where the cursor may be elsewhere, or something may be selected. */
async function eraseLast(place: Place, before: Before): Promise<boolean | undefined> {
  const written = writtenLast(before);
  const isKnown = written && before.undone && !UNCOUNTABLE.test(written) && hookStatus().hookRunning;
  if (!isKnown) return undefined;
  const isErased = await sendChord('backspace', [...written].length);
  if (isErased) noteBeforeCursor(place, before.undone);
  return isErased;
}

/** Letters of a held key that were erased would be the first that the program's own Undo brings back. */
export async function undoLast(): Promise<boolean> {
  if (!undoBringsLettersBack()) return sendChord('ctrl+z');
  const place = await placeInFront();
  const before = beforeCursor(place);
  const isErased = before.hasReplaced ? undefined : await eraseLast(place, before);
  // The second takes the letters away again.
  return isErased ?? sendChord('ctrl+z', 2);
}

/** What is selected, or what was said last when nothing is. */
export async function deleteThat(): Promise<boolean> {
  const place = await placeInFront();
  return (await eraseLast(place, beforeCursor(place))) ?? sendChord('delete');
}
