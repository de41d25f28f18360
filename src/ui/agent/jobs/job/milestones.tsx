// A job's milestones and its conditions, each with a mark for how far it has come.
import { Check, Circle, CircleAlert, Clock, LoaderCircle, X, type LucideIcon } from 'lucide-react';
import { Fragment } from 'react';
import type { CriterionView, MilestoneStatus, MilestoneView } from '../../../../shared/jobs/views.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import styles from '../jobs.module.css';

/** The names are for screen readers. */
const MARKS: Record<MilestoneStatus, { icon: LucideIcon; name: string }> = {
  todo: { icon: Circle, name: phrase('Not done yet') },
  working: { icon: LoaderCircle, name: phrase('Under way') },
  waiting: { icon: Clock, name: phrase('Waiting for something to happen') },
  'needs-you': { icon: CircleAlert, name: phrase('Needs your answer') },
  proved: { icon: Check, name: phrase('Proved') },
  failed: { icon: X, name: phrase('Not proved') },
};

function JobStatusIcon({ status, size = 15 }: { status: MilestoneStatus; size?: number }) {
  const t = useTranslate();
  const { icon: Icon, name } = MARKS[status];
  return <Icon size={size} role="img" aria-label={t(name)} className={styles.mark} data-status={status} />;
}

function extrasOf({ waitingOn, failures, status }: MilestoneView, t: Translate): string {
  const waiting = waitingOn && t('waiting on {trigger}', { trigger: waitingOn });
  const failed = failures === 1 ? t('1 failed attempt') : t('{n} failed attempts', { n: failures });
  return [waiting, failures > 0 && status !== 'proved' && failed]
    .filter(Boolean)
    .map((extra) => ` — ${extra}`)
    .join('');
}

export function MilestoneList({ milestones }: { milestones: MilestoneView[] }) {
  const t = useTranslate();
  return (
    <ol className={styles.milestones}>
      {milestones.map((milestone, index) => (
        <li key={milestone.id}>
          <JobStatusIcon status={milestone.status} />
          <Words
            className={classNames(milestone.status === 'proved' && styles.muted)}
            text={`${index + 1}. ${milestone.title}`}
          >
            <span className={styles.muted}>{extrasOf(milestone, t)}</span>
          </Words>
        </li>
      ))}
    </ol>
  );
}

export function JobCriteria({ criteria }: { criteria: CriterionView[] }) {
  const t = useTranslate();
  if (criteria.length === 0) return null;
  return (
    <p className={classNames(styles.small, styles.criteria)}>
      {t('Done when:')}{' '}
      {criteria.map(({ id, text, status }, index) => (
        <Fragment key={id}>
          {index > 0 && ' · '}
          <JobStatusIcon status={status === 'met' ? 'proved' : 'todo'} size={12} /> <Words text={text} />
        </Fragment>
      ))}
    </p>
  );
}
