// Keeps a started hook alive. Windows removes a low-level hook without a word when its process stalls, and a hook
// can also fall silent by itself.
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS, SECOND_MS, sleep, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { elevatedWindowInFront } from '../../../core/win32/focus.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import { letGoUnheard } from '../dispatch/keyboard.ts';
import type { GlobalHook } from './library.ts';
import { liveness, repairStep, silenceStep } from './liveness.ts';
import { forgetMissedModifiers } from './missed-modifiers.ts';

const log = logger('hotkey');

const HOOK_CHECK_MS = 1000;
const HOOK_STALL_MS = 700;
/** A held key repeats several times in this. */
const HOOK_NEWS_MS = 250;
const HOOK_RETRY_MIN_MS = 1000;
const HOOK_RETRY_MAX_MS = 30_000;
const HOOK_GIVE_UP_MS = 5 * MINUTE_MS;

const inWords = wordedBy({
  'Dorvane may have lost the keyboard': 'ربما فقد Dorvane لوحة المفاتيح',
  'No keystroke has reached Dorvane since three attempts to reconnect. If a shortcut does nothing, restarting Dorvane will fix it.':
    'لم تصل إلى Dorvane أي ضغطة مفتاح منذ ثلاث محاولات لإعادة الاتصال. إذا لم يعمل اختصار، فإعادة تشغيل Dorvane تصلحه.',
});

function systemIdleSeconds(): number | null {
  return orElse(() => platform().power.idleSeconds(), null);
}

/** Lives for as long as the program wants a hook. */
export class HookWatchdog {
  hookRunning = true;
  /** Restarts for silence, since launch. */
  hookRepairs = 0;

  readonly #hook: GlobalHook;
  #timer: Timer | undefined;
  #stopFollowingUnlocks: Unsubscribe | undefined;
  #tickDueAt = 0;
  #listeningSince = Date.now();
  #hookRetryDelay = HOOK_RETRY_MIN_MS;
  #hookRetryAt = 0;
  #lastRepairAt = 0;
  #failedRepairs = 0;
  #hookGiveUpUntil = 0;
  #hookDeathReported = false;

  constructor(hook: GlobalHook) {
    this.#hook = hook;
    hook.onLost?.(() => (this.hookRunning = false));
  }

  watchForADeadHook(): void {
    this.stop();
    this.#tickDueAt = Date.now() + HOOK_CHECK_MS;
    this.#timer = setInterval(() => this.#tick(Date.now()), HOOK_CHECK_MS).unref();
    // Windows may have dropped the hook while the lock screen had the keyboard.
    if (isWindows())
      this.#stopFollowingUnlocks = platform().power.on('unlock-screen', () => this.#unlocked());
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
    this.#stopFollowingUnlocks?.();
  }

  /** Restarts at once, whatever the back-off says. */
  restartNow(): void {
    this.#hookRetryDelay = HOOK_RETRY_MIN_MS;
    this.#hookRetryAt = 0;
    this.#restartGlobalHook();
  }

