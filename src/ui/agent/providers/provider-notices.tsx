// Says what is still to be set up, where the user would otherwise try and fail. Each shows nothing once it is.
import { useState } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useLocalSetUp } from '../../kit/data/use-local-set-up.ts';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './providers.module.css';

/** Where there is no file manager, the button gives way to the folder's path. */
function OpenDataFolder() {
  const t = useTranslate();
  const folder = usePlatformCapabilities().data?.data;
  const [cannotOpen, setCannotOpen] = useState(false);
  const open = useAction(async () => setCannotOpen(!(await dorvane.platform.openData())));
  if (cannotOpen)
    return (
      <code dir="ltr" className={styles.path}>
        {folder}
      </code>
    );
  return (
    <Button size="sm" title={folder} onClick={() => open.run()}>
      {t('Open the folder')}
    </Button>
  );
}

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

/** Whether one of the notices below has something to say. */
export function useSomethingMissing(): boolean {
  const speech = useSpeechWait();
  return useLocalSetUp()?.language === false || speech !== null;
}

export function LanguageModelNotice() {
  const t = useTranslate();
  if (useLocalSetUp()?.language !== false) return null;
  return (
    <Notice title={t('The agent needs a language model')} action={<OpenDataFolder />}>
      {t("Name one in the file server.env, in Dorvane's data folder. No restart is needed.")}
    </Notice>
  );
}

/** A first run without a speech provider chooses this computer's recogniser, whose model may be slow to arrive. */
export function SpeechNotice({ onSwitched }: { onSwitched?: () => void }) {
  const t = useTranslate();
  const { saveSettings } = useSettings();
  const wait = useSpeechWait();
  if (!wait) return null;
  const title = t('Dictation is waiting for its speech model');

  if (wait === 'no provider') {
    return (
      <Notice title={title} action={<OpenDataFolder />}>
        {t('It downloads by itself when there is a connection. Or name a speech provider in server.env.')}
      </Notice>
    );
  }
  function switchOver() {
    saveSettings({ transcription: 'auto' });
    onSwitched?.();
  }
  const button = (
    <Button size="sm" onClick={switchOver}>
      {t('Use the provider')}
    </Button>
  );
  return (
    <Notice title={title} action={button}>
      {t('A speech provider is set, but your voice is kept on this computer.')}
    </Notice>
  );
}
