// Where a task is typed, with the files that go with it.
import { Paperclip } from 'lucide-react';
import { useRef, type ClipboardEvent, type ReactNode } from 'react';
import { IconButton } from '../../kit/controls/button.tsx';
import { ComposerBox, SendButton } from '../../kit/controls/composer-box.tsx';
import { sendOnEnter } from '../../kit/controls/enter-key.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { FileChips } from './attached-files.tsx';
import styles from './composer.module.css';
import type { ComposerState } from './use-composer.ts';

interface ComposerProps {
  state: ComposerState;
  placeholder: string;
  /** Stands under the field. */
  children: ReactNode;
}

export function Composer({ state, placeholder, children }: ComposerProps) {
  const t = useTranslate();
  const chooser = useRef<HTMLInputElement>(null);
  const { text, files, notice } = state;

  function attachPasted(event: ClipboardEvent): void {
    if (event.clipboardData.files.length === 0) return;
    event.preventDefault();
    files.attach(event.clipboardData.files);
  }

  return (
    <div className={styles.composer}>
      <p role="status" className={styles.notice}>
        {notice}
      </p>
      <ComposerBox className={styles.box}>
        <FileChips files={files} className={styles.files} />
        <input
          ref={chooser}
          type="file"
          multiple
          hidden
          onChange={({ target }) => {
            files.attach(target.files);
            target.value = '';
          }}
        />
        <IconButton quiet label={t('Attach files')} onClick={() => chooser.current?.click()}>
          <Paperclip size={17} aria-hidden />
        </IconButton>
        <textarea
          rows={1}
          dir={text ? 'auto' : undefined}
          aria-label={placeholder}
          placeholder={placeholder}
          value={text}
          onChange={(event) => state.setText(event.target.value)}
          onKeyDown={(event) => sendOnEnter(event, () => state.send())}
          onPaste={attachPasted}
        />
        <SendButton disabled={!state.canSend} onClick={state.send} />
      </ComposerBox>
      <div className={styles.under}>{children}</div>
    </div>
  );
}
