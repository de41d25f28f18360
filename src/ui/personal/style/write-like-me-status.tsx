// Whether the agent has learned to write like the user, and the interview that teaches it.
import { useState } from 'react';
import { INTERVIEW_PROMPTS } from '../../../shared/style/interview.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { useConfirmation } from '../../kit/layout/confirmation.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { useTypedAnswers } from './typed-answers.ts';
import { useVoiceLearned } from './voice-learned.ts';
import { WriteLikeMeInterview } from './write-like-me-interview.tsx';

export function WriteLikeMeStatus() {
  const t = useTranslate();
  const voice = useBridgeData(() => dorvane.writingVoice.status());
  const voiceLearned = useVoiceLearned(voice.data);
  const [again, setAgain] = useState(false);
  const [round, setRound] = useState(0);
  const [, changeTyped] = useTypedAnswers();
  const { ask, confirmation } = useConfirmation();
  const forget = useAction(async () => {
    voice.set(await dorvane.writingVoice.forget());
    changeTyped(() => ({}));
    finish();
  });
  const isLearned = (voice.data?.answered.length ?? 0) >= INTERVIEW_PROMPTS.length && !again;

  function finish(): void {
    setAgain(false);
    setRound(round + 1);
    voice.reload();
  }
  return (
    <SettingsRow
      title="Write like me"
      description="Messages, posts and replies the agent writes for you should sound like you, not like a chatbot. Answer a few questions out loud and it learns your style."
    >
      {isLearned ? (
        <Row>
          <span>{voiceLearned}</span>
          <Button size="sm" variant="ghost" onClick={() => setAgain(true)}>
            {t('Answer again')}
          </Button>
        </Row>
      ) : (
        // A question that was skipped is asked again, from the first on.
        voice.data && <WriteLikeMeInterview key={round} onFinished={finish} />
      )}
      {voiceLearned && (
        <Button
          size="sm"
          variant="ghost"
          busy={forget.busy}
          onClick={() => ask(t('Forget your answers, and how you write?'), t('Forget'), forget.run)}
        >
          {t('Forget my style')}
        </Button>
      )}
      {forget.error && <Notice tone="danger">{t(forget.error)}</Notice>}
      {confirmation}
    </SettingsRow>
  );
}
