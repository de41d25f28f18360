// The "Change" control of a shortcut's row in Settings.
import { useState } from 'react';
import type { Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { changeShortcut, type ShortcutChange } from './change-shortcut.ts';
import styles from './shortcuts.module.css';

export function ShortcutCaptureButton(change: ShortcutChange) {
  const t = useTranslate();
  const [waiting, setWaiting] = useState(false);
  const [message, setMessage] = useState<Sayable>('');

  async function capture(): Promise<void> {
    setMessage('');
    setWaiting(true);
    setMessage(await changeShortcut(() => dorvane.shortcuts.capture(), change).catch(() => ''));
    setWaiting(false);
  }

  return (
    <div className={styles.capture}>
      <Button size="sm" disabled={waiting} onClick={() => void capture()}>
        {t(waiting ? 'Press the new keys… (Esc to cancel)' : 'Change')}
      </Button>
      {message && (
        <p role="alert" className={styles.message}>
          <bdi>{t(message)}</bdi>
        </p>
      )}
    </div>
  );
}
