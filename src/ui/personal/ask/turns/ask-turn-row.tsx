// One turn of a chat: what the user said, an answer, or work of the agent.
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { agentState, awaitsYes, isAgentLine } from '../../../../shared/ask/agent-turns.ts';
import type { AskCitation, AskTurn } from '../../../../shared/ask/records.ts';
import { BrandMark } from '../../../kit/brand/brand-marks.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { ReadyAnswers } from '../../../kit/controls/ready-answers.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { AnswerActions } from '../actions/answer-actions.tsx';
import { AnswerText, CopyAnswerButton } from '../answer/answer-text.tsx';
import { WorkSummary } from '../answer/work-summary.tsx';
import { AgentDoneStamp, AgentFailedAlert, AgentWorkReceipt } from './agent-turns.tsx';
import styles from './turns.module.css';

/** How many sources an answer shows at first. */
const answerChipLimit = 3;

export function UserTurn({ text }: { text: string }) {
  return (
    <div className={styles.user}>
      <CopyButton reveal text={text} label="Copy what you asked" />
      <Words as="p" text={text} />
    </div>
  );
}

interface AskTurnRowProps {
  turn: AskTurn;
  chatId: string;
  /** What the user said just before; empty when it is not known. */
  question: string;
  /** The run that carries the turn out. */
  run: AgentRun | null;
  onAsk: (question: string) => void;
  onOpen: (citation: AskCitation) => void;
  busy: boolean;
  /** The last turn of the chat. */
  last: boolean;
}

function Answer({ turn, chatId, question, onAsk, onOpen, busy, last }: AskTurnRowProps) {
  const t = useTranslate();
  const state = agentState(turn);
  const isLine = isAgentLine(turn.text);
  const text = isLine ? t(turn.text.trim()) : turn.text;
  return (
    <>
      {(state === 'done' || state === 'scheduled') && (last || !awaitsYes(turn)) && (
        <AgentDoneStamp state={state} turn={turn} />
      )}
      {turn.work && <WorkSummary work={turn.work} />}
      <AnswerText
        rich
        text={text}
        citations={turn.citations}
        onCite={onOpen}
        onSource={onOpen}
        chipLimit={answerChipLimit}
      />
      {last && awaitsYes(turn) && (
        <ReadyAnswers question={turn.text} size="sm" disabled={busy} onAnswer={onAsk} />
      )}
      {turn.nothing ? (
        <div className={styles.footer}>
          <CopyAnswerButton text={turn.text} />
          {last && !busy && question && (
            <Button size="sm" variant="ghost" onClick={() => onAsk(question)}>
              {t('Ask again')}
            </Button>
          )}
        </div>
      ) : (
        !isLine && <AnswerActions chatId={chatId} turn={turn} disabled={busy} />
      )}
    </>
  );
}

export function AskTurnRow(props: AskTurnRowProps) {
  const { turn, question, run, onAsk, busy } = props;
  if (turn.role === 'user') return <UserTurn text={turn.text} />;
  const state = agentState(turn);
  return (
    <div className={styles.assistant}>
      <BrandMark size={22} />
      <div>
        {state === 'working' ? (
          <AgentWorkReceipt turn={turn} run={run} />
        ) : state === 'failed' ? (
          <AgentFailedAlert {...{ turn, question, onAsk }} canRetry={!busy} />
        ) : (
          <Answer {...props} />
        )}
      </div>
    </div>
  );
}
