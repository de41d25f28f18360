// Shows a reminder that is due: on Windows as a toast with buttons, elsewhere as a plain notification.
import { platform } from '../../../../platform/current.ts';
import type { Notice } from '../../../../platform/notifications.ts';
import { combinedUndo, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { shortDue } from '../../../../shared/notes/due-text.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { shortenLine } from '../../../../shared/text/cut.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import { TOAST_SNOOZE_MINUTES } from '../store/reminders.ts';
import { activationUrl, isRoutableId } from './activation.ts';
import { holdNotice } from './open-notices.ts';

const log = logger('reminders');

const TITLE = 'Reminder';
const TOAST_CHARS = 240;
const PLAIN_CHARS = 220;
/** After a long absence there may be a hundred. */
const MOST_AT_ONCE = 5;
/** In the place of a reminder's id. */
const MANY = 'many';

const inWords = wordedBy({
  [TITLE]: 'تذكير',
  'Reminder from {time}': 'تذكير كان موعده {time}',
  Done: 'تم',
  'Snooze {minutes} min': 'تأجيل {minutes} دقائق',
  'Open note': 'فتح الملاحظة',
  '{count} reminders': 'التذكيرات: {count}',
  'Something you asked to be reminded about': 'شيء طلبت التذكير به',
});

export interface ShownReminder {
  id: string;
  text: string;
  noteId?: string;
  /** When it should have come, had the computer not slept. */
  wasDueAt?: number;
  sound: boolean;
}

function titleOf({ wasDueAt }: ShownReminder): string {
  return wasDueAt === undefined
    ? inWords(TITLE)
    : inWords('Reminder from {time}', {
        time: shortDue(wasDueAt, Date.now(), uiLanguageOf(getSettings())),
      });
}

function element(name: string, attributes: Record<string, string>, content?: string): string {
  const given = Object.entries(attributes).map(([key, value]) => ` ${key}="${escapeXml(value)}"`);
  const tag = name + given.join('');
  return content === undefined ? `<${tag}/>` : `<${tag}>${content}</${name}>`;
}

function buildToastXml(reminder: ShownReminder): string | null {
  const { id, text, noteId, sound } = reminder;
  if (!isRoutableId(id)) return null;
  const button = (content: string, action: 'done' | 'snooze' | 'open') =>
    element('action', {
      content,
      activationType: 'protocol',
      arguments: activationUrl(id, action),
    });
  const buttons = [
    button(inWords('Done'), 'done'),
    button(inWords('Snooze {minutes} min', { minutes: TOAST_SNOOZE_MINUTES }), 'snooze'),
  ];
  if (noteId) buttons.push(button(inWords('Open note'), 'open'));
  const title = titleOf(reminder);
  const lines = [title, shortenLine(text, TOAST_CHARS) || title].map((line) =>
    element('text', {}, escapeXml(line)),
  );
  const audio: Record<string, string> = sound
    ? { src: 'ms-winsoundevent:Notification.Reminder', loop: 'false' }
    : { silent: 'true' };
  const parts = [
    element('visual', {}, element('binding', { template: 'ToastGeneric' }, lines.join(''))),
    element('audio', audio),
    element('actions', {}, buttons.join('')),
  ];
  const launch = activationUrl(id, 'open');
  return element('toast', { activationType: 'protocol', launch, scenario: 'reminder' }, parts.join(''));
}

/** Never throws: the reminder counts as shown already. */
export function showReminderToast(reminder: ShownReminder): 'toast' | 'plain' | 'none' {
  const { notifications } = platform();
  const notice: Notice = {
    title: titleOf(reminder),
    body: shortenLine(reminder.text, PLAIN_CHARS) || inWords('Something you asked to be reminded about'),
    silent: !reminder.sound,
    staysUntilAnswered: true,
    onClick: () => openDorvanePage('/notes'),
  };
  // Windows may refuse the first form after it has taken it.
  const undos: Unsubscribe[] = [];
  holdNotice(reminder.id, combinedUndo(undos));
  const showPlain = () => {
    try {
      undos.push(notifications.show(notice));
      return 'plain';
    } catch (error) {
      log.error('could not show any notification:', error);
      return 'none';
    }
  };
  const toastXml = isWindows() ? buildToastXml(reminder) : null;
  if (!toastXml) return showPlain();
  const onFailed = (reason: string) => {
    log.warn('Windows rejected the toast XML, falling back:', reason);
    showPlain();
  };
  try {
    undos.push(notifications.show({ ...notice, toastXml, onFailed }));
    return 'toast';
  } catch (error) {
    log.warn('could not show the actionable toast:', error);
    return showPlain();
  }
}

/** Many that are due together come as one notice, which opens the page that lists them. */
export function showReminders(reminders: readonly ShownReminder[]): void {
  if (reminders.length <= MOST_AT_ONCE) {
    for (const reminder of reminders) showReminderToast(reminder);
    return;
  }
  const notice: Notice = {
    title: inWords('{count} reminders', { count: reminders.length }),
    body: shortenLine(reminders.map(({ text }) => text).join(' · '), PLAIN_CHARS),
    silent: !reminders.some(({ sound }) => sound),
    staysUntilAnswered: true,
    onClick: () => openDorvanePage('/notes'),
  };
  try {
    // It takes the place of the last one.
    holdNotice(MANY, platform().notifications.show(notice));
  } catch (error) {
    log.error('could not show any notification:', error);
  }
}
