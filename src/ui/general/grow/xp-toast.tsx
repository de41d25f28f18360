// The chip that tells of XP just earned, over every page.
import { useEffect, useState } from 'react';
import type { XpEvent } from '../../../shared/grow/snapshot.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useSignalAfter } from '../../kit/data/use-timers.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { GrowBar } from './widgets/meters.tsx';
import styles from './xp-toast.module.css';

const STAY_MS = 2400;
/** Gains this close together are shown as one. */
const MERGE_MS = 1200;

/** `key` is when it was last raised. */
type Toast = XpEvent & { key: number };

function useXpToast(): Toast | null {
  const [toast, setToast] = useState<Toast | null>(null);

  useEffect(
    () =>
      dorvane.grow.onXp((event) => {
        const key = Date.now();
        setToast((shown) => ({
          ...event,
          key,
          xp: event.xp + (shown && key - shown.key < MERGE_MS ? shown.xp : 0),
        }));
      }),
    [],
  );

  useSignalAfter(toast, STAY_MS, () => setToast(null));

  return toast;
}

export function XpToast() {
  const t = useTranslate();
  const toast = useXpToast();
  if (!toast) return null;
  const { key, xp, today, goal } = toast;
  return (
    <div
      key={key}
      role="status"
      data-surface="dark"
      className={styles.toast}
      style={{ '--xp-stay': `${STAY_MS}ms` }}
    >
      <strong>{t('+{n} XP', { n: xp })}</strong>
      {goal !== null && (
        <>
          <GrowBar className={styles.bar} progress={today / goal} done={today >= goal} />
          <span>{t('{value} of {target}', { value: today, target: goal })}</span>
        </>
      )}
    </div>
  );
}
