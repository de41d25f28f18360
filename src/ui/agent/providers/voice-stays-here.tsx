// A speech provider gets no dictation while the voice is kept on this computer. A first run without one chooses that.
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';

export function VoiceStaysHere({ title, onSwitched }: { title?: ReactNode; onSwitched?: () => void }) {
  const t = useTranslate();
  const { settings, saveSettings } = useSettings();
  if (settings.transcription !== 'local') return null;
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
      {t('A speech provider is set, but dictation is turned into text on this computer only.')}
    </Notice>
  );
}
