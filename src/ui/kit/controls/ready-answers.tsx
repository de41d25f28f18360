// Buttons for the answers that a question can be given by a press. Nothing for a question that needs words.
import type { ComponentProps } from 'react';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { readyAnswers } from '../../../shared/language/open-question.ts';
import { dorvane } from '../bridge.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { Words } from '../language/words.tsx';
import { Row } from '../layout/stack.tsx';
import { Button } from './button.tsx';

interface ReadyAnswersProps extends Pick<ComponentProps<typeof Button>, 'size' | 'disabled'> {
  question: string;
  /** The choices that came with it. */
  options?: readonly string[] | null;
  onAnswer: (answer: string) => void;
}

export function ReadyAnswers({ question, options, onAnswer, ...button }: ReadyAnswersProps) {
  const answers = readyAnswers(question, options);
  if (answers.length === 0) return null;
  return (
    <Row>
      {answers.map((answer, index) => (
        <Words as={Button} key={index} {...button} onClick={() => onAnswer(answer)} text={answer} />
      ))}
    </Row>
  );
}

interface RunQuestionProps extends Pick<ReadyAnswersProps, 'size'> {
  run: Pick<RunRow, 'id' | 'result' | 'closing' | 'options'> & Partial<Pick<RunRow, 'outcome'>>;
}

/** For a stored run that ended on a question, while that is open. */
export function RunQuestionAnswers({ run, size }: RunQuestionProps) {
  const t = useTranslate();
  if (run.outcome !== 'asked') return null;
  return (
    <ReadyAnswers
      question={runAnswer(run, t)}
      options={run.options}
      size={size}
      onAnswer={(answer) => void dorvane.agent.answer(run.id, answer)}
    />
  );
}
