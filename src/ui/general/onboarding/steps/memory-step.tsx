// Bringing over what the user's other assistants know, and teaching the agent to write like the user.
import { useState } from 'react';
import { type Sayable } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { useVoiceLearned } from '../../../personal/style/voice-learned.ts';
import { WriteLikeMeInterview } from '../../../personal/style/write-like-me-interview.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { useHelperConnected } from './browser-helper-step.tsx';
import { SignInFirst } from './sign-in-first.tsx';
import { DoneLine, StepHeading, type StepProps } from './step-parts.tsx';
import { useMoveOn } from './use-move-on.ts';

export function MemoryStep({ texts: { memory: texts, signInFirst }, gate, ...signals }: StepProps) {
  const t = useTranslate();
  const connected = useHelperConnected();
  const [summary, setSummary] = useState<Sayable>('');
  const [imported, setImported] = useState(false);
  const [interview, setInterview] = useState(false);
  const voice = useBridgeData(() => dorvane.writingVoice.status());
  const voiceLearned = useVoiceLearned(voice.data);
  const start = useAction(async () => {
    setSummary('');
    const outcome = await dorvane.memory.importFromAssistants();
    setSummary(outcome.summary);
    setImported(outcome.ok && outcome.sources.some(({ saved }) => saved > 0));
  });
  function finishInterview(): void {
    voice.reload();
    setInterview(false);
  }
  useMoveOn('memory', imported && !interview, signals);

  if (!gate.open) return <SignInFirst gate={gate} why={signInFirst} />;
  return (
    <>
      <StepHeading title={texts.title} lede={connected === false ? '' : texts.lede} />
      <Stack gap={4}>
        {connected === false ? (
          <Notice>{texts.needsChrome}</Notice>
        ) : (
          <Stack gap={3}>
            <Button variant="primary" busy={start.busy} disabled={imported || !connected} onClick={start.run}>
              {start.busy ? texts.busy : texts.button}
            </Button>
            {(summary || start.error) && (
              <Note role="status" dir="auto">
                {t(summary || (start.error ?? ''))}
              </Note>
            )}
            {imported && <DoneLine>{texts.done}</DoneLine>}
          </Stack>
        )}
        {interview ? (
          <WriteLikeMeInterview compact onAnswered={signals.onReady} onFinished={finishInterview} />
        ) : (
          <>
            {voiceLearned && <DoneLine>{voiceLearned}</DoneLine>}
            <Button onClick={() => setInterview(true)}>
              {t('Teach it how you write — four quick questions')}
            </Button>
          </>
        )}
      </Stack>
    </>
  );
}
