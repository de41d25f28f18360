// Tells the user when the operating system refuses the microphone.
import { MicOff } from 'lucide-react';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';

export function MicBlockedBanner({ className }: { className?: string }) {
  const t = useTranslate();
  const { isMicrophoneBlocked } = useWhatWorks();
  const openSettings = useAction(() => dorvane.platform.openMicSettings());
  if (!isMicrophoneBlocked) return null;
  return (
    <Notice
      tone="warning"
      icon={MicOff}
      className={className}
      title={t('Windows is blocking the microphone')}
      action={
        <Button size="sm" onClick={() => openSettings.run()}>
          {t('Open microphone settings')}
        </Button>
      }
    >
      {t("Dorvane can't hear you until “Let desktop apps access your microphone” is on in Windows settings.")}
    </Notice>
  );
}
