// How far a run has come: what it is doing now and, when asked for, its plan or its steps.
import { Check, ChevronRight, X } from 'lucide-react';
import { memo, useLayoutEffect, useRef } from 'react';
import { type AgentRun, type RunStep, stepText, type TodoItem } from '../../../../shared/agent/run.ts';
import { stepProblem } from '../../../../shared/agent/step-problems.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import type { CardView } from '../card-state.ts';
import { elapsedText, stepDurationText } from '../card-texts.ts';
import styles from './progress.module.css';
import type { PanelState } from './use-panel-state.ts';

const STEPS_SHOWN = 40;

const isSettled = ({ done, skipped }: TodoItem) => done || Boolean(skipped);

function Now({ text, time }: { text: string; time?: string }) {
  return (
    <div className={styles.row} data-state="now">
      <span className={styles.mark} />
      <Words as="p" text={text} />
      {time && <time>{time}</time>}
    </div>
  );
}

export function NowLine({ run, now }: { run: AgentRun; now: number }) {
  const t = useTranslate();
  return <Now text={t(run.status) || t('Working')} time={elapsedText(run.startedAt, now, t)} />;
}

function TodoList({ todo }: { todo: TodoItem[] }) {
  return (
    <div className={styles.list}>
      {todo.map(({ text, done, skipped }, index) => (
        <div key={index} className={styles.row} data-state={done ? 'ok' : skipped ? 'skipped' : 'open'}>
          <span className={styles.mark}>{done && <Check size={10} strokeWidth={3.5} aria-hidden />}</span>
          <Words as="p" text={text}>
            {skipped && <Words as="small" text={skipped} />}
          </Words>
        </div>
      ))}
    </div>
  );
}

interface StepRowProps extends Pick<RunStep, 'ok' | 'proof' | 'error' | 'ms'> {
  text: string;
  retried: boolean;
}

/** Every push brings new records for the same steps, so a row takes their fields and is drawn again only when they differ. */
const StepRow = memo(function StepRow({ ok, text, proof, error, ms, retried }: StepRowProps) {
  const t = useTranslate();
  const Mark = ok ? Check : X;
  return (
    <div className={styles.row} data-state={ok ? 'ok' : retried ? 'retried' : 'failed'}>
      <span className={styles.mark}>
        <Mark size={10} strokeWidth={3.5} aria-hidden />
      </span>
      <p dir="auto">
        {text}
        {proof === 'proved' && (
          <span
            className={styles.verified}
            title={t('The app checked this itself and it satisfies something you asked for.')}
          >
            {t('verified')}
          </span>
        )}
        {!ok && error && (
          <Words as="small" text={error}>
            {retried && t(' — tried again')}
          </Words>
        )}
      </p>
      <time dir="auto">{stepDurationText(ms, t)}</time>
    </div>
  );
});

function StepList({ run, now }: { run: AgentRun; now: number }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const list = useRef<HTMLDivElement>(null);
  const { id, steps, status } = run;
  useLayoutEffect(() => {
    list.current?.scrollTo({ top: list.current.scrollHeight });
  }, [id, steps.length, status]);
  const firstShown = Math.max(0, steps.length - STEPS_SHOWN);
  const shown = steps.slice(firstShown);
  return (
    <div ref={list} className={styles.list}>
      {shown.map((step, index) => (
        <StepRow
          key={firstShown + index}
          ok={step.ok}
          text={stepText(step, t)}
          proof={step.proof}
          error={stepProblem(step, code)}
          ms={step.ms}
          retried={!step.ok && shown.slice(index + 1).some(({ ok, tool }) => ok && tool === step.tool)}
        />
      ))}
      <NowLine run={run} now={now} />
    </div>
  );
}

function HistoryToggle({ run, now, panel }: { run: AgentRun; now: number; panel: PanelState }) {
  const t = useTranslate();
  const { todo, steps } = run;
  const stepCount = steps.length === 1 ? t('1 step') : t('{n} steps', { n: steps.length });
  const count = todo
    ? t('{done} of {total} done', { done: todo.filter(isSettled).length, total: todo.length })
    : stepCount;
  const elapsed = elapsedText(run.startedAt, now, t);
  return (
    <button
      type="button"
      className={styles.toggle}
      aria-expanded={panel.expanded}
      onClick={() => panel.setExpanded(!panel.expanded)}
    >
      <ChevronRight size={14} aria-hidden />
      <span>
        <bdi>{count}</bdi>
        {elapsed && ` · ${elapsed}`}
      </span>
      <span className={styles.track} aria-hidden>
        {todo?.map((item, index) => (
          <i key={index} data-settled={isSettled(item)} />
        ))}
      </span>
    </button>
  );
}

export function Progress({ run, view, panel }: { run: AgentRun; view: CardView; panel: PanelState }) {
  const t = useTranslate();
  const { todo, steps, status } = run;
  const inFull = view.working && !view.peeking;
  const nextItem = todo?.find((item) => !isSettled(item));
  return (
    <div className={styles.progress}>
      {inFull && (todo || steps.length > 0) && <HistoryToggle run={run} now={view.now} panel={panel} />}
      {inFull && !panel.expanded && <Now text={nextItem?.text || t(status) || t('Working')} />}
      {panel.expanded && todo && !view.finished && <TodoList todo={todo} />}
      {inFull && panel.expanded && !todo && <StepList run={run} now={view.now} />}
    </div>
  );
}
