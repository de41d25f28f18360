// One line in which a question is answered.
import type { SubmitEvent } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { Row } from '../layout/stack.tsx';
import styles from './answer-form.module.css';
import { Button } from './button.tsx';
import { TextField } from './fields.tsx';

interface AnswerFormProps {
  value: string;
  onChange: (value: string) => void;
  /** Already translated. */
  sendLabel: string;
  /** Not called while nothing is written. */
  onSend: () => void;
}

export function AnswerForm({ value, onChange, sendLabel, onSend }: AnswerFormProps) {
  const t = useTranslate();
  const isEmpty = !value.trim();
  function send(event: SubmitEvent) {
    event.preventDefault();
    if (!isEmpty) onSend();
  }
  return (
    <form onSubmit={send}>
      <Row>
        <TextField
          className={styles.answer}
          label={t('Your answer')}
          hideLabel
          placeholder={t('Your answer')}
          value={value}
          onChange={onChange}
        />
        <Button type="submit" variant="primary" disabled={isEmpty}>
          {sendLabel}
        </Button>
      </Row>
    </form>
  );
}
