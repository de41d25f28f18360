// A task that the agent ran, and what came of it.
import { askedFor } from '../../../../shared/agent/answered-task.ts';
import type { RunRow } from '../../../../shared/agent/run-row.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { markdownToPlain } from '../../../../shared/markdown/plain-text.ts';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { RunQuestionAnswers } from '../../../kit/controls/ready-answers.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { shortDuration } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { runBadge } from '../figures.ts';
import styles from './day.module.css';
import { EntryRow } from './entry-row.tsx';

export function HomeRunRow({ at, run, goesOn }: { at: number; run: RunRow; goesOn: boolean }) {
  const t = useTranslate();
  const answer = markdownToPlain(runAnswer(run, t));
  const asked = askedFor(run.task);
  return (
    <EntryRow at={at} {...runBadge(run, goesOn)}>
      <div className={styles.line}>
        <Words as="p" className={styles.words} text={asked || t('Agent task')} />
        <span className={styles.tools}>
          <CopyButton text={asked} label="Copy what you asked" />
        </span>
      </div>
      <div className={styles.line}>
        <Words as="p" className={styles.answer} text={answer}>
          {run.ms >= SECOND_MS && (
            <>
              {' · '}
              <bdi>{t('took {time}', { time: shortDuration(run.ms, t) })}</bdi>
            </>
          )}
        </Words>
        <span className={styles.tools}>
          <CopyButton text={answer} label="Copy the answer" />
        </span>
      </div>
      <RunQuestionAnswers run={run} size="sm" />
    </EntryRow>
  );
}
