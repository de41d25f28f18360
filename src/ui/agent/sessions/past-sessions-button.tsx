// A window of one round button that shows and hides the sessions window, while the desk holds a run.
import { History } from 'lucide-react';
import { useEffect, useState } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import styles from './sessions.module.css';

export function PastSessionsButton() {
  const t = useTranslate();
  const { data: desk } = useBridgeData(() => dorvane.agent.desk(), { follow: dorvane.agent.onDesk });
  const [shown, setShown] = useState(false);
  useEffect(() => dorvane.sessions.onVisible(setShown), []);
  if (!desk?.runs.length) return null;
  return (
    <IconButton
      className={styles.toggle}
      data-surface="dark"
      label={t(shown ? 'Hide past sessions' : 'Past sessions')}
      aria-pressed={shown}
      onClick={() => void dorvane.sessions.toggle().then(setShown)}
    >
      <History size={17} aria-hidden />
    </IconButton>
  );
}
