// A few questions, answered out loud or typed, from which the agent learns to write like the user.
import { Mic, Square } from 'lucide-react';
import { useState } from 'react';
import { INTERVIEW_PROMPTS, type WritingVoiceStatus } from '../../../shared/style/interview.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { TextArea } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Card } from '../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { type FieldDictation, useFieldDictation } from '../ask/box/use-field-dictation.ts';
import styles from './style.module.css';
import { useTypedAnswers } from './typed-answers.ts';
import { useVoiceLearned } from './voice-learned.ts';

const PLACEHOLDERS: Partial<Record<FieldDictation['state'], string>> = {
  reading: phrase('Writing down what you said…'),
  listening: phrase('Listening…'),
  unheard: phrase('Nothing was heard — try again.'),
};

interface InterviewProps {
  /** Without a border of its own. */
  compact?: boolean;
  /** After each answer that was kept. */
  onAnswered?: () => void;
  onFinished: () => void;
}

export function WriteLikeMeInterview({ compact = false, onAnswered, onFinished }: InterviewProps) {
  const t = useTranslate();
  const voice = useBridgeData(() => dorvane.writingVoice.status());
  const voiceLearned = useVoiceLearned(voice.data);
  const [at, setAt] = useState(0);
  const question = INTERVIEW_PROMPTS[at] ?? INTERVIEW_PROMPTS[0];
  const [typed, changeTyped] = useTypedAnswers();
  const answer = typed[question.id] ?? '';
  const write = (text: string) => changeTyped((all) => ({ ...all, [question.id]: text }));
  const dictation = useFieldDictation((said) =>
    changeTyped((all) => {
      const before = all[question.id]?.trimEnd();
      return { ...all, [question.id]: before ? `${before} ${said}` : said };
    }),
  );
  const isLast = at === INTERVIEW_PROMPTS.length - 1;

  function moveOn(): void {
    // What is still being listened to belongs to the question before.
    dictation.discard();
    write('');
    if (isLast) onFinished();
    else setAt(at + 1);
  }
  const save = useAction(async (text: string) => {
    const status: WritingVoiceStatus = await dorvane.writingVoice.answer(question.id, text);
    voice.set(status);
    onAnswered?.();
    moveOn();
  });

  const isListening = dictation.state === 'listening';
  const next = isLast ? 'Done' : 'Next';
  const content = (
    <Stack gap={3}>
      <Eyebrow>{t('Write like me — {n} of {total}', { n: at + 1, total: INTERVIEW_PROMPTS.length })}</Eyebrow>
      <p className={styles.question}>{t(question.prompt)}</p>
      <Muted>{t("Answer the way you'd really say or write it. Dorvane learns your voice from it.")}</Muted>
      <div className={styles.answer}>
        <IconButton
          label={t(isListening ? 'Stop' : 'Answer by voice')}
          disabled={dictation.state === 'reading' || save.busy}
          onClick={dictation.toggle}
        >
          {isListening ? <Square size={16} aria-hidden /> : <Mic size={16} aria-hidden />}
        </IconButton>
        <TextArea
          hideLabel
          rows={3}
          label={t(question.prompt)}
          placeholder={t(PLACEHOLDERS[dictation.state] ?? 'Or type it here')}
          value={answer}
          onChange={write}
        />
      </div>
      {dictation.state === 'failed' && (
        <Row role="alert">
          <Button size="sm" variant="ghost" onClick={dictation.toggle}>
            {t('That did not come through. Try again')}
          </Button>
        </Row>
      )}
      <Row>
        <Button
          variant="primary"
          busy={save.busy}
          disabled={!answer.trim()}
          onClick={() => save.run(answer.trim())}
        >
          {t(save.busy ? 'Saving…' : next)}
        </Button>
        <Button variant="ghost" disabled={save.busy} onClick={moveOn}>
          {t('Skip')}
        </Button>
        {voiceLearned && <Muted role="status">{voiceLearned}</Muted>}
      </Row>
      {save.error && (
        <p role="alert" className={styles.error}>
          {t(save.error)}
        </p>
      )}
    </Stack>
  );
  return compact ? content : <Card>{content}</Card>;
}
