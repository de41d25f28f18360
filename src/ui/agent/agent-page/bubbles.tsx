// The pieces that a conversation is drawn from, on this computer and on others.
import type { ReactNode } from 'react';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Markdown } from '../../kit/markdown/markdown.tsx';
import styles from './thread.module.css';

interface BubbleProps {
  kind: 'user' | 'agent' | 'error' | 'waiting';
  children: ReactNode;
}

export function Bubble({ kind, children }: BubbleProps) {
  return (
    <div className={styles.bubble} data-kind={kind} data-surface={kind === 'user' ? 'dark' : undefined}>
      {children}
    </div>
  );
}

/** In Markdown, as the model writes it. */
export function Answer({ text }: { text: string }) {
  return <Markdown text={text} className={styles.answer} />;
}

export function Typing() {
  const t = useTranslate();
  return (
    <div role="img" className={styles.typing} aria-label={t('Working')}>
      <i />
      <i />
      <i />
    </div>
  );
}
