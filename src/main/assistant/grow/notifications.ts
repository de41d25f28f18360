// The few system notifications a day: a missed-you note, a streak reminder, or a tip.
import { platform } from '../../../platform/current.ts';
import {
  chooseNotification,
  mayNotify,
  type NotificationChoice,
} from '../../../shared/grow/notification-rules.ts';
import type { Tip } from '../../../shared/grow/tips/catalogue.ts';
import {
  missedYouText,
  streakReminderText,
  type NoticeText,
} from '../../../shared/grow/tips/notice-texts.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { isAttending } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { getSettings } from '../../core/store/settings.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { openDorvanePage } from '../../core/windows/main-window.ts';
import { wasDayCardShown } from './day-card/service.ts';
import { growFile, saveGrowFile } from './grow-file.ts';
import { progressView } from './progress.ts';
import { markTipSeen, nextTip, tipOfDay, wordTip } from './tip-of-day.ts';

const log = logger('grow');

const LOGGED_TITLE_CHARS = 60;
const LOGGED_REASON_CHARS = 160;

const openProgress = () => openDorvanePage('/progress');

function show({ title, body }: NoticeText, onClick: () => void): boolean {
  const { notifications } = platform();
  const onFailed = (reason: string) =>
    log.warn(`Windows did not show the notification: ${reason.slice(0, LOGGED_REASON_CHARS)}`);
  try {
    if (!notifications.isSupported()) return false;
    notifications.show({ title, body, silent: false, isPassing: true, onClick, onFailed });
    log.info(`notification shown: ${JSON.stringify(title.slice(0, LOGGED_TITLE_CHARS))}`);
    return true;
  } catch (error) {
    log.warn('could not show a notification:', error);
    return false;
  }
}

/**
 * Every tip goes out once at most, and none that stood on Home today. A second one on a day comes only to those who asked for
 * several notifications.
 */
function tipToSend(today: string): Tip | null {
  const { cardDismissedDay, prefs } = growFile();
  const tip = tipOfDay(today);
  if (tip && !growFile().current?.notified && !wasDayCardShown(today)) return tip;
  return prefs.perDay > 1 && cardDismissedDay !== today ? nextTip(today) : null;
}

function sendTip(tip: Tip): boolean {
  const isShown = show(wordTip(tip), () => {
    markTipSeen(tip.id);
    noteUse('tip', `opened:${tip.id}`);
    openDorvanePage(`/${tip.route}`);
  });
  if (!isShown) return false;
  const { current } = growFile();
  if (current?.id === tip.id) current.notified = true;
  noteUse('tip', `notified:${tip.id}`);
  return true;
}

function send(choice: NotificationChoice, today: string, tip: Tip | null): boolean {
  const language = uiLanguageOf(getSettings());
  if (choice.kind === 'missed') {
    if (!show(missedYouText(choice.key, choice.days, language), openProgress)) return false;
    growFile().missedShown.push(choice.key);
    noteUse('habit', `missed:${choice.key.split(':')[0]}`);
    return true;
  }
  if (choice.kind === 'streak') {
    if (!show(streakReminderText(choice.days, language), openProgress)) return false;
    growFile().streakRemindedDay = today;
    noteUse('habit', 'streak_reminder');
    return true;
  }
  return tip !== null && sendTip(tip);
}

/** Milestones are not offered: they are celebrated on the Progress page, and would use up the day's notification. */
export function checkNotifications(launchedAt: number, now = Date.now()): void {
  const { prefs, shown, streakRemindedDay, missedShown } = growFile();
  const moment = { prefs, shown, now, hour: new Date(now).getHours(), launchedAt, busy: isAttending() };
  const isWelcomed = getSettings().onboarding.done !== false;
  // What they invite to would not count in incognito.
  if (!isWelcomed || isIncognito() || !mayNotify(moment)) return;
  const { streak } = progressView(now);
  const { today } = streak;
  const tip = tipToSend(today);
  const choice = chooseNotification({
    ...moment,
    today,
    streak,
    streakRemindedDay,
    missedShown,
    tip: tip?.id,
  });
  if (!choice || !send(choice, today, tip)) return;
  shown.push(now);
  saveGrowFile();
}
