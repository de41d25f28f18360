// The centred column of the screens that stand before the main window's frame.
import type { ReactNode } from 'react';
import styles from './gates.module.css';

export function GateScreen({ busy, children }: { busy?: boolean; children: ReactNode }) {
  return (
    <main className={styles.screen} aria-busy={busy}>
      <div className={styles.column}>{children}</div>
    </main>
  );
}
