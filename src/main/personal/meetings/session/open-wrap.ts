// The Wrap that the pages show and change.
import { NOT_SAVED } from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { withAddresses } from '../follow-ups/addresses.ts';
import { saveWrap } from '../store/meetings.ts';
import { loadWrap } from '../store/wrap-file.ts';
import { readyStatus } from './ready-status.ts';
import { holdOpenWrap, meetState, updateState } from './state.ts';
import { forgetUnsaved, holdUnsaved, unsavedWrap } from './unsaved.ts';

/** Said to a page that asks for a change in incognito. */
export const WRAPS_READ_ONLY = 'Meetings are read-only in Incognito.';

/** Says so when it could not be stored, and goes on trying. */
export function storeWrap(wrap: Wrap): boolean {
  const stored = saveWrap(wrap);
  if (!stored) holdUnsaved(wrap);
  // Nothing is stored in incognito, also when an earlier form still has to be.
  else if (!isIncognito()) forgetUnsaved(wrap.meetingId);
  return stored;
}

export function currentWrap(): Wrap | null {
  return meetState().openWrap;
}

/** Opens a stored one. The bar would go on telling of it over its own page, and over every page after that. */
export function openWrap(meetingId: string): Wrap | null {
  const stored = unsavedWrap(meetingId) ?? loadWrap(meetingId);
  const wrap = stored && withAddresses(stored);
  if (wrap) holdOpenWrap(wrap);
  if (wrap && isToldInBar(meetingId)) dismissWrap();
  return wrap;
}

/** The open one without an id; another is loaded without being opened. */
export function wrapFor(meetingId?: string | null): Wrap | null {
  const open = currentWrap();
  if (!meetingId || open?.meetingId === meetingId) return open;
  return unsavedWrap(meetingId) ?? loadWrap(meetingId);
}

/** The bar still says what became of it. */
function isToldInBar(meetingId: string): boolean {
  const { phase, ended } = meetState();
  return phase === 'ready' && ended?.meetingId === meetingId;
}

/** Opens and stores a changed Wrap. In incognito nothing changes. */
export function updateWrap(wrap: Wrap): Wrap {
  if (isIncognito()) return wrap;
  updateState({ openWrap: wrap });
  const isStored = storeWrap(wrap);
  if (isToldInBar(wrap.meetingId))
    updateState({ ended: wrap, status: isStored ? readyStatus(wrap) : NOT_SAVED });
  return wrap;
}

/** Stores a changed Wrap, whether it is the open one or not. */
export function persistWrap(wrap: Wrap): Wrap {
  if (currentWrap()?.meetingId === wrap.meetingId) return updateWrap(wrap);
  storeWrap(wrap);
  return wrap;
}

/**
 * Changes the Wrap as it stands now, for work that began before a wait. Null when it was deleted meanwhile, and it stays
 * deleted. Whichever Wrap is open stays open.
 */
export function changeWrap(meetingId: string, change: (wrap: Wrap) => Wrap): Wrap | null {
  const wrap = wrapFor(meetingId);
  return wrap && persistWrap(change(wrap));
}

/** The bar lets go of the meeting. Its Wrap stays open. */
export function dismissWrap(): void {
  if (!meetState().live) updateState({ phase: 'idle', status: '', error: null });
}

/** After the meeting was deleted. */
export function forgetWrap(meetingId: string): void {
  forgetUnsaved(meetingId);
  if (isToldInBar(meetingId)) updateState({ ended: null, phase: 'idle', status: '' });
  if (currentWrap()?.meetingId === meetingId) updateState({ openWrap: null });
}
