// Talking to the run in front by hand: the choices of its question, and the text box.
import { ArrowUp, Mic } from 'lucide-react';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { runAnswer } from '../../../../shared/agent/tasks/run-answer.ts';
import { readyAnswers } from '../../../../shared/language/open-question.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { sendOnEnter } from '../../../kit/controls/enter-key.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import type { CardView } from '../card-state.ts';
import { takeInput } from '../window/card-input.ts';
import styles from './details.module.css';
import type { PanelState } from './use-panel-state.ts';

export function Question({ run, panel }: { run: AgentRun; panel: PanelState }) {
  const t = useTranslate();
  const question = runAnswer({ result: run.question, closing: run.closing }, t);
  function choose(option: string): void {
    panel.setText('');
    panel.endInput();
    void dorvane.agent.answer(run.id, option);
  }
  return (
    <>
      <Words as="h2" className={styles.headline} text={question} />
      <div className={styles.options}>
        {readyAnswers(question, run.options).map((option, index) => (
          <Words as="button" key={index} type="button" onClick={() => choose(option)} text={option} />
        ))}
      </div>
    </>
  );
}

export function Composer({ run, view, panel }: { run: AgentRun; view: CardView; panel: PanelState }) {
  const t = useTranslate();
  const { text, setText, textBox, endInput } = panel;
  const isAsking = run.phase === 'ask';
  const notAsking = view.finished ? t('Ask a follow-up') : t('Tell it something while it works');
  const placeholder = isAsking ? t('Type your answer') : notAsking;

  function send(): void {
    const words = text.trim();
    if (!words) return;
    setText('');
    textBox.current?.blur();
    endInput();
    void (isAsking ? dorvane.agent.answer(run.id, words) : dorvane.agent.message(run.id, words));
  }

  return (
    <div className={styles.composer}>
      <textarea
        ref={textBox}
        rows={1}
        dir="auto"
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => sendOnEnter(event, send)}
        onFocus={takeInput}
        // A window that cannot have the keyboard gives its fields no focus event.
        onPointerDown={takeInput}
      />
      <IconButton quiet label={t('Say it instead')} onClick={() => void dorvane.agent.listen(run.id)}>
        <Mic size={16} aria-hidden />
      </IconButton>
      <IconButton className={styles.send} label={t('Send')} disabled={!text.trim()} onClick={send}>
        <ArrowUp size={16} strokeWidth={2.5} aria-hidden />
      </IconButton>
    </div>
  );
}
