// The composer's text and attachments, and sending them without ever losing either.
import { useRef, useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { dorvane } from '../../kit/bridge.ts';
import { keptState } from '../../kit/data/kept-state.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';

const MOST_ATTACHMENTS = 10;

export const DID_NOT_WORK = phrase('That did not work.');

export interface Attachment {
  name: string;
  path: string;
}

const useText = keptState('');
const useAttachments = keptState<Attachment[]>([]);

/** A pasted picture is not a file yet, and is saved as one. */
async function pathOf(file: File): Promise<string> {
  const path = dorvane.agent.pathForFile(file);
  if (path || !file.type.startsWith('image/')) return path;
  const bytes = new Uint8Array(await file.arrayBuffer());
  const saved = await dorvane.agent.savePasted(file.name || 'pasted.png', file.type, bytes);
  return saved.ok ? saved.path : '';
}

/** `deliver` gives a notice, if it has one, and throws when the task did not arrive. */
export function useComposer(deliver: (task: string) => Promise<string | undefined>, onFailure: () => void) {
  const t = useTranslate();
  const [text, changeText] = useText();
  const [attachments, changeAttachments] = useAttachments();
  const [notice, setNotice] = useState<string>();
  const isSending = useRef(false);
  const canSend = text.trim() !== '' || attachments.length > 0;

  async function attachFiles(files: File[]): Promise<void> {
    const added: Attachment[] = [];
    for (const file of files) {
      const path = await pathOf(file).catch(() => '');
      if (path) added.push({ name: file.name || path.split(/[\\/]/).at(-1) || 'file', path });
    }
    changeAttachments((present) => [...present, ...added].slice(0, MOST_ATTACHMENTS));
  }

  async function sendFromComposer(): Promise<void> {
    if (!canSend || isSending.current) return;
    isSending.current = true;
    const typed = text.trim();
    setNotice(undefined);
    changeText(() => '');
    changeAttachments(() => []);
    try {
      const words = typed || t('Work with these files');
      const paths = attachments.map(({ path }) => path);
      setNotice(await deliver(paths.length > 0 ? await dorvane.agent.withFiles(words, paths) : words));
    } catch (error) {
      onFailure();
      setNotice(t(ipcErrorText(error, DID_NOT_WORK)));
      changeText((since) => since || typed);
      changeAttachments((since) => (since.length > 0 ? since : attachments));
    } finally {
      isSending.current = false;
    }
  }

  return {
    text,
    setText: (typed: string) => changeText(() => typed),
    attachments,
    notice,
    canSend,
    attach: (files: FileList | null) => void attachFiles([...(files ?? [])]),
    detach: (path: string) => changeAttachments((present) => present.filter((other) => other.path !== path)),
    send: () => void sendFromComposer(),
  };
}

export type ComposerState = ReturnType<typeof useComposer>;
