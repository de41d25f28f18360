// The coding jobs that Dorvane watches, on the Jobs page.
import { Square, SquareTerminal } from 'lucide-react';
import { useState } from 'react';
import { type JobWatchView, phaseWord } from '../../../shared/agent/tasks/coding-watch.ts';
import { agoLabel } from '../../../shared/agent/views/session-labels.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useNow } from '../../kit/data/use-timers.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted, Section } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import styles from './coding-jobs.module.css';
import { JobQuestionBox } from './job-question.tsx';

const MAX_SHOWN = 12;
const REFRESH_MS = 30 * SECOND_MS;

const SENT = phrase('Sent. It is carrying on.');
const TYPED = phrase('Typed into its terminal.');
const NOT_PASSED_ON = phrase("Couldn't pass that on — answer it in the terminal.");

interface JobProps {
  job: JobWatchView;
  now: number;
  onChanged: () => void;
}

function JobHead({ job }: Pick<JobProps, 'job'>) {
  const t = useTranslate();
  const { id, label, folder, phase, verdict, round, maxRounds, reattached } = job;
  const asks = phase === 'needs-input' || phase === 'needs-you';
  return (
    <Row className={styles.head}>
      <Words as="strong" text={`${label} · ${folder}`} />
      <Badge className={styles.outlined}>{id}</Badge>
      <Badge className={styles.phase} data-state={asks ? 'asks' : (verdict ?? undefined)}>
        {t(phaseWord(phase, verdict))}
      </Badge>
      {round > 0 && <Muted>{t('Follow-up {n} of {max}', { n: round, max: maxRounds })}</Muted>}
      {reattached && <Muted>{t('Picked up again after a restart')}</Muted>}
    </Row>
  );
}

function JobTimes({ job, now }: Pick<JobProps, 'job' | 'now'>) {
  const t = useTranslate();
  const { live, endedAt, lastOutputAt, reasons } = job;
  const ended = endedAt === null ? [] : [t('Ended {when}', { when: agoLabel(endedAt, now) })];
  const time = live ? [t('Last output {when}', { when: agoLabel(lastOutputAt, now) })] : ended;
  const line = [...time, ...reasons.map((reason) => t(reason))].join(' · ');
  return line ? <Words as={Muted} text={line} /> : null;
}

function CodingJobRow({ job, now, onChanged }: JobProps) {
  const t = useTranslate();
  const [feedback, setFeedback] = useState('');
  const { id, phase, question, visible, live } = job;
  async function answer(text: string) {
    const { ok, how } = await dorvane.agent.codingJobs.answer(id, text);
    setFeedback(ok ? (how === 'resumed' ? SENT : TYPED) : NOT_PASSED_ON);
    onChanged();
  }
  return (
    <li>
      <Card className={styles.job}>
        <JobHead job={job} />
        <JobTimes job={job} now={now} />
        {phase === 'needs-input' && question && (
          <JobQuestionBox question={question} onAnswer={(text) => void answer(text).catch(() => {})} />
        )}
        {feedback && <Muted role="status">{t(feedback)}</Muted>}
        {(visible || live) && (
          <Row>
            {visible && (
              <Button size="sm" icon={SquareTerminal} onClick={() => void dorvane.agent.showTerminal(id)}>
                {t('Show terminal')}
              </Button>
            )}
            {live && (
              <Button
                size="sm"
                variant="ghost"
                icon={Square}
                onClick={() => void dorvane.agent.stopTerminal(id).then(onChanged)}
              >
                {t('Stop')}
              </Button>
            )}
          </Row>
        )}
      </Card>
    </li>
  );
}

export function CodingJobsList() {
  const t = useTranslate();
  const now = useNow(REFRESH_MS);
  const { data, error, reload } = useBridgeData(() => dorvane.agent.codingJobs.list(), {
    reloadOn: dorvane.agent.codingJobs.onEvent,
    everyMs: REFRESH_MS,
    area: 'jobs',
  });
  if (error !== undefined || !data?.length) return null;
  return (
    <Section
      title={t('Coding jobs')}
      description={t(
        'Dorvane listens to each one until it ends, tells you when it finishes or asks something, and checks the work.',
      )}
    >
      <ul className={styles.jobs}>
        {data.slice(0, MAX_SHOWN).map((job) => (
          <CodingJobRow key={job.id} job={job} now={now} onChanged={reload} />
        ))}
      </ul>
    </Section>
  );
}
