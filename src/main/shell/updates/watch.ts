// When the feed is checked, and the timers that apply an update while the user is away and keep the lock current.
import { platform } from '../../../platform/current.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { selfUpdates } from '../../core/machine/store-package.ts';
import { UpdateChecker } from './check.ts';
import { feedFolder } from './feed.ts';
import { applyWhenIdle } from './install/unattended.ts';
import { publish, reconsiderLock, updateState } from './state.ts';
import { belowMinimum } from './versions.ts';

const log = logger('update');

const FIRST_CHECK_MS = 6 * SECOND_MS;
const FOLDER_CHECK_MS = 5 * MINUTE_MS;
const FEED_CHECK_MS = 30 * MINUTE_MS;
/** The network needs a moment to come back after sleep. */
const CHECK_AFTER_RESUME_MS = 15 * SECOND_MS;
const IDLE_CHECK_MS = MINUTE_MS;
const LOCK_CHECK_MS = 30 * SECOND_MS;

let watch: { checker: UpdateChecker; timers: Timer[]; unsubscribe: Unsubscribe } | undefined;

/** Does nothing until the watch has started. Never rejects. */
export async function checkForUpdateNow(): Promise<void> {
  await watch?.checker.check().catch((error: unknown) => log.error('the check failed:', error));
}

export function lastUpdateCheck(): number | null {
  return watch?.checker.lastCheckedAt ?? null;
}

export function startUpdateWatch(): void {
  if (watch) return;
  if (!selfUpdates()) return log.info('installed from the Microsoft Store; the Store keeps it up to date');
  const check = () => void checkForUpdateNow();
  const timers = [
    setTimeout(check, FIRST_CHECK_MS),
    setInterval(check, feedFolder() ? FOLDER_CHECK_MS : FEED_CHECK_MS),
    setInterval(() => void applyWhenIdle(), IDLE_CHECK_MS),
    setInterval(reconsiderLock, LOCK_CHECK_MS),
  ];
  const unsubscribe = platform().power.on('resume', () =>
    timers.push(setTimeout(check, CHECK_AFTER_RESUME_MS)),
  );
  watch = { checker: new UpdateChecker(), timers, unsubscribe };
}

export function stopUpdateWatch(): void {
  for (const timer of watch?.timers ?? []) clearTimeout(timer);
  watch?.unsubscribe();
  watch = undefined;
}

/** The server has named the oldest version that it still serves. */
export function noteAppMinimum(minimum: string): void {
  const running = platform().app.version;
  const tooOld = belowMinimum(running, minimum) ? minimum : null;
  if (tooOld === updateState().tooOld) return;
  if (tooOld) {
    log.warn(`this is ${running} and Dorvane's server now needs ${tooOld} or newer — asking for the update`);
    void checkForUpdateNow();
  }
  publish({ tooOld });
}
