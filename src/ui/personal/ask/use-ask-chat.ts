// The chat on the page, and the one question that can be under way in it.
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type AskActionResult, ASK_ACTION_MESSAGES, type AskSendReply } from '../../../shared/ask/actions.ts';
import type { AskChat, AskStatus } from '../../../shared/ask/records.ts';
import { combinedUndo } from '../../../shared/basics/emitter.ts';
import { newId } from '../../../shared/basics/ids.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { keepStudyChat, markStudyDay } from './hand-over.ts';

const BROKE = phrase(
  'Something went wrong looking through your meetings, notes and apps. Your question is still here.',
);

interface Pending {
  id: string;
  question: string;
  /** The answer as far as it has come. */
  draft: string;
  status: AskStatus | null;
}

/** What is said above the box of the last thing that was asked. Messages are in English. */
type AskNote =
  /** `question` can be asked again; it is null for what was no question. */
  | { kind: 'problem'; message: Sayable; question: string | null }
  /** The question is back in the box. */
  | { kind: 'stopped' }
  /** Of an action that was asked for in words. */
  | { kind: 'result'; result: AskActionResult };

export interface AskChatState {
  chat: AskChat | null;
  pending: Pending | null;
  note: AskNote | null;
  setNote: (note: AskNote | null) => void;
  text: string;
  setText: (text: string) => void;
  /** Grows whenever the list of chats must be read again. */
  version: number;
  ask: (question: string) => void;
  stop: () => void;
  /** False when that chat is gone. */
  open: (id: string) => Promise<boolean>;
  close: () => void;
}

/** What a reply leaves to be said; null when the answer speaks for itself. */
function noteOf(
  { ok, message, action }: AskSendReply,
  question: string,
  wasStopped: boolean,
): AskNote | null {
  if (action) return { kind: 'result', result: action };
  if (ok) return null;
  return wasStopped || !message ? { kind: 'stopped' } : { kind: 'problem', message, question };
}

function wantsQuestionBack({ ok, action }: AskSendReply): boolean {
  return action ? !action.ok && action.message === ASK_ACTION_MESSAGES.whenMissing : !ok;
}

export function useAskChat(study: boolean): AskChatState {
  const [chat, setChat] = useState<AskChat | null>(null);
  const [pending, setPending] = useState<Pending | null>(null);
  const [note, setNote] = useState<AskNote | null>(null);
  const [text, setText] = useState('');
  const [version, setVersion] = useState(0);
  /** Known at once, unlike the state, to whatever answers between two drawings. */
  const current = useRef({ chatId: '', requestId: '', wasStopped: false });

  const follow = useEffectEvent(() => {
    const update = (id: string, patch: Partial<Pending>) =>
      setPending((before) => (before?.id === id ? { ...before, ...patch } : before));
    return [
      dorvane.meet.onAskProgress((id, draft) => update(id, { draft })),
      dorvane.meet.onAskStatus((id, status) => update(id, { status })),
      dorvane.meet.onAskChatUpdated((id) => {
        setVersion((count) => count + 1);
        if (current.current.chatId === id) void refresh(id);
      }),
    ];
  });
  useEffect(() => {
    const undos = follow();
    return combinedUndo(undos);
  }, []);

  async function refresh(id: string): Promise<void> {
    const changed = await dorvane.meet.askChat(id).catch(() => null);
    if (changed && current.current.chatId === id) setChat(changed);
  }

  function show(next: AskChat | null): void {
    current.current.chatId = next?.id ?? '';
    setChat(next);
    if (study) keepStudyChat(next?.id ?? '');
  }

  async function send(question: string, id: string): Promise<void> {
    const { chatId } = current.current;
    const reply = await dorvane.meet
      .askInChat(chatId || null, question, id, study)
      .catch((): AskSendReply => ({ ok: false, message: BROKE, chat: null }));
    if (reply.ok && reply.chat && !reply.action) {
      show(reply.chat);
      setVersion((count) => count + 1);
    }
    if (wantsQuestionBack(reply)) setText((typed) => (typed.trim() ? typed : question));
    setNote(noteOf(reply, question, current.current.wasStopped));
    current.current.requestId = '';
    setPending(null);
  }

  function ask(words: string): void {
    const question = words.trim();
    if (!question || current.current.requestId) return;
    const id = newId('ask');
    Object.assign(current.current, { requestId: id, wasStopped: false });
    setNote(null);
    setText('');
    setPending({ id, question, draft: '', status: null });
    if (study) markStudyDay();
    void send(question, id);
  }

  function stop(): void {
    const { requestId } = current.current;
    if (!requestId) return;
    current.current.wasStopped = true;
    dorvane.meet.cancelAsk(requestId).catch(() => {});
  }

  async function open(id: string): Promise<boolean> {
    const found = await dorvane.meet.askChat(id).catch(() => null);
    if (!found || current.current.requestId) return false;
    show(found);
    setNote(null);
    return true;
  }

  function close(): void {
    show(null);
    setNote(null);
  }

  return { chat, pending, note, setNote, text, setText, version, ask, stop, open, close };
}
