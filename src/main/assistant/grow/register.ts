// Progress and the day card: what is counted, and what runs by the clock.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { onSignedOut } from '../../core/account/credentials.ts';
import { onAccountDeleted } from '../../core/account/operations.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { onEmitted } from '../../core/telemetry/events.ts';
import { countEmitted } from './counting.ts';
import { checkDayCard, closeDayCard } from './day-card/service.ts';
import { closeGrowFile } from './grow-file.ts';
import { installGrowHandlers } from './handlers.ts';
import { checkNotifications } from './notifications.ts';
import { asksFirstQuestions } from './snapshot.ts';
import { askForGoalAgain, forgetServerProgress, refreshGrow, resetSync } from './sync.ts';

const log = logger('grow');

const FIRST_REFRESH_MS = 20 * SECOND_MS;
const REFRESH_EVERY_MS = 3 * HOUR_MS;
const TICK_MS = 10 * MINUTE_MS;
const MOMENT_CHECK_AFTER_MS = 20 * SECOND_MS;
const FIRST_CARD_CHECK_MS = 25 * SECOND_MS;
const CHECK_EVERY_MS = 15 * MINUTE_MS;

let timers: Timer[] = [];
let momentCheck: Timer | undefined;
let stopCounting: Unsubscribe | undefined;

function attempt(failure: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    log.warn(failure, error);
  }
}

/** Gives its own undo, for a process that outlives the program. */
export function registerGrow(): Unsubscribe {
  installGrowHandlers();
  const undos = [
    activities.fill('firstQuestions', asksFirstQuestions),
    onSignedOut(forgetServerProgress),
    onAccountDeleted(askForGoalAgain),
  ];
  return combinedUndo(undos);
}

export function startGrow(): void {
  const launchedAt = Date.now();
  const check = () => checkNotifications(launchedAt);
  const refresh = () => void refreshGrow({ force: true });

  function checkSoon(): void {
    momentCheck ??= setTimeout(() => {
      momentCheck = undefined;
      attempt('moment check:', check);
    }, MOMENT_CHECK_AFTER_MS);
  }

  stopCounting = onEmitted((type, payload) =>
    attempt('could not count an event:', () => {
      if (countEmitted(type, payload)) checkSoon();
    }),
  );
  timers.push(
    setTimeout(refresh, FIRST_REFRESH_MS),
    setInterval(refresh, REFRESH_EVERY_MS),
    setInterval(() => attempt('tick:', check), TICK_MS),
  );
}

export function startDayCard(): void {
  const check = () => void checkDayCard();
  timers.push(setTimeout(check, FIRST_CARD_CHECK_MS), setInterval(check, CHECK_EVERY_MS));
}

export function stopGrow(): void {
  stopCounting?.();
  for (const timer of [...timers, momentCheck]) clearTimeout(timer);
  timers = [];
  momentCheck = undefined;
  resetSync();
  closeGrowFile();
  closeDayCard();
}
