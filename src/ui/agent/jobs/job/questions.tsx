// What a job is waiting to hear: approvals, "keep going", and its own questions.
import { useState } from 'react';
import { actionsReadyLine, type QuestionView } from '../../../../shared/jobs/views.ts';
import { AnswerForm } from '../../../kit/controls/answer-form.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { ReadyAnswers } from '../../../kit/controls/ready-answers.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../jobs.module.css';

type OnAnswer = (questionId: string, answer: string) => void;

function Approvals({ approvals, onAnswer }: { approvals: QuestionView[]; onAnswer: OnAnswer }) {
  const t = useTranslate();
  const [unfolded, setUnfolded] = useState<string | null>(null);
  // Each by its id: one that comes up in the moment of the click has not been read.
  const answer = (questions: QuestionView[], text: string) =>
    questions.forEach(({ id }) => onAnswer(id, text));
  const choices = (questions: QuestionView[], yes: string, no: string) => (
    <Row className={styles.buttons}>
      <Button size="sm" variant="primary" onClick={() => answer(questions, 'yes')}>
        {yes}
      </Button>
      <Button size="sm" onClick={() => answer(questions, 'no')}>
        {no}
      </Button>
    </Row>
  );
  return (
    <div className={styles.question}>
      <div className={styles.asking}>
        <strong dir="auto">{t(actionsReadyLine(approvals.length))}</strong>
        {approvals.length > 1 && choices(approvals, t('Approve all'), t('Decline all'))}
      </div>
      {approvals.map((approval) => {
        const { id, text, detail } = approval;
        const open = id === unfolded;
        return (
          <div key={id}>
            <div className={styles.asking}>
              <Words
                as="button"
                type="button"
                className={styles.fold}
                aria-expanded={open}
                onClick={() => setUnfolded(open ? null : id)}
                text={text}
              >
                {' '}
                <span>{open ? t('hide') : t('what exactly')}</span>
              </Words>
              {choices([approval], t('Yes'), t('No'))}
            </div>
            {open && detail && <Words as="p" className={styles.detail} text={detail} />}
          </div>
        );
      })}
    </div>
  );
}

interface QuestionProps {
  question: QuestionView;
  onAnswer: OnAnswer;
}

function KeepGoing({ question: { id, text, said }, onAnswer }: QuestionProps) {
  const t = useTranslate();
  return (
    <div className={styles.question}>
      <div className={styles.asking}>
        <bdi>{t(said ?? text)}</bdi>
        <Button
          size="sm"
          variant="primary"
          className={styles.buttons}
          onClick={() => onAnswer(id, 'keep going')}
        >
          {t('Keep going')}
        </Button>
      </div>
    </div>
  );
}

function OpenQuestion({ question: { id, text, detail }, onAnswer }: QuestionProps) {
  const t = useTranslate();
  const [answer, setAnswer] = useState('');
  return (
    <div className={styles.question}>
      <Words as="strong" text={text} />
      {detail && <Words as="p" className={styles.small} text={detail} />}
      <ReadyAnswers question={text} size="sm" onAnswer={(ready) => onAnswer(id, ready)} />
      <AnswerForm
        value={answer}
        onChange={setAnswer}
        sendLabel={t('Answer')}
        onSend={() => onAnswer(id, answer)}
      />
    </div>
  );
}

export function JobQuestions({ questions, onAnswer }: { questions: QuestionView[]; onAnswer: OnAnswer }) {
  const ofKind = (wanted: QuestionView['kind']) => questions.filter(({ kind }) => kind === wanted);
  const approvals = ofKind('approval');
  return (
    <>
      {approvals.length > 0 && <Approvals approvals={approvals} onAnswer={onAnswer} />}
      {ofKind('keep-going').map((question) => (
        <KeepGoing key={question.id} question={question} onAnswer={onAnswer} />
      ))}
      {ofKind('question').map((question) => (
        <OpenQuestion key={question.id} question={question} onAnswer={onAnswer} />
      ))}
    </>
  );
}
