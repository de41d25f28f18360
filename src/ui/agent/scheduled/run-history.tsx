// A routine's planned retry, and its last runs behind a link.
import { useState } from 'react';
import type { Routine, RoutineRun } from '../../../shared/agent/routines/routine.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { timeOfDay } from '../../../shared/language/local-times.ts';
import { inOneLine } from '../../../shared/markdown/plain-text.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import type { Translate } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { LocalTime } from './local-time.tsx';
import styles from './scheduled.module.css';

function runReasonText(t: Translate, { why, attempt }: RoutineRun): string {
  if (why === 'catch-up') return t('Run late: Dorvane was not running');
  if (why === 'retry') return attempt ? t('Tried again ({n} of 3)', { n: attempt }) : t('Tried again');
  return why === 'now' ? t('Run now') : t('On schedule');
}

function HistoryEntry({ run }: { run: RoutineRun }) {
  const t = useTranslate();
  const { endedAs } = run;
  const result = runAnswer(run, t);
  return (
    <li>
      <div className={styles.head}>
        <strong className={styles.verdict} data-failed={!run.ok && !endedAs} data-ended={Boolean(endedAs)}>
          {endedAs ? t(endedAs) : run.ok ? t('Done') : t("Didn't finish")}
        </strong>
        <span className={styles.when}>
          <LocalTime at={run.at} />
        </span>
      </div>
      <p className={styles.line}>{runReasonText(t, run)}</p>
      {result && <Words as="p" text={inOneLine(result)} />}
    </li>
  );
}

export function RunHistory({ routine: { history = [], retry } }: { routine: Routine }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const [unfolded, setUnfolded] = useState(false);
  if (history.length === 0 && !retry) return null;
  const time = retry && timeOfDay(new Date(retry.at), code);
  return (
    <div className={styles.history}>
      {time && (
        <p className={styles.retry}>{t("It didn't finish last time. Trying again at {time}.", { time })}</p>
      )}
      {history.length > 0 && (
        <button
          type="button"
          className={styles.link}
          aria-expanded={unfolded}
          onClick={() => setUnfolded(!unfolded)}
        >
          {unfolded ? t('Hide the job history') : t('Job history ({n})', { n: history.length })}
        </button>
      )}
      {unfolded && (
        <ul className={styles.entries}>
          {history.map((run) => (
            <HistoryEntry key={`${run.at} ${run.runId}`} run={run} />
          ))}
        </ul>
      )}
    </div>
  );
}
