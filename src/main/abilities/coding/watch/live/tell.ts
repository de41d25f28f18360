// Tells the person of a job, once for each question and verdict: on the desktop, and on the phone.
import { platform } from '../../../../../platform/current.ts';
import type { JobWatchView } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { cutText } from '../../../../../shared/text/cut.ts';
import { logger } from '../../../../core/log/logger.ts';
import { getSettings } from '../../../../core/store/settings.ts';
import { openDorvanePage } from '../../../../core/windows/main-window.ts';
import { showProcess } from '../../jobs/coding-jobs.ts';
import { getProcess, isLive } from '../../records/processes.ts';
import { noticeText, type NoticeKind } from '../notices/texts.ts';
import { jobPhone } from '../slots.ts';
import { telegramNotice } from './phone.ts';
import { watcher } from './watcher.ts';

const log = logger('jobwatch');

const MAX_TOLD = 400;
const TITLE_CHARS = 120;
const BODY_CHARS = 240;

const told = new Set<string>();

export function forgetTold(): void {
  told.clear();
}

/** False when it had been told before. */
function tellOnce(key: string): boolean {
  if (told.has(key)) return false;
  told.add(key);
  const [oldest] = told;
  if (told.size > MAX_TOLD && oldest) told.delete(oldest);
  return true;
}

async function openJob(kind: NoticeKind, id: string): Promise<void> {
  const job = getProcess(id);
  const wantsTerminal = (kind === 'needs-input' || kind === 'stuck') && job?.visible && isLive(job);
  if (wantsTerminal && (await showProcess(id)).ok) return;
  openDorvanePage('/jobs');
}

function desktopNotice(kind: NoticeKind, view: JobWatchView): boolean {
  const { notifications } = platform();
  const { agentNotify, uiLanguage } = getSettings();
  if (!agentNotify || !notifications.isSupported()) return false;
  try {
    const { title, body } = noticeText(kind, view, uiLanguage === 'ar');
    notifications.show({
      title: cutText(title, TITLE_CHARS),
      body: cutText(body, BODY_CHARS),
      silent: false,
      onClick: () => void openJob(kind, view.id),
    });
    return true;
  } catch (error) {
    log.warn('could not show a notification:', errorMessage(error));
    return false;
  }
}

/** `continuing`: the work is about to be checked and carried on. */
export function tell(kind: NoticeKind, view: JobWatchView, { continuing = false } = {}): void {
  const { id, verdict } = view;
  const subject = kind === 'needs-input' ? watcher()?.question(id)?.number : verdict;
  if (!tellOnce(`${id}:${kind}:${subject ?? ''}`)) return;
  const onDesktop = desktopNotice(kind, view);
  const onPhone = jobPhone.current?.telegramReady() === true;
  if (onPhone)
    telegramNotice(kind, view, continuing).catch((error: unknown) =>
      log.warn('could not tell the phone:', errorMessage(error)),
    );
  log.info(
    `${id}: told ${kind}${onDesktop ? ' (desktop)' : ''}${onPhone ? ' (Telegram, by its setting)' : ''}`,
  );
}
