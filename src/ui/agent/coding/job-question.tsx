// What a coding job asks, with the ways to answer it from here.
import { useState } from 'react';
import type { JobQuestion } from '../../../shared/agent/tasks/coding-watch.ts';
import { AnswerForm } from '../../kit/controls/answer-form.tsx';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import styles from './coding-jobs.module.css';

interface QuestionProps {
  question: JobQuestion;
  onAnswer: (answer: string) => void;
}

function TypedAnswer({ onAnswer }: Pick<QuestionProps, 'onAnswer'>) {
  const t = useTranslate();
  const [answer, setAnswer] = useState('');
  function send() {
    onAnswer(answer.trim());
    setAnswer('');
  }
  return <AnswerForm value={answer} onChange={setAnswer} sendLabel={t('Send')} onSend={send} />;
}

function AnswerControls({ question, onAnswer }: QuestionProps) {
  const t = useTranslate();
  const { kind, options } = question;
  const button = (label: string, answer: string, isFirst = false) => (
    <Button
      key={label}
      size="sm"
      variant={isFirst ? 'primary' : 'secondary'}
      onClick={() => onAnswer(answer)}
    >
      <Words text={label} />
    </Button>
  );
  switch (kind) {
    case 'yes-no':
      return (
        <Row>
          {button(t('Yes'), 'yes', true)}
          {button(t('No'), 'no')}
        </Row>
      );
    case 'enter':
      return <Row>{button(t('Press Enter'), '', true)}</Row>;
    case 'choice':
      return (
        <Row className={styles.head}>
          {options.map((option, at) => button(`${at + 1}. ${option}`, String(at + 1)))}
        </Row>
      );
    default:
      return <TypedAnswer onAnswer={onAnswer} />;
  }
}

export function JobQuestionBox({ question, onAnswer }: QuestionProps) {
  const t = useTranslate();
  const { kind, text, answerBy } = question;
  if (kind === 'secret') {
    return (
      <div className={styles.question}>
        <strong>{t('It wants a password or code. Type it in its terminal yourself.')}</strong>
      </div>
    );
  }
  return (
    <div className={styles.question}>
      <Words as="strong" text={text} />
      {answerBy === 'terminal' ? (
        <Muted>{t("Dorvane can't type into this one. Answer it in its terminal.")}</Muted>
      ) : (
        <AnswerControls question={question} onAnswer={onAnswer} />
      )}
    </div>
  );
}
