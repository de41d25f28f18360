// Wraps that could not be stored, mostly for want of room on the disk. They are tried again until they are.
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { NOT_SAVED } from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { incognitoOn, outsidePrivacyScope } from '../../../core/store/incognito.ts';
import { saveWrap } from '../store/meetings.ts';
import { readyStatus } from './ready-status.ts';
import { meetState, updateState } from './state.ts';

const ERROR = said('This meeting could not be saved. Check that the disk is not full.');

/** Each in its latest form. */
const unsaved = new Map<string, Wrap>();
let timer: Timer | undefined;

export function unsavedWrap(meetingId: string): Wrap | undefined {
  return unsaved.get(meetingId);
}

export function holdUnsaved(wrap: Wrap): void {
  unsaved.set(wrap.meetingId, wrap);
  updateState({ error: ERROR });
  timer ??= setInterval(saveUnsaved, MINUTE_MS).unref();
}

/** It was stored in a later form, or deleted. */
export function forgetUnsaved(meetingId: string): void {
  if (!unsaved.delete(meetingId) || unsaved.size > 0) return;
  clearInterval(timer);
  timer = undefined;
  if (meetState().error === ERROR) updateState({ error: null });
}

function showSaved(wrap: Wrap): void {
  const { ended, status } = meetState();
  if (ended?.meetingId === wrap.meetingId && status === NOT_SAVED) updateState({ status: readyStatus(wrap) });
}

export function saveUnsaved(): void {
  // In incognito nothing is stored. These were recorded before it, and wait for its end.
  if (incognitoOn()) return;
  for (const wrap of unsaved.values()) {
    if (!outsidePrivacyScope(() => saveWrap(wrap))) continue;
    forgetUnsaved(wrap.meetingId);
    showSaved(wrap);
  }
}

/** At a quit, after a last try. */
export function dropUnsaved(): void {
  saveUnsaved();
  for (const meetingId of unsaved.keys()) forgetUnsaved(meetingId);
}
