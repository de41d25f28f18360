// Keys drawn as keys. They read left to right in every language.
import type { ReactNode } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './key-caps.module.css';
import { hotkeyPartLabel, hotkeyParts } from './key-names.ts';

export function KeyCap({ children }: { children: ReactNode }) {
  return (
    <kbd className={classNames('keycap', styles.cap)} dir="ltr">
      {children}
    </kbd>
  );
}

export function ShortcutKeys({ combo }: { combo: string | null | undefined }) {
  const t = useTranslate();
  const parts = hotkeyParts(combo);
  if (parts.length === 0) return <span className={styles.unset}>{t('no shortcut set')}</span>;
  return (
    <span className={styles.chord} dir="ltr">
      {parts.map((part) => (
        <KeyCap key={part}>{hotkeyPartLabel(part)}</KeyCap>
      ))}
    </span>
  );
}
