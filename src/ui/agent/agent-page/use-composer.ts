// The composer's text and files, and sending them without ever losing either.
import { useRef, useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { dorvane } from '../../kit/bridge.ts';
import { keptState } from '../../kit/data/kept-state.ts';
import { DID_NOT_WORK } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { keptFiles, NOT_ATTACHED } from './attached-files.tsx';

const MOST_FILES = 10;

const useText = keptState('');
const useFiles = keptFiles(MOST_FILES);

/** `deliver` gives a notice, if it has one, and throws when the task did not arrive. */
export function useComposer(deliver: (task: string) => Promise<string | undefined>, onFailure: () => void) {
  const t = useTranslate();
  const [text, changeText] = useText();
  const files = useFiles();
  const [notice, setNotice] = useState<string>();
  const isSending = useRef(false);
  const canSend = text.trim() !== '' || files.paths.length > 0;

  async function sendFromComposer(): Promise<void> {
    if (!canSend || isSending.current) return;
    isSending.current = true;
    const typed = text.trim();
    const { paths } = files;
    setNotice(undefined);
    changeText(() => '');
    files.change(() => []);
    try {
      const words = typed || t('Work with these files');
      setNotice(await deliver(await dorvane.agent.withFiles(words, paths)));
    } catch (error) {
      onFailure();
      setNotice(t(ipcErrorText(error, DID_NOT_WORK)));
      changeText((since) => since || typed);
      files.change((since) => (since.length > 0 ? since : paths));
    } finally {
      isSending.current = false;
    }
  }

  return {
    text,
    setText: (typed: string) => changeText(() => typed),
    files,
    notice: files.hasFailed ? t(NOT_ATTACHED) : notice,
    canSend,
    send: () => void sendFromComposer(),
  };
}

export type ComposerState = ReturnType<typeof useComposer>;
