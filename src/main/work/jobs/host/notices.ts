// Telling the person about a job: on the desktop, on their phone and in the log.
import { platform } from '../../../../platform/current.ts';
import type { JobStatus } from '../../../../shared/jobs/views.ts';
import { ARABIC_JOB_LINES } from '../../../../shared/jobs/status-lines.ts';
import { said, takenApartBy } from '../../../../shared/language/whole-sentences.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import type { JobRecord } from '../record/model.ts';
import { type PhoneNotice, phoneNotices } from '../slots.ts';

const log = logger('jobs');

const BODY_CHARS = 240;
const ABOUT_APPROVALS = /^Ready to |actions ready/i;

const ARABIC = {
  ...ARABIC_JOB_LINES,
  'Dorvane job': 'مهمة Dorvane',
  '{count} actions ready — review': 'إجراءات تنتظر مراجعتك: {count}',
  'Ready to {action} — review': 'ينتظر مراجعتك: {action}',
};

const inWords = wordedBy(ARABIC);
const takeApart = takenApartBy(ARABIC);

const openJobsPage = () => openDorvanePage('/jobs');

function kindForJob(status: JobStatus, text: string): PhoneNotice['kind'] | 'approval' {
  if (status === 'proved') return 'finished';
  if (status === 'failed' || status === 'stopped') return 'failed';
  return ABOUT_APPROVALS.test(text) ? 'approval' : 'attention';
}

function showOnDesktop(text: string): void {
  try {
    const { notifications } = platform();
    if (notifications.isSupported())
      notifications.show({
        title: inWords('Dorvane job'),
        body: cutText(inWords(said(...takeApart(text))), BODY_CHARS),
        onClick: openJobsPage,
      });
  } catch (error) {
    log.warn('could not show a notification:', error);
  }
}

export function notify({ job }: JobRecord, text: string): void {
  showOnDesktop(text);
  const kind = kindForJob(job.status, text);
  if (kind !== 'approval')
    phoneNotices.current?.({ kind, sentence: job.sentence, text, voiceNote: kind !== 'attention' });
  log.info(`${job.id}: ${text}`);
}
