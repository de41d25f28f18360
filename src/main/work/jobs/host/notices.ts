// Telling the person about a job: on the desktop, on their phone and in the log.
import { platform } from '../../../../platform/current.ts';
import { RUN_FAILURES } from '../../../../shared/agent/tasks/run-failures.ts';
import { hasEnded, type JobStatus } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders, type Sayable } from '../../../../shared/language/said.ts';
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import type { JobRecord } from '../record/model.ts';
import { type PhoneNotice, phoneNotices } from '../slots.ts';

const log = logger('jobs');

const TITLE_CHARS = 60;
const BODY_CHARS = 240;

const inWords = wordedBy({ ...RUN_FAILURES, 'Dorvane job': 'مهمة Dorvane' });

const openJobsPage = () => openDorvanePage('/jobs');

function kindForJob(status: JobStatus): PhoneNotice['kind'] {
  if (status === 'proved') return 'finished';
  return status === 'failed' || status === 'stopped' ? 'failed' : 'attention';
}

/** What the run of the last milestone said that it found. */
function resultOf({ job, facts }: JobRecord): string {
  const { id, title = '' } = (job.status === 'proved' && job.milestones.at(-1)) || {};
  const start = `${title}: `;
  const said = facts?.findLast(({ milestoneId, text }) => milestoneId === id && text.startsWith(start));
  return said?.text.slice(start.length) ?? '';
}

function showOnDesktop(record: JobRecord, text: Sayable): void {
  try {
    const { notifications } = platform();
    if (notifications.isSupported())
      notifications.show({
        title: cutWithEllipsis(record.job.sentence, TITLE_CHARS) || inWords('Dorvane job'),
        body: cutText(
          [resultOf(record), typeof text === 'string' ? text : inWords(text)].filter(Boolean).join('\n'),
          BODY_CHARS,
        ),
        onClick: openJobsPage,
      });
  } catch (error) {
    log.warn('could not show a notification:', error);
  }
}

/** An approval goes to the phone as a card of its own. */
export function notify(record: JobRecord, text: Sayable, about?: 'approval'): void {
  const { job } = record;
  // What a job needs is told in any case.
  if (getSettings().agentNotify || !hasEnded(job)) showOnDesktop(record, text);
  const line = fillPlaceholders(text);
  const kind = kindForJob(job.status);
  if (about !== 'approval')
    phoneNotices.current?.({ kind, sentence: job.sentence, text, voiceNote: kind !== 'attention' });
  log.info(`${job.id}: ${line}`);
}
