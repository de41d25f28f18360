// The turns that stand for work of the agent: while it goes on, when it is done, and when it failed.
import { Check, CircleAlert, X } from 'lucide-react';
import { useState } from 'react';
import { type AgentRun, stepText } from '../../../../shared/agent/run.ts';
import { awaitsYes, isAgentLine, tookParts } from '../../../../shared/ask/agent-turns.ts';
import type { AskTurn } from '../../../../shared/ask/records.ts';
import { SECOND_MS, stopwatch } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useNow } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { AnswerText } from '../answer/answer-text.tsx';
import styles from './turns.module.css';

const SHOWN_STEPS = 4;

function currentLine(run: AgentRun | null, t: Translate): string {
  if (run?.phase === 'confirm' || run?.phase === 'ask') return t('Waiting for you on the agent card');
  return t(run?.status || 'Working on it');
}

function StopRunButton({ runId }: { runId: string }) {
  const t = useTranslate();
  const [isStopping, setStopping] = useState(false);
  function stop(): void {
    setStopping(true);
    dorvane.agent.cancel(runId).catch(() => setStopping(false));
  }
  return (
    <Button size="sm" disabled={isStopping} onClick={stop}>
      {t(isStopping ? 'Stopping…' : 'Stop')}
    </Button>
  );
}

export function AgentWorkReceipt({ turn, run }: { turn: AskTurn; run: AgentRun | null }) {
  const t = useTranslate();
  const soFar = useNow(SECOND_MS) - Date.parse(turn.at);
  return (
    <section role="status" className={styles.receipt}>
      <header>
        <strong>{t('Dorvane is doing this')}</strong>
        <time aria-label={t('Time so far')} aria-live="off">
          {stopwatch(soFar)}
        </time>
      </header>
      <ul>
        {run?.steps.slice(-SHOWN_STEPS).map((step, index) => (
          <li key={index}>
            {step.ok ? <Check size={13} aria-hidden /> : <X size={13} aria-hidden />}
            <span dir="auto">{stepText(step, t)}</span>
          </li>
        ))}
      </ul>
      <p className={styles.current}>{currentLine(run, t)}</p>
      <footer>
        <span>{t('You can keep asking while this runs.')}</span>
        {run && <StopRunButton runId={run.id} />}
      </footer>
    </section>
  );
}

function doneText({ at, agent }: AskTurn, t: Translate): string {
  const took = tookParts(Date.parse(agent?.doneAt ?? '') - Date.parse(at));
  if (!took) return t('Done');
  const { unit, value } = took;
  return unit === 's' ? t('Done · took {value}s', { value }) : t('Done · took {value} min', { value });
}

export function AgentDoneStamp({ state, turn }: { state: 'done' | 'scheduled'; turn: AskTurn }) {
  const t = useTranslate();
  return (
    <p className={styles.stamp}>
      <Check size={13} aria-hidden />
      {state === 'done' ? (
        doneText(turn, t)
      ) : (
        <>
          {t(awaitsYes(turn) ? 'Needs your OK' : 'Saved to Scheduled')}
          <a href="#/scheduled">{t('Open Scheduled')}</a>
        </>
      )}
    </p>
  );
}

interface AgentFailedAlertProps {
  turn: AskTurn;
  /** Empty when it is not known. */
  question: string;
  onAsk: (question: string) => void;
  canRetry: boolean;
}

export function AgentFailedAlert({ turn, question, onAsk, canRetry }: AgentFailedAlertProps) {
  const t = useTranslate();
  return (
    <section className={styles.failed} data-tone="danger">
      <CircleAlert size={17} aria-hidden />
      <div>
        <strong>{t("That didn't get done")}</strong>
        {isAgentLine(turn.text) ? <p>{t(turn.text.trim())}</p> : <AnswerText text={turn.text} />}
        {question && (
          <Button size="sm" disabled={!canRetry} onClick={() => onAsk(question)}>
            {t('Try again')}
          </Button>
        )}
      </div>
    </section>
  );
}
