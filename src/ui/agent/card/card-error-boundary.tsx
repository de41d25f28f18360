// When the card cannot be drawn, the person must still be able to stop the agent.
import { Square } from 'lucide-react';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import styles from './card.module.css';
import { requestHeightOf } from './window/use-card-layout.ts';

export class AgentCardErrorBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    console.error('[receipt] the agent receipt could not be drawn:', error, info.componentStack);
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    return <LostCard />;
  }
}

function LostCard() {
  const t = useTranslate();
  return (
    <div ref={requestHeightOf} className={classNames('receipt-shell', styles.shell)} data-phase="error">
      <div className={classNames('receipt-bar', styles.bar)} data-state="error">
        <p className={styles.lost} dir="auto">
          {t('Dorvane lost track of this task.')}
        </p>
        <IconButton
          className={styles.stop}
          label={t('Stop the task')}
          onClick={() => void dorvane.agent.cancel()}
        >
          <Square size={11} fill="currentColor" aria-hidden />
        </IconButton>
      </div>
    </div>
  );
}
