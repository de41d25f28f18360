// Where a question is typed or said.
import { Mic } from 'lucide-react';
import { type KeyboardEvent, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { unfilledBlank } from '../../../../shared/ask/blanks.ts';
import { said } from '../../../../shared/language/said.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { ComposerBox, SendButton, StopButton } from '../../../kit/controls/composer-box.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { classNames } from '../../../kit/styles/class-names.ts';
import styles from './box.module.css';
import { type FieldDictation, useFieldDictation } from './use-field-dictation.ts';

function DictationFailure({ dictation }: { dictation: FieldDictation }) {
  const t = useTranslate();
  const { hasRecording, reason, retry, discard } = dictation;
  const unread = reason
    ? said('Kept for another try — {reason}', { reason })
    : phrase("Couldn't make out the recording.");
  return (
    <>
      {t(hasRecording ? unread : "The microphone isn't available.")}
      {hasRecording && (
        <Button size="sm" variant="ghost" onClick={retry}>
          {t('Try again')}
        </Button>
      )}
      <Button size="sm" variant="ghost" onClick={discard}>
        {t('Dismiss')}
      </Button>
    </>
  );
}

const PLACEHOLDERS: Partial<Record<FieldDictation['state'], string>> = {
  listening: phrase("Listening… press the microphone when you're done"),
  reading: phrase('Writing down what you said…'),
  unheard: phrase('Nothing was heard — try again.'),
};

export interface ComposerHandle {
  focus(): void;
}

interface AskComposerProps {
  value: string;
  onChange: (text: string) => void;
  onSend: (question: string) => void;
  onStop?: () => void;
  busy: boolean;
  /** In English. */
  placeholder: string;
  handle?: Ref<ComposerHandle>;
  autoFocus?: boolean;
}

export function AskComposer(props: AskComposerProps) {
  const { value, onChange, onSend, onStop, busy, placeholder, handle, autoFocus = false } = props;
  const t = useTranslate();
  const box = useRef<HTMLTextAreaElement>(null);
  const [blank, setBlank] = useState<string | null>(null);
  const dictation = useFieldDictation((said) => {
    const before = value.trimEnd();
    onChange(before ? `${before} ${said}` : said);
    box.current?.focus();
  });
  const isListening = dictation.state === 'listening';
  useImperativeHandle(handle, () => ({ focus: () => box.current?.focus() }), []);

  function send(): void {
    const question = value.trim();
    if (!question || busy) return;
    // Who sends it again means it as it stands.
    const missing = blank === null ? unfilledBlank(value) : null;
    setBlank(missing && (missing.name || t('blank')));
    if (missing) {
      box.current?.focus();
      box.current?.setSelectionRange(missing.index, missing.index + missing.length);
    } else onSend(question);
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      send();
    } else if (event.key === 'Escape') {
      if (isListening) dictation.toggle();
      else if (busy) onStop?.();
    }
  }

  const shownPlaceholder = t(PLACEHOLDERS[dictation.state] ?? placeholder);
  const stops = busy && onStop;
  return (
    <div className={styles.composer}>
      <div role="status" className={styles.notice}>
        {dictation.state === 'failed' ? (
          <DictationFailure dictation={dictation} />
        ) : (
          blank !== null && t('Fill in the {name} first.', { name: blank })
        )}
      </div>
      <ComposerBox className={styles.box}>
        <textarea
          ref={box}
          rows={1}
          dir={value ? 'auto' : undefined}
          aria-label={shownPlaceholder}
          placeholder={shownPlaceholder}
          autoFocus={autoFocus}
          value={value}
          onChange={(event) => {
            setBlank(null);
            onChange(event.target.value);
          }}
          onKeyDown={onKeyDown}
        />
        <IconButton
          quiet
          label={t(isListening ? 'Stop listening' : 'Say your question')}
          className={classNames(isListening && styles.listening)}
          aria-pressed={isListening}
          disabled={dictation.state === 'reading'}
          onClick={dictation.toggle}
        >
          <Mic size={17} aria-hidden />
        </IconButton>
        {stops ? (
          <StopButton onClick={stops} />
        ) : (
          <SendButton disabled={busy || !value.trim()} onClick={send} />
        )}
      </ComposerBox>
    </div>
  );
}
