// The latest runs that belonged to a routine.
import { X } from 'lucide-react';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { inOneLine, markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { RunQuestionAnswers } from '../../kit/controls/ready-answers.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { shortDuration } from '../../kit/language/time-texts.ts';
import { Words } from '../../kit/language/words.tsx';
import { List } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { LocalTime } from './local-time.tsx';
import styles from './scheduled.module.css';

const RUNS_SHOWN = 15;

function RecentRun({ run }: { run: RunRow }) {
  const t = useTranslate();
  const { ok, task, startedAt, ms } = run;
  const result = runAnswer(run, t);
  return (
    <li className={styles.run}>
      <span
        className={styles.verdict}
        data-failed={!ok}
        role="img"
        aria-label={ok ? t('Done') : t("Didn't finish")}
      >
        {ok ? <CheckMark /> : <X size={16} aria-hidden />}
      </span>
      <div className={styles.runLine}>
        <span className={styles.asked}>
          <Words as="strong" className={styles.task} title={task} text={task} />
          <CopyButton text={task} label="Copy what you asked" reveal />
        </span>
        <span className={styles.when}>
          <LocalTime at={startedAt} />
          {ms >= SECOND_MS && (
            <>
              {' · '}
              <bdi>{shortDuration(ms, t)}</bdi>
            </>
          )}
        </span>
      </div>
      <div className={styles.answer}>
        <Words as="p" className={styles.line} data-failed={!ok} text={inOneLine(result)} />
        <CopyButton text={markdownToPlain(result)} label="Copy the answer" />
      </div>
      <RunQuestionAnswers run={run} size="sm" />
    </li>
  );
}

/** `origins` are the conversations in which the routines were set up. They ran nothing. */
export function RecentRuns({ runs, origins }: { runs: RunRow[]; origins: readonly string[] }) {
  const t = useTranslate();
  const shown = runs.filter(({ id, taskId }) => taskId && !origins.includes(id)).slice(0, RUNS_SHOWN);
  if (shown.length === 0) return <Muted>{t('No scheduled task has run yet.')}</Muted>;
  return (
    <List>
      {shown.map((run) => (
        <RecentRun key={run.id} run={run} />
      ))}
    </List>
  );
}
