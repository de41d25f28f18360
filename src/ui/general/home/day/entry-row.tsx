// The frame of a line of the day: when, what kind, and its content.
import { useMemo, type ReactNode } from 'react';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { Badge, type Tone } from '../../../kit/controls/chips.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import type { BadgeKind } from '../figures.ts';
import styles from './day.module.css';

const BADGE_TONES: Record<BadgeKind, Tone> = { done: 'success', mixed: 'accent', typed: 'neutral' };

interface EntryBadgeProps {
  kind: BadgeKind;
  /** In English. */
  label: string;
}

function EntryBadge({ kind, label }: EntryBadgeProps) {
  const t = useTranslate();
  return <Badge tone={BADGE_TONES[kind]}>{t(label)}</Badge>;
}

export function EntryRow({ at, children, ...badge }: EntryBadgeProps & { at: number; children: ReactNode }) {
  // Writing a time makes a new formatter, and Home is drawn again for each of its lists that arrives.
  const { code } = useUiLanguage();
  const time = useMemo(() => timeOfDay(at, code), [at, code]);
  return (
    <li className={styles.row}>
      <div className={styles.when}>
        <time dir="auto" dateTime={new Date(at).toISOString()}>
          {time}
        </time>
        <EntryBadge {...badge} />
      </div>
      <div className={styles.what}>{children}</div>
    </li>
  );
}
