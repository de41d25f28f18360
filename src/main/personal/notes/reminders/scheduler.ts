// Drives the tick: every half minute, after the computer wakes, and to the moment for what is due soon.
import { platform } from '../../../../platform/current.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsidePrivacyScope } from '../../../core/store/incognito.ts';
import { onDateConfirmed } from '../../../core/store/sure-date.ts';
import { onReminderSchedule } from '../store/reminders.ts';
import { nextReminderAt } from './due.ts';
import { tickReminders } from './tick.ts';

const log = logger('reminders');

const TICK_MS = 30 * SECOND_MS;
/** What is due before the next tick gets a timer of its own. */
const SOON_MS = 31 * SECOND_MS;
/** A timer may fire a little early. */
const PAST_DUE_MS = 250;
const AFTER_RESUME_MS = 1500;
const AFTER_UNLOCK_MS = 500;

let undos: Unsubscribe[] = [];
let precise: Timer | undefined;

function arm(): void {
  clearTimeout(precise);
  const next = nextReminderAt();
  const wait = next === null ? Infinity : next - Date.now();
  if (wait <= SOON_MS) precise = setTimeout(fire, Math.max(0, wait) + PAST_DUE_MS);
}

function fire(): void {
  outsidePrivacyScope(() => {
    try {
      for (const { id, alarm } of tickReminders())
        log.info(`${id} fired as ${alarm ? 'an alarm' : 'a toast'}`);
    } catch (error) {
      log.error('the tick failed:', error);
      return;
    }
    arm();
  });
}

function after(event: 'resume' | 'unlock-screen', ms: number): Unsubscribe {
  return platform().power.on(event, () => void setTimeout(fire, ms).unref());
}

export function startScheduler(): void {
  stopScheduler();
  const ticking = setInterval(fire, TICK_MS);
  undos = [
    () => clearInterval(ticking),
    () => clearTimeout(precise),
    onReminderSchedule(arm),
    onDateConfirmed(fire),
    after('resume', AFTER_RESUME_MS),
    after('unlock-screen', AFTER_UNLOCK_MS),
  ];
  fire();
}

export function stopScheduler(): void {
  for (const undo of undos) undo();
  undos = [];
}
