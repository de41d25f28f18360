// What a launch was made for. Every later one exits at once and hands its command line to this instance.
import { platform } from '../../../platform/current.ts';
import { readAuthUrl } from '../../core/account/sign-in/rules.ts';
import { handleAuthCode } from '../../core/account/sign-in/watch.ts';
import { keyboardHook, reminderToasts, type ReminderActivation } from '../../core/lifecycle/slots.ts';
import { logger } from '../../core/log/logger.ts';
import { UnreadableNow } from '../../core/store/atomic-file.ts';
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

function toastButtonIn(args: readonly string[]): ReminderActivation | null | undefined {
  return args.map((arg) => reminderToasts.current?.parseActivation(arg)).find(Boolean);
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
    if (error instanceof UnreadableNow) throw error;
    log.error(`could not act on ${action}:`, error);
  }
}

/** Windows keeps a toast when the program has ended, and its button may be what started this launch. */
export function answerLaunchToast(): void {
  const activation = toastButtonIn(platform().app.args);
  if (activation) handleReminderActivation(activation);
}

export async function handleSecondLaunch(args: readonly string[]): Promise<void> {
  const code = signInCodeIn(args);
  if (code) return handleAuthCode(code);

  const activation = toastButtonIn(args);
  if (activation) return handleReminderActivation(activation);

  if (keyboardHook.current?.isDown()) {
    logger('hotkey').warn('relaunched while the keyboard hook was down — putting it back now');
    keyboardHook.current.restartNow();
  }
  createMainWindow();
}
