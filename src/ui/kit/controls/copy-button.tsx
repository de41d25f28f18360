// The page's one way of writing the clipboard, and a button that confirms it for a moment.
import { Check, Copy } from 'lucide-react';
import { useState, type MouseEvent } from 'react';
import { dorvane } from '../bridge.ts';
import { useSignalAfter } from '../data/use-timers.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './copy-button.module.css';

export const COPIED_MS = 1600;

/** Never throws. The web view's own clipboard is tried only when the main process could not write the system's. */
export async function copyText(text: string | null | undefined): Promise<boolean> {
  if (!text?.trim()) return false;
  try {
    if (await dorvane.clipboard.write(text)) return true;
  } catch {
    // The main process could not be asked.
  }
  return copyInWebView(text);
}

async function copyInWebView(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

interface CopyButtonProps {
  text: string | null | undefined;
  /** In English. */
  label?: string;
  size?: number;
  /** Faint until its row is hovered or it has the focus. */
  reveal?: boolean;
}

export function CopyButton(props: CopyButtonProps) {
  const { text, label = 'Copy', size = 14, reveal } = props;
  const t = useTranslate();
  const [copied, setCopied] = useState(false);

  useSignalAfter(copied, COPIED_MS, () => setCopied(false));

  async function copy(event: MouseEvent) {
    event.stopPropagation();
    if (await copyText(text)) setCopied(true);
  }

  const name = t(copied ? 'Copied' : label);
  return (
    <>
      <button
        type="button"
        className={classNames(styles.copy, copied ? styles.copied : reveal && styles.reveal)}
        title={name}
        aria-label={name}
        disabled={!text?.trim()}
        onClick={(event) => void copy(event)}
      >
        {copied ? <Check size={size} strokeWidth={2.4} aria-hidden /> : <Copy size={size} aria-hidden />}
      </button>
      <span role="status" className="visually-hidden">
        {copied && t('Copied')}
      </span>
    </>
  );
}
