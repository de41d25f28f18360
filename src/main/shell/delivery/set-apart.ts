// Puts a space between what somebody says and the text that the cursor stands behind. A field of our own
// tells what that is. Any other is asked, where it can be read, only when the cursor may have been moved meanwhile.
import { CLOSING_MARK } from '../../../shared/text/spacing.ts';
import {
  type Before,
  beforeCursor,
  noteWritten,
  windowInFront,
  type Place,
} from '../../core/input/before-cursor.ts';
import { getForegroundWindow, getTextAtCaret } from '../../core/win32/focus.ts';
import { isProbablySelected } from '../hotkeys/dispatch/selecting.ts';
import { hookStatus } from '../hotkeys/hook/global-hook.ts';
import { textBeforeOwnCaret } from './own-field.ts';

const UNSPACED = String.raw`[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Thai}\p{scx=Lao}\p{scx=Khmer}\p{scx=Myanmar}\u3000-\u303F\uFF00-\uFFEF]`;
const ENDS_OPEN = new RegExp(String.raw`(?:^|\s|${UNSPACED}|[\p{Ps}\p{Pi}]|(?<!\S)["'#@])$`, 'u');
const STARTS_CLOSED = new RegExp(String.raw`^(?:\s|${UNSPACED}|${CLOSING_MARK}|[…،؛؟%\p{Pe}\p{Pf}])`, 'u');

/** Enough of a text's end to know it by. */
const END_CHARS = 30;
const CARET_READ_MS = 300;

export async function placeInFront(): Promise<Place> {
  return (await getForegroundWindow())?.hwnd || windowInFront();
}

/** With a line break after it, the caret may as well stand on the next line. Null where the field cannot be read. */
async function endsCaretsParagraph({ text, isTyped }: Before): Promise<boolean | null> {
  const paragraph = await getTextAtCaret(CARET_READ_MS);
  if (paragraph === null) return null;
  // What was typed is not known by its letters.
  if (isTyped) return paragraph.trim() !== '';
  return paragraph.endsWith(text.slice(-END_CHARS).replace(/^.*\n/s, ''));
}

/** `inFront` is the window that has the focus, where that is known. */
export async function setApart(place: Place, text: string, inFront?: Place): Promise<string> {
  if (STARTS_CLOSED.test(text)) return text;
  const inOwnField = place === inFront ? await textBeforeOwnCaret() : undefined;
  if (inOwnField !== undefined) return ENDS_OPEN.test(inOwnField) ? text : ` ${text}`;
  const before = beforeCursor(place);
  if (ENDS_OPEN.test(before.text)) return text;
  // Without the hook nobody knows what the user did since.
  const trust = hookStatus().hookRunning ? before.trust : 'lost';
  const canRead = trust !== 'sure' && place !== null && place === inFront;
  const isThere = canRead ? await endsCaretsParagraph(before) : null;
  return (isThere ?? trust !== 'lost') ? ` ${text}` : text;
}

/** Runs what writes the text there, so that whatever is said next is set apart from it. */
export async function whileWriting<Result extends { ok: boolean; clipboardOnly: boolean }>(
  place: Place,
  text: string,
  write: () => Promise<Result>,
): Promise<Result> {
  const before = beforeCursor(place);
  const replaces = isProbablySelected();
  const result = await write();
  if (result.ok && !result.clipboardOnly) noteWritten(place, text, before, replaces);
  return result;
}
