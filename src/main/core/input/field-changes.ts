// Counts what may have changed the focused field or the caret in it: the user's keys and clicks, and our own input. Each
// counts for the window that it went to, where the host can tell.
import { platform } from '../../../platform/current.ts';

type Window = number | null;

export const windowInFront = (): Window => platform().screen.windowInFront?.() ?? null;

const changes = new Map<Window, number>();
/** Where the latest one began. What brings another window to the front, such as Alt+Tab, changes no field. */
let latest: Window | undefined;

function add(count: number, window: Window): void {
  changes.set(window, (changes.get(window) ?? 0) + count);
}

function settle(): void {
  if (latest !== undefined && latest === windowInFront()) add(1, latest);
  latest = undefined;
}

export function noteFieldChange(): void {
  settle();
  latest = windowInFront();
}

/** For changes that have been undone, such as letters that were taken back. */
export function forgetFieldChanges(undone: number): void {
  settle();
  add(-undone, windowInFront());
}

/** Two equal counts say that nothing happened in between: in that window, or anywhere when none is given. */
export function fieldChanges(window?: number): number {
  settle();
  const counted = window === undefined ? [...changes.keys()] : [window, null];
  return counted.reduce<number>((sum, each) => sum + (changes.get(each) ?? 0), 0);
}
