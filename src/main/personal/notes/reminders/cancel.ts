// Taking an alarm away, also while it rings.
import { forgetWaitingAlarm, ringingAlarm, stopAlarm } from '../alarm/ringer.ts';
import { deleteReminder, findReminder } from '../store/reminders.ts';
import { forgetPresented } from './tick.ts';

/** False when there is no such alarm. Throws when it cannot be taken out of the file. */
export function cancelAlarm(id: string): boolean {
  if (!findReminder(id)?.alarm) return false;
  if (ringingAlarm()?.id === id) stopAlarm(0, { report: false });
  forgetWaitingAlarm(id);
  deleteReminder(id);
  forgetPresented(id);
  return true;
}
