// Says what is still to be set up, where the user would otherwise try and fail. Each shows nothing once it is.
import { type ReactNode, useState } from 'react';
import type { ProviderKind } from '../../../shared/account/model-settings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useLocalSetUp } from '../../kit/data/use-local-set-up.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { ProviderDialog } from './provider-dialog.tsx';
import { VoiceStaysHere } from './voice-stays-here.tsx';

/** What keeps dictation from working: no model and no provider, or a provider that the settings do not use. */
function useSpeechWait(): 'no provider' | 'provider unused' | null {
  const { settings } = useSettings();
  const setUp = useLocalSetUp();
  const { data: offline } = useBridgeData(() => dorvane.local.status(), {
    reloadOn: dorvane.local.onProvision,
    onFocus: true,
  });
  if (!setUp || !offline || offline.downloaded.length > 0) return null;
  if (!setUp.speech) return 'no provider';
  return settings.transcription === 'local' ? 'provider unused' : null;
}

/** An agent that is switched off needs none. */
function useModelMissing(): boolean {
  const { settings } = useSettings();
  return useLocalSetUp()?.language === false && !settings.agentOffWithoutHelper;
}

/** Whether one of the notices below has something to say. */
export function useSomethingMissing(): boolean {
  const speech = useSpeechWait();
  return useModelMissing() || speech !== null;
}

interface MissingProps {
  kind: ProviderKind;
  isMissing: boolean;
  title: string;
  children: ReactNode;
}

/** The form outlives its notice, to say how the provider answered. */
function MissingProvider({ kind, isMissing, title, children }: MissingProps) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  const button = (
    <Button size="sm" onClick={() => setOpen(true)}>
      {t('Set it up')}
    </Button>
  );
  return (
    <>
      {isMissing && (
        <Notice title={title} action={button}>
          {children}
        </Notice>
      )}
      {open && <ProviderDialog kind={kind} onClose={() => setOpen(false)} />}
    </>
  );
}

export function LanguageModelNotice() {
  const t = useTranslate();
  const isMissing = useModelMissing();
  return (
    <MissingProvider kind="language" isMissing={isMissing} title={t('The agent needs a language model')}>
      {t('One that runs on this computer will do, or a provider of your choice.')}
    </MissingProvider>
  );
}

/** A first run without a speech provider chooses this computer's recogniser, whose model may be slow to arrive. */
export function SpeechNotice({ onSwitched }: { onSwitched?: () => void }) {
  const t = useTranslate();
  const wait = useSpeechWait();
  const title = t('Dictation is waiting for its speech model');
  if (wait === 'provider unused') return <VoiceStaysHere title={title} onSwitched={onSwitched} />;
  return (
    <MissingProvider kind="speech" isMissing={wait !== null} title={title}>
      {t('It downloads by itself when there is a connection. Or use a speech provider.')}
    </MissingProvider>
  );
}
