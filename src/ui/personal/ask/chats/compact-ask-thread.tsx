// Questions and answers about one meeting, without a history of chats.
import { useEffect, useRef, useState } from 'react';
import type { AskCitation, AskTurn } from '../../../../shared/ask/records.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { AnswerText, CopyAnswerButton } from '../answer/answer-text.tsx';
import { AskComposer } from '../box/ask-composer.tsx';
import { PresetButtons } from '../box/preset-buttons.tsx';
import { PresetSlotForm } from '../box/preset-slot-form.tsx';
import type { Preset } from '../presets.ts';
import styles from './compact-ask-thread.module.css';

interface CompactAskThreadProps {
  turns: readonly AskTurn[];
  busy: boolean;
  /** These texts are given in English. */
  error: Sayable;
  placeholder: string;
  emptyHint: string;
  recipes: readonly Preset[];
  /** True when the question was answered. */
  onAsk: (question: string) => Promise<boolean>;
  onCite: (citation: AskCitation) => void;
  onClear?: () => void;
}

export function CompactAskThread(props: CompactAskThreadProps) {
  const { turns, busy, error, recipes, placeholder, emptyHint, onAsk, onCite, onClear } = props;
  const t = useTranslate();
  const [text, setText] = useState('');
  const [pending, setPending] = useState('');
  const [prompt, setPrompt] = useState<string | null>(null);
  const end = useRef<HTMLDivElement>(null);

  // Newer browsers answer with a promise, which is no way to undo an effect.
  useEffect(() => {
    end.current?.scrollIntoView({ block: 'nearest' });
  }, [turns.length, busy]);

  async function ask(words: string): Promise<void> {
    const question = words.trim();
    if (!question || busy) return;
    setPrompt(null);
    setPending(question);
    setText('');
    const isAnswered = await onAsk(question).catch(() => false);
    setPending('');
    if (!isAnswered) setText(question);
  }

  return (
    <div className={styles.thread}>
      {turns.map((turn) =>
        turn.role === 'user' ? (
          <Words as="p" key={turn.id} className={styles.question} text={turn.text} />
        ) : (
          <div key={turn.id}>
            <AnswerText text={turn.text} citations={turn.citations} onCite={onCite} />
            <CopyAnswerButton text={turn.text} />
          </div>
        ),
      )}
      {pending && <Words as="p" className={styles.question} text={pending} />}
      {busy && <p className={styles.hint}>{t('Reading this meeting')}…</p>}
      {turns.length === 0 && !pending && !busy && <p className={styles.hint}>{t(emptyHint)}</p>}
      <div ref={end} />
      {error && <Notice tone="danger">{t(error)}</Notice>}
      {prompt === null ? (
        <PresetButtons
          recipes={recipes}
          disabled={busy}
          onAsk={(question) => void ask(question)}
          onFill={setPrompt}
        />
      ) : (
        <PresetSlotForm
          key={prompt}
          prompt={prompt}
          onSend={(question) => void ask(question)}
          onCancel={() => setPrompt(null)}
        />
      )}
      <AskComposer
        value={text}
        onChange={setText}
        onSend={(question) => void ask(question)}
        busy={busy}
        placeholder={placeholder}
      />
      {onClear && turns.length > 0 && (
        <Button size="sm" variant="ghost" disabled={busy} onClick={onClear}>
          {t('Clear this chat')}
        </Button>
      )}
    </div>
  );
}
