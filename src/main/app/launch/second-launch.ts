// Every later launch exits at once and hands its command line to this instance, which acts on it here.
import { platform } from '../../../platform/current.ts';
import { readAuthUrl } from '../../core/account/sign-in/rules.ts';
import { handleAuthCode } from '../../core/account/sign-in/watch.ts';
import { keyboardHook, reminderToasts, type ReminderActivation } from '../../core/lifecycle/slots.ts';
import { logger } from '../../core/log/logger.ts';
import { createMainWindow } from '../../core/windows/main-window.ts';

const SNOOZE_MINUTES = 10;

function signInCodeIn(args: readonly string[]): string | null | undefined {
  return args.map(readAuthUrl).find(Boolean);
}

/** The browser's callback may be what started the program. */
export async function redeemLaunchSignIn(): Promise<void> {
  const code = signInCodeIn(platform().app.args);
  if (code) await handleAuthCode(code);
}

function handleReminderActivation({ id, action }: ReminderActivation): void {
  const log = logger('reminders');
  try {
    if (action === 'done') {
      reminderToasts.current?.markDone(id);
      log.info(`${id} marked done from the toast`);
    } else if (action === 'snooze') {
      reminderToasts.current?.snoozeReminder(id, SNOOZE_MINUTES);
      log.info(`${id} snoozed ${SNOOZE_MINUTES}m from the toast`);
    } else {
      createMainWindow('/notes');
    }
  } catch (error) {
    log.error(`could not act on ${action}:`, error);
  }
}

export async function handleSecondLaunch(args: readonly string[]): Promise<void> {
  const code = signInCodeIn(args);
  if (code) return handleAuthCode(code);

  const activation = args.map((arg) => reminderToasts.current?.parseActivation(arg)).find(Boolean);
  if (activation) return handleReminderActivation(activation);

  if (keyboardHook.current?.isDown()) {
    logger('hotkey').warn('relaunched while the keyboard hook was down — putting it back now');
    keyboardHook.current.restartNow();
  }
  createMainWindow();
}
