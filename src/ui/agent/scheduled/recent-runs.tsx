// The latest runs that belonged to a routine.
import { Minus, X } from 'lucide-react';
import { endedByPerson, isRoutineRun, type RunRow } from '../../../shared/agent/run-row.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { inOneLine, markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { RunQuestionAnswers } from '../../kit/controls/ready-answers.tsx';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { shortDuration } from '../../kit/language/time-texts.ts';
import { OneLine } from '../../kit/language/one-line.tsx';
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
  const endedAs = endedByPerson(run);
  const failed = !ok && !endedAs;
  const Mark = endedAs ? Minus : X;
  return (
    <li className={styles.run}>
      <span
        className={styles.verdict}
        data-failed={failed}
        data-ended={Boolean(endedAs)}
        role="img"
        aria-label={endedAs ? t(endedAs) : ok ? t('Done') : t("Didn't finish")}
        title={endedAs && t(endedAs)}
      >
        {ok ? <CheckMark /> : <Mark size={16} aria-hidden />}
      </span>
      <div className={styles.runLine}>
        <span className={styles.asked}>
          <OneLine as="strong" title={task} text={task} />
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
        <Words as="p" className={styles.line} data-failed={failed} text={inOneLine(result)} />
        <CopyButton text={markdownToPlain(result)} label="Copy the answer" />
      </div>
      <RunQuestionAnswers run={run} size="sm" />
    </li>
  );
}

export function RecentRuns({ runs }: { runs: RunRow[] }) {
  const t = useTranslate();
  const shown = runs.filter(isRoutineRun).slice(0, RUNS_SHOWN);
  const nothing = useEmptyText(phrase('Runs of scheduled tasks show here.'));
  if (shown.length === 0) return <Muted>{t(nothing)}</Muted>;
  return (
    <List>
      {shown.map((run) => (
        <RecentRun key={run.id} run={run} />
      ))}
    </List>
  );
}
