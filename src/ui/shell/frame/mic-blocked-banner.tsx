// Tells the user when the operating system refuses the microphone.
import { MicOff } from 'lucide-react';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './frame.module.css';

export function MicBlockedBanner() {
  const t = useTranslate();
  // Asked again on focus: the user changes the setting elsewhere and comes back.
  const access = useBridgeData(() => dorvane.platform.micAccess(), { onFocus: true }).data;
  const openSettings = useAction(() => dorvane.platform.openMicSettings());
  if (access !== 'denied' && access !== 'restricted') return null;
  return (
    <Notice
      tone="warning"
      icon={MicOff}
      className={styles.banner}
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
