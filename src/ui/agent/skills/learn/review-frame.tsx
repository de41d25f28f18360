// The frame of both reviews: a title, a list that scrolls, the last message and the buttons.
import type { ReactNode } from 'react';
import { useUiLanguage } from '../../../kit/language/language-provider.tsx';
import styles from './learn.module.css';

interface ReviewFrameProps {
  title: string;
  lede: string;
  message: string;
  footer: ReactNode;
  children: ReactNode;
}

export function ReviewFrame({ title, lede, message, footer, children }: ReviewFrameProps) {
  const { dir } = useUiLanguage();
  return (
    <main className={styles.review} dir={dir}>
      <header>
        <h1>{title}</h1>
        <p className={styles.muted}>{lede}</p>
      </header>
      <div className={styles.list}>{children}</div>
      {message && <p role="status">{message}</p>}
      <footer>{footer}</footer>
    </main>
  );
}
