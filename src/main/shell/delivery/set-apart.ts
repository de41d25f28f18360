// Puts a space between two dictations that follow each other in one field.
import { CLOSING_MARK } from '../../../shared/text/spacing.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { fieldChanges } from '../../core/input/field-changes.ts';
import { hookStatus } from '../hotkeys/hook/global-hook.ts';

/** Our own window, another program's by its handle, or null for whatever has the focus. */
export type Place = AppWindow | number | null;

const UNSPACED = String.raw`[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Thai}\p{scx=Lao}\p{scx=Khmer}\p{scx=Myanmar}\u3000-\u303F\uFF00-\uFFEF]`;
const ENDS_OPEN = new RegExp(String.raw`(?:\s|${UNSPACED})$`, 'u');
const STARTS_CLOSED = new RegExp(String.raw`^(?:\s|${UNSPACED}|${CLOSING_MARK}|[…،؛؟%\p{Pe}\p{Pf}])`, 'u');

let last: { place: Place; text: string; changes: number } | undefined;

/** Called once the text is in the field. */
export function noteLanded(place: Place, text: string): void {
  last = { place, text, changes: fieldChanges() };
}

export function forgetLanded(): void {
  last = undefined;
}

/** What the last dictation left right before the cursor; empty when anything happened to the field since. */
function lastLanded(place: Place): string {
  if (last?.place !== place || last.changes !== fieldChanges()) return '';
  return hookStatus().hookRunning ? last.text : '';
}

/** Without the hook nobody knows what the user did since, so the text stays as it is. */
export function setApart(place: Place, text: string): string {
  const before = lastLanded(place);
  return !before || ENDS_OPEN.test(before) || STARTS_CLOSED.test(text) ? text : ` ${text}`;
}
