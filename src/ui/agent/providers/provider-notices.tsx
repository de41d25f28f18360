// Says what is still to be set up, or does not answer, where the user would otherwise try and fail. Each shows nothing
// once all is well.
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
import { TROUBLES } from './troubles.ts';
import { useProviderStates } from './use-provider-states.ts';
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

/** The provider that is in use and has something wrong with it. */
function useTrouble(kind: ProviderKind) {
  const { settings } = useSettings();
  const state = useProviderStates()?.[kind];
  const isUsed = kind === 'language' || settings.transcription !== 'local';
  return isUsed && state?.trouble ? { address: state.address, title: TROUBLES[kind][state.trouble] } : null;
}

/** Whether dictation, or the agent's model, is not ready: whether its notice below has something to say. */
export function useIsWaiting(kind: ProviderKind): boolean {
  const isMissing = { language: useModelMissing(), speech: useSpeechWait() !== null };
  return useTrouble(kind) !== null || isMissing[kind];
}

interface ProviderNoticeProps {
  kind: ProviderKind;
  /** What is missing, around the button that opens the form. */
  missing: ((button: ReactNode) => ReactNode) | false;
}

/** The form outlives its notice, to say how the provider answered. */
function ProviderNotice({ kind, missing }: ProviderNoticeProps) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  const trouble = useTrouble(kind);
  const button = (
    <Button size="sm" onClick={() => setOpen(true)}>
      {t(missing ? 'Set it up' : 'Change')}
    </Button>
  );
  return (
    <>
      {missing && missing(button)}
      {!missing && trouble && (
        <Notice tone="warning" title={t(trouble.title)} action={button}>
          <bdi dir="ltr">{trouble.address}</bdi>
        </Notice>
      )}
      {open && <ProviderDialog kind={kind} onClose={() => setOpen(false)} />}
    </>
  );
}

export function LanguageModelNotice() {
  const t = useTranslate();
  const isMissing = useModelMissing();
  const missing = (button: ReactNode) => (
    <Notice title={t('The agent needs a language model')} action={button}>
      {t('One that runs on this computer will do, or a provider of your choice.')}
    </Notice>
  );
  return <ProviderNotice kind="language" missing={isMissing && missing} />;
}

/** A first run without a speech provider chooses this computer's recogniser, whose model may be slow to arrive. */
export function SpeechNotice({ onSwitched }: { onSwitched?: () => void }) {
  const t = useTranslate();
  const wait = useSpeechWait();
  const title = t('Dictation is waiting for its speech model');
  const missing = (button: ReactNode) =>
    wait === 'provider unused' ? (
      <VoiceStaysHere title={title} onSwitched={onSwitched} />
    ) : (
      <Notice title={title} action={button}>
        {t('It downloads by itself when there is a connection. Or use a speech provider.')}
      </Notice>
    );
  return <ProviderNotice kind="speech" missing={wait !== null && missing} />;
}
