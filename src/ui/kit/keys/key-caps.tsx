// Keys drawn as keys. They read left to right in every language.
import type { ReactNode } from 'react';
import { keyCaps } from '../../../shared/hotkeys/chord.ts';
import { usePlatformCapabilities } from '../data/use-platform-capabilities.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './key-caps.module.css';

export function KeyCap({ children }: { children: ReactNode }) {
  return (
    <kbd className={classNames('keycap', styles.cap)} dir="ltr">
      {children}
    </kbd>
  );
}

/** Keys that are pressed together. */
export function KeyChord({ children }: { children: ReactNode }) {
  return (
    <span className={styles.chord} dir="ltr">
      {children}
    </span>
  );
}

export function ShortcutKeys({ combo }: { combo: string | null | undefined }) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const keys = keyCaps(combo, os);
  if (keys.length === 0) return <span className={styles.unset}>{t('no shortcut set')}</span>;
  return (
    <KeyChord>
      {keys.map((key) => (
        <KeyCap key={key}>{key}</KeyCap>
      ))}
    </KeyChord>
  );
}
