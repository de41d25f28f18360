// The Jobs page: everything that works for the person over time.
import { Flag } from 'lucide-react';
import { useState } from 'react';
import { asksBeforeSending } from '../../../shared/agent/safety/approval-levels.ts';
import { hasEnded, type JobView } from '../../../shared/jobs/views.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { FirstRows } from '../../kit/layout/first-rows.tsx';
import { Page, PageHeader, Section } from '../../kit/layout/page.tsx';
import { EmptyState, ErrorState, LoadingState, Notice } from '../../kit/status/states.tsx';
import { CodingJobsList } from '../coding/coding-jobs.tsx';
import { JobRow } from './job/job-row.tsx';
import styles from './jobs.module.css';
import { JOBS_PAGE_PANELS } from './panels.ts';
import { AutomationSections } from './sections/automations.tsx';
import { JobComposer } from './sections/composer.tsx';
import { RunningNowSection } from './sections/running-now.tsx';
import { ScheduledTasksSection } from './sections/scheduled.tsx';
import { WatchLine } from './sections/watch-line.tsx';

const LOAD_FAILED = phrase('Could not load jobs. Try again.');
const START_FAILED = phrase('Could not start this job. Try again.');

const ABOUT = phrase(
  'Work that takes more than one sitting. Each job is split into milestones, and Dorvane checks what it can of each before it counts.',
);
const ASKS_FIRST = phrase(
  'It waits without spending anything, and asks before anything it cannot take back.',
);
const ASKS_TO_PAY = phrase(
  'It waits without spending anything, and asks before it pays for or deletes anything.',
);

function logged<T>(read: Promise<T>): Promise<T> {
  read.catch((error: unknown) => console.warn('[jobs] could not load the Jobs page:', error));
  return read;
}

function JobList(props: { jobs: JobView[] | undefined; error: string | undefined; reload: () => void }) {
  const { jobs, error, reload } = props;
  const t = useTranslate();
  if (error && !jobs?.length) return <ErrorState title={t(error)} onRetry={reload} />;
  if (!jobs) return <LoadingState label={t('Reading your jobs…')} rows={2} />;
  if (jobs.length === 0) {
    const title = t('No jobs. Give it something you would otherwise hand to a person and check on tomorrow.');
    return <EmptyState icon={Flag} title={title} />;
  }
  // However long ago they began, those that have not ended are drawn.
  const open = jobs.filter((job) => !hasEnded(job));
  return (
    <>
      <FirstRows items={[...open, ...jobs.filter(hasEnded)]} reach={open.length - 1}>
        {(rows) => (
          <ul className={styles.jobs}>
            {jobs
              .filter((job) => rows.includes(job))
              .map((job) => (
                <JobRow key={job.id} job={job} onChanged={reload} />
              ))}
          </ul>
        )}
      </FirstRows>
      {error && (
        <Notice
          action={
            <Button size="sm" onClick={reload}>
              {t('Try again')}
            </Button>
          }
        >
          {t(error)}
        </Notice>
      )}
    </>
  );
}

export function JobsPage() {
  const t = useTranslate();
  const jobs = useBridgeData(() => logged(dorvane.jobs.list()), { follow: dorvane.jobs.onChanged });
  const automations = useBridgeData(() => logged(dorvane.jobs.automations()), {
    follow: dorvane.jobs.onAutomations,
  });
  const watch = useBridgeData(() => logged(dorvane.jobs.watchState()));
  const asks = asksBeforeSending(useSettings().settings) ? ASKS_FIRST : ASKS_TO_PAY;
  const [startFailed, setStartFailed] = useState(false);
  const { LearnMyJobPanel } = JOBS_PAGE_PANELS;

  const reads = [jobs, automations, watch];
  const loadError = reads.some(({ error }) => error !== undefined) ? LOAD_FAILED : undefined;
  function reload() {
    setStartFailed(false);
    for (const read of reads) read.reload();
  }

  return (
    <Page>
      <PageHeader title="Jobs" lede={`${t(ABOUT)} ${t(asks)}`} />
      {LearnMyJobPanel && <LearnMyJobPanel />}
      <JobComposer onStarted={reload} onFailed={() => setStartFailed(true)} />
      <CodingJobsList />
      <RunningNowSection />
      <ScheduledTasksSection />
      <AutomationSections
        automations={automations.data ?? []}
        onListed={automations.set}
        onAccepted={reload}
      />
      <Section title={t('Your jobs')}>
        <JobList jobs={jobs.data} error={startFailed ? START_FAILED : loadError} reload={reload} />
        {watch.data && <WatchLine watch={watch.data} />}
      </Section>
    </Page>
  );
}
