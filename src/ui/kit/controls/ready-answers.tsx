// Buttons for the answers that a question can be given by a press. Nothing for a question that needs words.
import type { ComponentProps } from 'react';
import { readyAnswers } from '../../../shared/language/open-question.ts';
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
