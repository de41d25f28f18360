// The rounded box in which a message is written: a text area, with round buttons beside it.
import { ArrowUp, Square } from 'lucide-react';
import type { ComponentProps } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import { IconButton } from './button.tsx';
import styles from './composer-box.module.css';

export function ComposerBox({ className, ...rest }: ComponentProps<'div'>) {
  return <div className={classNames(styles.box, className)} {...rest} />;
}

interface SendButtonProps {
  disabled: boolean;
  onClick: () => void;
}

export function SendButton({ disabled, onClick }: SendButtonProps) {
  const t = useTranslate();
  return (
    <IconButton className={styles.main} label={t('Send')} disabled={disabled} onClick={onClick}>
      <ArrowUp size={18} strokeWidth={2.4} aria-hidden />
    </IconButton>
  );
}

/** Takes the place of the send button while an answer is on its way. */
export function StopButton({ onClick }: Pick<SendButtonProps, 'onClick'>) {
  const t = useTranslate();
  return (
    <IconButton className={styles.main} label={t('Stop')} onClick={onClick}>
      <Square size={14} fill="currentColor" aria-hidden />
    </IconButton>
  );
}