  #unlocked(): void {
    this.#listeningSince = Date.now();
    this.restartNow();
  }

  #tick(now: number): void {
    const lateness = now - this.#tickDueAt;
    this.#tickDueAt = now + HOOK_CHECK_MS;
    if (!this.hookRunning) return this.#retryMissingHook(now);
    if (lateness < HOOK_STALL_MS) this.#checkSilence(now);
    else void this.#restartUnlessItHears(lateness);
  }

  /** A new start would lose keys, such as the repeats of a letter that is held to talk. */
  async #restartUnlessItHears(stalledMs: number): Promise<void> {
    // What came in during the stall proves nothing, and is reported first.
    await sleep(0);
    const lastEventAt = liveness.lastHookEventAt;
    await sleep(HOOK_NEWS_MS);
    if (!this.#timer || !this.hookRunning || liveness.lastHookEventAt > lastEventAt) return;
    log.warn(
      `this process was blocked for ${stalledMs}ms — Windows will have dropped the keyboard hook, putting it back`,
    );
    this.#restartGlobalHook();
  }

  #retryMissingHook(now: number): void {
    if (now < this.#hookRetryAt) return;
    log.warn(`no keyboard hook — trying to start one again (waited ${this.#hookRetryDelay}ms)`);
    this.#hookRetryDelay = Math.min(this.#hookRetryDelay * 2, HOOK_RETRY_MAX_MS);
    this.#hookRetryAt = now + this.#hookRetryDelay;
    this.#restartGlobalHook();
  }

  #checkSilence(now: number): void {
    // Elsewhere a hook tells when it is lost, and a film or a window that comes to the front counts as input too.
    if (!isWindows()) return;
    const lastEventAt = liveness.lastHookEventAt;
    if (lastEventAt > this.#lastRepairAt) {
      this.#failedRepairs = this.#hookGiveUpUntil = 0;
      this.#hookDeathReported = false;
    }
    const silence = silenceStep({
      hookRunning: this.hookRunning,
      lastEventAt,
      listeningSince: this.#listeningSince,
      systemIdleSeconds: systemIdleSeconds(),
      now,
    });
    if (!silence.repair) return;
    if (platform().power.isLocked()) this.#listeningSince = now;
    else void this.#repairUnlessDeaf(silence.reason, now);
  }

  /** Windows keeps what is typed into an elevated program from every hook that is not. */
  async #repairUnlessDeaf(reason: string, now: number): Promise<void> {
    const isDeaf = await elevatedWindowInFront();
    if (!this.#timer) return;
    if (isDeaf) this.#listeningSince = now;
    else this.#repair(reason, now);
  }

  #repair(reason: string, now: number): void {
    const { action, failedRepairs } = repairStep({
      lastEventAt: liveness.lastHookEventAt,
      lastRepairAt: this.#lastRepairAt,
      failedRepairs: this.#failedRepairs,
      giveUpUntil: this.#hookGiveUpUntil,
      now,
    });
    this.#failedRepairs = failedRepairs;
    if (action === 'give-up') this.#giveUp(now);
    if (action !== 'repair') return;
    this.hookRepairs++;
    log.warn(reason);
    this.#lastRepairAt = now;
    this.#restartGlobalHook();
  }

  #giveUp(now: number): void {
    this.#hookGiveUpUntil = now + HOOK_GIVE_UP_MS;
    log.error(
      `the keyboard hook has not come back after ${this.#failedRepairs} restarts — every shortcut in the app is dead and only restarting Dorvane will fix it. Not trying again for ${HOOK_GIVE_UP_MS / SECOND_MS}s.`,
    );
    this.#reportHookDeath();
  }

  #reportHookDeath(): void {
    if (this.#hookDeathReported) return;
    this.#hookDeathReported = true;
    try {
      platform().notifications.show({
        title: inWords('Dorvane may have lost the keyboard'),
        body: inWords(
          'No keystroke has reached Dorvane since three attempts to reconnect. If a shortcut does nothing, restarting Dorvane will fix it.',
        ),
        silent: false,
        onClick: () => openDorvanePage('/'),
      });
    } catch (error) {
      log.warn('could not show the dead-hook notification:', error);
    }
  }

  #restartGlobalHook(): void {
    forgetMissedModifiers();
    try {
      this.#hook.stop();
    } catch (error) {
      log.warn('could not stop the keyboard hook before re-arming it:', error);
    }
    try {
      const starting = Promise.resolve(this.#hook.start());
      this.hookRunning = true;
      starting.then(
        () => this.#noteStarted(),
        (error: unknown) => this.#noteFailedStart(error),
      );
    } catch (error) {
      this.#noteFailedStart(error);
    }
    void letGoUnheard(() => this.hookRunning);
  }

  #noteStarted(): void {
    this.#hookRetryDelay = HOOK_RETRY_MIN_MS;
    this.#hookRetryAt = 0;
    log.info('the keyboard hook is back');
  }

  #noteFailedStart(error: unknown): void {
    this.hookRunning = false;
    log.error('could not put the keyboard hook back:', error);
  }
}
