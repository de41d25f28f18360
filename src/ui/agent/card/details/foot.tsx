// Under a finished run: its stamp, and the buttons that copy.
import { Check, Copy, Keyboard } from 'lucide-react';
import { useState } from 'react';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { markdownToPlain } from '../../../../shared/markdown/plain-text.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { copyText } from '../../../kit/controls/copy-button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import styles from './details.module.css';

export function Foot({ run, peeking }: { run: AgentRun; peeking: boolean }) {
  const t = useTranslate();
  const [copied, setCopied] = useState(false);
  const answer = runAnswer(run, t);
  return (
    <div className={styles.foot}>
      {(run.phase === 'done' || run.endedAs) && !run.handoff && (
        <span className={styles.stamp} data-partly={run.endedAs !== undefined}>
          {!run.endedAs && <Check size={13} strokeWidth={3} aria-hidden />}
          {t(run.endedAs ?? 'Done')}
        </span>
      )}
      {answer && !peeking && (
        <Button
          variant="ghost"
          size="sm"
          icon={copied ? Check : Copy}
          title={t('Copy the answer')}
          onClick={() => void copyText(markdownToPlain(answer) || answer).then(setCopied)}
        >
          {copied ? t('Copied') : t('Copy')}
        </Button>
      )}
    </div>
  );
}

export function KeyTraceButton() {
  const t = useTranslate();
  const [copied, setCopied] = useState(false);
  const copy = () =>
    dorvane.agent
      .keyTrace()
      .then(({ text }) => copyText(text))
      .then(setCopied, () => undefined);
  return (
    <Button
      variant="ghost"
      size="sm"
      className={styles.keyTrace}
      icon={Keyboard}
      title={t('Copy the raw key events these hotkeys saw')}
      onClick={() => void copy()}
    >
      {t(copied ? 'Key trace copied' : 'Copy key trace')}
    </Button>
  );
}
