// A run's answer: one figure with its trend where it reads as that, and otherwise the text as it came.
import type { PointerEvent } from 'react';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { readOutcome, sparkPath, type MetricCard } from '../../../../shared/agent/views/outcome.ts';
import { markdownToPlain, textDirection } from '../../../../shared/markdown/plain-text.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { Markdown } from '../../../kit/markdown/markdown.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import { handoffLine } from '../card-texts.ts';
import { takeInput } from '../window/card-input.ts';
import styles from './details.module.css';

const ANSWER_SPARK_SIZE = { width: 260, height: 34 };
/** Room for the stroke above the highest point and below the lowest. */
const SPARK_MARGIN = 2;

function Figure({ label, value, series, caption }: MetricCard) {
  const { width, height } = ANSWER_SPARK_SIZE;
  const line = sparkPath(series, width, height);
  const floor = height + SPARK_MARGIN;
  return (
    <figure className={styles.figure}>
      {label && <p className={styles.label}>{label}</p>}
      <strong dir="ltr">{value}</strong>
      {line && (
        <svg
          viewBox={`0 ${-SPARK_MARGIN} ${width} ${floor + SPARK_MARGIN}`}
          preserveAspectRatio="none"
          aria-hidden
        >
          <path className={styles.area} d={`${line} V${floor} H0 Z`} />
          <path d={line} vectorEffect="non-scaling-stroke" />
        </svg>
      )}
      {caption && <figcaption>{caption}</figcaption>}
    </figure>
  );
}

/** So that the answer can be selected, and scrolled from the keyboard. */
function focusAnswer({ currentTarget }: PointerEvent<HTMLElement>): void {
  takeInput();
  requestAnimationFrame(() => currentTarget.focus({ preventScroll: true }));
}

function AnswerText({ text, failed }: { text: string; failed: boolean }) {
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- it scrolls
    <div
      className={classNames('receipt-answer', styles.answer)}
      tabIndex={0}
      data-failed={failed}
      onPointerDown={focusAnswer}
    >
      <Markdown text={text} className="receipt-md" />
    </div>
  );
}

function AnswerView({ text, failed }: { text: string; failed: boolean }) {
  const outcome = failed ? undefined : readOutcome(markdownToPlain(text));
  return outcome?.kind === 'metric' ? <Figure {...outcome} /> : <AnswerText text={text} failed={failed} />;
}

export function Reply({ run, now }: { run: AgentRun; now: number }) {
  const t = useTranslate();
  const text = handoffLine(run, now, t) || runAnswer(run, t);
  const failed = Boolean(run.error) && !run.endedAs;
  return (
    <div className={styles.reply} dir={textDirection(markdownToPlain(text))} data-failed={failed}>
      {failed && <p className={styles.label}>{t('Stopped')}</p>}
      <AnswerView text={text} failed={failed} />
    </div>
  );
}
