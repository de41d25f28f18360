// Puts a space between two dictations that follow each other. The next one follows on the last in the same window, until
// somebody types or clicks there. Where the field can be read, it does so even then, if the last one still ends the
// paragraph that the caret is in.
import { setKeepingLast } from '../../../shared/basics/bounded-map.ts';
import { CLOSING_MARK } from '../../../shared/text/spacing.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { fieldChanges } from '../../core/input/field-changes.ts';
import { getTextAtCaret } from '../../core/win32/focus.ts';
import { hookStatus } from '../hotkeys/hook/global-hook.ts';

/** Our own window, another program's by its handle, or null for whatever has the focus. */
export type Place = AppWindow | number | null;

const UNSPACED = String.raw`[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Thai}\p{scx=Lao}\p{scx=Khmer}\p{scx=Myanmar}\u3000-\u303F\uFF00-\uFFEF]`;
const ENDS_OPEN = new RegExp(String.raw`(?:\s|${UNSPACED})$`, 'u');
const STARTS_CLOSED = new RegExp(String.raw`^(?:\s|${UNSPACED}|${CLOSING_MARK}|[…،؛؟%\p{Pe}\p{Pf}])`, 'u');

const PLACES_KEPT = 20;
/** Enough of a dictation's end to know it by. */
const END_CHARS = 30;
const CARET_READ_MS = 300;

/** How the last dictation in each window ended. */
const landed = new Map<Place, { end: string; changes: number }>();

/** In our own windows, all that happens counts. */
const changesIn = (place: Place) => fieldChanges(typeof place === 'number' ? place : undefined);

/** Called once the text is in the field. */
export function noteLanded(place: Place, text: string): void {
  landed.delete(place);
  setKeepingLast(landed, place, { end: text.slice(-END_CHARS), changes: changesIn(place) }, PLACES_KEPT);
}

export function forgetLanded(place: Place): void {
  landed.delete(place);
}

/** With a line break after it, the caret may as well stand on the next line. */
async function endsCaretsParagraph(end: string): Promise<boolean> {
  const paragraph = await getTextAtCaret(CARET_READ_MS);
  return paragraph?.endsWith(end.replace(/^.*\n/s, '')) === true;
}

/** `inFront` is the window that has the focus, where that is known. */
export async function setApart(place: Place, text: string, inFront?: number): Promise<string> {
  const last = landed.get(place);
  if (!last || ENDS_OPEN.test(last.end) || STARTS_CLOSED.test(text)) return text;
  // Without the hook nobody knows what the user did since.
  const isUntouched = hookStatus().hookRunning && last.changes === changesIn(place);
  const follows =
    isUntouched || (place !== null && place === inFront && (await endsCaretsParagraph(last.end)));
  return follows ? ` ${text}` : text;
}
