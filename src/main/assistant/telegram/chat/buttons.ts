// The chat's own button book, and the buttons whose action is a function.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { boundsOfRun } from '../../../agent/runs/bounds-of-run.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { ButtonBook, type ButtonFields } from './button-book.ts';

const SAVE_DELAY_MS = SECOND_MS;

const kept = new KeptState<ButtonBook>(
  'telegram-buttons.sealed',
  (stored) => {
    const book = new ButtonBook();
    book.restore(stored);
    return book;
  },
  { sealed: true, toStored: (book) => book.snapshot() },
);

/** By the keys of their buttons. They end with the program. */
export const customHandlers = new Map<string, () => unknown>();

let saving: Timer | undefined;

/** Reads it at the first call. */
export function loadButtons(): ButtonBook {
  return kept.current;
}

export function saveButtons(): void {
  saving ??= setTimeout(saveButtonsNow, SAVE_DELAY_MS).unref();
}

/** Also at the end of the program, which a pending write would not outlast. */
export function saveButtonsNow(): void {
  if (!saving) return;
  clearTimeout(saving);
  saving = undefined;
  kept.note((book) => book);
}

export function forgetButtons(): void {
  clearTimeout(saving);
  saving = undefined;
  customHandlers.clear();
  kept.remove();
}

/** Adds what a button is about, with the limits of its run. */
export function addButton(fields: ButtonFields): string {
  const key = loadButtons().add({
    ...(fields.runId && { bounds: boundsOfRun(fields.runId) }),
    ...fields,
    ...(isIncognito() && { private: true }),
  });
  saveButtons();
  return key;
}
