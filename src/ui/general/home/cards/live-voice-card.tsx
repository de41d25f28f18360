// The switch for live voice, with the switches that stand beside it.
import { Mic, Square } from 'lucide-react';
import type { ReactNode } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useCanSay, useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from './cards.module.css';

export function LiveVoiceCard({ children }: { children: ReactNode }) {
  const t = useTranslate();
  const { noKeys, dictates } = useWhatWorks();
  const canSay = useCanSay();
  const { data: isOn = false, set } = useBridgeData(() => dorvane.realtime.get(), {
    follow: dorvane.realtime.onState,
  });
  const change = useAction(async () => set(await dorvane.realtime.set(!isOn)));
  const off = canSay
    ? phrase('Live voice is off. Turn it on to act as you speak.')
    : phrase('Live voice is off.');
  const status = t(isOn ? 'Listening. Say what to open, search or type. Say “stop” to end.' : off);
  // It shows what it hears in a window of its own.
  if (noKeys) return <Row align="center">{children}</Row>;
  return (
    <Row align="center">
      <Button
        variant={isOn ? 'primary' : 'secondary'}
        icon={isOn ? Square : Mic}
        aria-pressed={isOn}
        // What keeps it from understanding stands above.
        disabled={change.busy || !(isOn || dictates)}
        onClick={() => change.run()}
      >
        {t(isOn ? 'Stop live voice' : 'Start live voice')}
      </Button>
      {children}
      <Muted aria-live="polite" className={styles.liveStatus}>
        {change.error ? t('Could not change live voice. Try again.') : status}
      </Muted>
    </Row>
  );
}
