// How an answer was found: its steps, and how long they took.
import { Check, ChevronDown } from 'lucide-react';
import { useId, useState } from 'react';
import type { AskStep, AskWork } from '../../../../shared/ask/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Spinner } from '../../../kit/status/progress.tsx';
import styles from './work-summary.module.css';

export function WorkStepList({ steps, id }: { steps: readonly AskStep[]; id?: string }) {
  const t = useTranslate();
  return (
    <ol id={id} className={styles.steps}>
      {steps.map(({ label, params, state }, index) => (
        <li key={index} data-state={state}>
          {state === 'running' ? <Spinner size={13} /> : <Check size={13} aria-hidden />}
          {t(label, params)}
        </li>
      ))}
    </ol>
  );
}

function workSummaryText({ ms, steps: { length: count } }: AskWork, t: Translate): string {
  const seconds = Math.max(1, Math.round(ms / SECOND_MS));
  return count === 1
    ? t('Worked for {seconds}s · 1 step', { seconds })
    : t('Worked for {seconds}s · {count} steps', { seconds, count });
}

export function WorkSummary({ work }: { work: AskWork }) {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  const id = useId();
  if (work.steps.length === 0) return null;
  return (
    <div>
      <button
        type="button"
        className={styles.toggle}
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => setOpen(!isOpen)}
      >
        {workSummaryText(work, t)}
        <ChevronDown size={14} aria-hidden />
      </button>
      {isOpen && <WorkStepList id={id} steps={work.steps} />}
    </div>
  );
}
