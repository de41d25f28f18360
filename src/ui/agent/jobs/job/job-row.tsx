// One long job: where it stands, what it has used, and the ways to steer it.
import { Clock } from 'lucide-react';
import type { HandoffWait } from '../../../../shared/agent/run.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { budgetUsedLine } from '../../../../shared/jobs/budget.ts';
import { hasEnded, hasWorkLeft, type JobStatus, type JobView } from '../../../../shared/jobs/views.ts';
import { etaLine } from '../../../../shared/jobs/wait-estimate.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { useNow } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import styles from '../jobs.module.css';
import { JobCriteria, MilestoneList } from './milestones.tsx';
import { JobQuestions } from './questions.tsx';

const jobStatusLabels: Record<JobStatus, string> = {
  working: phrase('Working'),
  waiting: phrase('Waiting'),
  'needs-you': phrase('Needs you'),
  paused: phrase('Paused'),
  proved: phrase('Proved'),
  failed: phrase('Not proved'),
  stopped: phrase('Stopped'),
};

/** The others keep the chip's faint outline. */
const jobStatusClass: Partial<Record<JobStatus, string>> = {
  working: styles.working,
  'needs-you': styles.needsYou,
  proved: styles.proved,
  failed: styles.failed,
};

interface JobProps {
  job: JobView;
  onChanged: () => void;
}

function WaitEstimate({ wait }: { wait: HandoffWait }) {
  const t = useTranslate();
  const now = useNow(MINUTE_MS);
  return (
    <p className={classNames(styles.small, styles.withIcon)}>
      <Clock size={13} aria-hidden />
      {t(etaLine(wait, now))}
    </p>
  );
}

function JobButtons({ job, onChanged }: JobProps) {
  const t = useTranslate();
  const canKeepGoing = (job.status === 'paused' || hasEnded(job)) && hasWorkLeft(job);
  const { ask, confirmation } = useConfirmation();
  const remove = () => void dorvane.jobs.delete(job.id).then(onChanged);
  return (
    <Row className={styles.buttons}>
      {canKeepGoing && (
        <Button size="sm" onClick={() => void dorvane.jobs.resume(job.id).then(onChanged)}>
          {t('Keep going')}
        </Button>
      )}
      {!hasEnded(job) && (
        <Button size="sm" onClick={() => void dorvane.jobs.stop(job.id).then(onChanged)}>
          {t('Stop')}
        </Button>
      )}
      <Button
        size="sm"
        variant="ghost"
        onClick={() =>
          ask(t('Delete this job? It stops and is removed from your list.'), t('Delete'), remove)
        }
      >
        {t('Delete')}
      </Button>
      {confirmation}
    </Row>
  );
}

function budgetLine(job: JobView, t: Translate): string {
  const { resumes: n, status } = job;
  const budget = budgetUsedLine(job);
  const line = status === 'proved' ? t('Used {budget}', { budget }) : t('Budget: {budget}', { budget });
  if (n === 0) return line;
  const resumed =
    n === 1
      ? t('picked back up 1 time after Dorvane closed')
      : t('picked back up {n} times after Dorvane closed', { n });
  return `${line} · ${resumed}`;
}

export function JobRow({ job, onChanged }: JobProps) {
  const t = useTranslate();
  const { sentence, status, statusLine, wait } = job;
  const shownLine = t(statusLine);
  return (
    <li>
      <Card className={styles.job}>
        <div className={styles.head}>
          <Stack gap={2} className={styles.headTexts}>
            <div className={styles.line}>
              <Words as="h3" className={styles.sentence} text={sentence} />
              <CopyButton text={sentence} label="Copy what you asked" reveal />
            </div>
            <div className={styles.line}>
              <p className={styles.statusLine}>
                <Badge className={classNames(styles.chip, jobStatusClass[status])}>
                  {t(jobStatusLabels[status])}
                </Badge>{' '}
                <bdi>{shownLine}</bdi>
              </p>
              <CopyButton text={shownLine} label="Copy the result" reveal />
            </div>
            {wait && <WaitEstimate wait={wait} />}
          </Stack>
          <JobButtons job={job} onChanged={onChanged} />
        </div>
        <MilestoneList milestones={job.milestones} />
        <Stack gap={1}>
          <JobCriteria criteria={job.criteria} />
          <p className={styles.small}>
            <bdi>{budgetLine(job, t)}</bdi>
          </p>
        </Stack>
        <JobQuestions
          questions={job.questions}
          onAnswer={(questionId, answer) =>
            void dorvane.jobs.answer(job.id, questionId, answer).then(onChanged)
          }
        />
      </Card>
    </li>
  );
}
