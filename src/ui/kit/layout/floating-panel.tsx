// The frame of a small floating window that asks for the height of its content: a header, a list that scrolls when
// the window cannot grow any further, and what stands above and below it.
import { X } from 'lucide-react';
import { useEffectEvent, useLayoutEffect, useRef, type ReactNode } from 'react';
import { naturalPanelHeight } from '../../../shared/panels/dock.ts';
import { IconButton } from '../controls/button.tsx';
import { DeletionOffers } from '../controls/deletions.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import styles from './floating-panel.module.css';

/** The transparent margin around the panel, above and below together. */
const MARGINS_PX = 16;

interface FloatingPanelProps {
  title: string;
  badge?: ReactNode;
  /** The close button's tooltip, where it says more than "Close". */
  closeTitle?: string;
  above?: ReactNode;
  below?: ReactNode;
  onClose: () => void;
  onHeight: (height: number) => void;
  children: ReactNode;
}

export function FloatingPanel({
  title,
  badge,
  closeTitle,
  above,
  below,
  onClose,
  onHeight,
  children,
}: FloatingPanelProps) {
  const t = useTranslate();
  const shell = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);

  const askForHeight = useEffectEvent(() => {
    if (!shell.current || !scroller.current) return;
    const { clientHeight, scrollHeight } = scroller.current;
    onHeight(
      naturalPanelHeight(shell.current.getBoundingClientRect().height, clientHeight, scrollHeight) +
        MARGINS_PX,
    );
  });

  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => askForHeight());
    for (const { current } of [shell, scroller, content]) if (current) observer.observe(current);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={shell} role="dialog" className={styles.panel} aria-label={title} data-surface="dark">
      <div className={styles.header}>
        <h1>{title}</h1>
        {badge}
        <IconButton
          quiet
          className={styles.close}
          label={t('Close')}
          title={closeTitle ?? t('Close')}
          onClick={onClose}
        >
          <X size={16} aria-hidden />
        </IconButton>
      </div>
      {above}
      <div ref={scroller} className={styles.scroller}>
        <div ref={content}>{children}</div>
      </div>
      <DeletionOffers />
      {below}
    </div>
  );
}
