// The notices of reminders that are still in view. Each waits for an answer, which can be given elsewhere as well: on the
// Notes page, to the agent, or by voice.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { findReminder } from '../store/reminders.ts';

/** As long as a notice that nobody has to answer. */
const NOTICED_MS = 8 * SECOND_MS;

interface OpenNotice {
  shownAt: number;
  /** The reminder as it stood then. */
  standing: string;
  takeAway: () => void;
}

const open = new Map<string, OpenNotice>();

/** Changes once the reminder is answered, moved or deleted. A series moves on by itself. */
function standingOf(id: string): string {
  const reminder = findReminder(id);
  if (!reminder) return 'deleted';
  const answer = reminder.history.findLast(({ action }) => action === 'done' || action === 'snoozed');
  return JSON.stringify([answer, reminder.repeat === 'none' && reminder.dueAt]);
}

function close(id: string): void {
  bestEffort(() => open.get(id)?.takeAway());
  open.delete(id);
}

/** It takes the place of an earlier one of the same reminder. */
export function holdNotice(id: string, takeAway: () => void): void {
  close(id);
  open.set(id, { shownAt: Date.now(), standing: standingOf(id), takeAway });
}

export function closeAnsweredNotices(): void {
  for (const [id, { standing }] of open) if (standingOf(id) !== standing) close(id);
}

/** An open page shows the same, with its buttons, so the notice does not stay over it. */
export function noticeIsOnPage(id: string): void {
  const notice = open.get(id);
  if (!notice) return;
  const left = notice.shownAt + NOTICED_MS - Date.now();
  setTimeout(() => open.get(id) === notice && close(id), Math.max(0, left)).unref();
}

export function forgetNotices(): void {
  open.clear();
}
