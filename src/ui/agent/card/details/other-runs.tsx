// The runs that are not in front. Choosing one brings it there.
import { askedFor } from '../../../../shared/agent/answered-task.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { cardShape, isFinished } from '../card-state.ts';
import { elapsedText, todoProgress } from '../card-texts.ts';
import styles from './details.module.css';

function standing({ phase, todo, startedAt, endedAs }: AgentRun, now: number, t: Translate): string {
  if (isFinished(phase)) return t(endedAs ?? (phase === 'done' ? 'Done' : 'Stopped'));
  const progress = todoProgress(todo);
  return [progress && `${progress.done}/${progress.total}`, elapsedText(startedAt, now, t)]
    .filter(Boolean)
    .join(' · ');
}

function labelOf(shown: AgentRun, others: readonly AgentRun[], t: Translate): string {
  const isLive = ({ phase }: AgentRun) => !isFinished(phase);
  if (!others.some(isLive)) return t('Other jobs');
  const count = [shown, ...others].filter(isLive).length;
  return count === 1 ? t('Also running') : `${t('Also running')} · ${t('{n} jobs at once', { n: count })}`;
}

export function OtherRuns({
  shown,
  runs,
  now,
  onChoose,
}: {
  /** The one in front. */
  shown: AgentRun;
  runs: AgentRun[];
  now: number;
  onChoose: (id: string) => void;
}) {
  const t = useTranslate();
  return (
    <div className={styles.others}>
      <p className={styles.label}>
        <bdi>{labelOf(shown, runs, t)}</bdi>
      </p>
      {runs.map((run) => {
        const status = t(run.status);
        const finished = isFinished(run.phase);
        return (
          <button
            key={run.id}
            type="button"
            data-state={finished ? cardShape(run.phase, run) : 'live'}
            onClick={() => onChoose(run.id)}
          >
            <span>
              <OneLine as="b" text={askedFor(run.task) || status} />
              {run.task && status && !finished && <OneLine as="small" text={status} />}
            </span>
            <time>{standing(run, now, t)}</time>
          </button>
        );
      })}
    </div>
  );
}
