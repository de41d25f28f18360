// One room: who is there, what was said, and the field to say more.
import { Share2 } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { ChatMessage } from '../../../../shared/team/workspace.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { sendOnEnter } from '../../../kit/controls/enter-key.ts';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { ChatShareDialog } from './chat-share-dialog.tsx';
import styles from './chats.module.css';
import { type RoomView, useRoom } from './use-room.ts';

const TYPING_EVERY_MS = 2500;

const SENT_FROM: Record<string, { others: string; own: string }> = {
  phone: { others: phrase('from phone'), own: phrase('Sent from your phone') },
  web: { others: phrase('from web'), own: phrase('Sent from the web') },
  telegram: { others: phrase('from telegram'), own: phrase('Sent from Telegram') },
};

interface ChatPanelProps {
  roomId: string;
  /** The room was taken away. */
  onClosed: (reason: string) => void;
  onShared: () => void;
}

export function ChatPanel({ roomId, onClosed, onShared }: ChatPanelProps) {
  const t = useTranslate();
  const room = useRoom(roomId, onClosed);
  const [sharing, setSharing] = useState(false);
  return (
    <>
      <header className={styles.head}>
        <div>
          <h2>
            <Words text={room.title} />
          </h2>
          <p title={room.online.join(t(', '))}>{onlineText(room.online, t)}</p>
        </div>
        {room.mine && (
          <Button icon={Share2} onClick={() => setSharing(true)}>
            {t('Share')}
          </Button>
        )}
      </header>
      {room.error ? (
        <div className={styles.thread}>
          <Notice tone="warning">{t(room.error)}</Notice>
        </div>
      ) : (
        <Thread room={room} />
      )}
      <ChatComposer />
      {sharing && (
        <ChatShareDialog
          roomId={roomId}
          onClose={() => {
            setSharing(false);
            onShared();
          }}
        />
      )}
    </>
  );
}

function onlineText(online: readonly string[], t: Translate): string {
  const count = online.length === 1 ? t('1 here') : t('{n} here', { n: online.length });
  return [count, online.join(t(', '))].filter(Boolean).join(' · ');
}

function Thread({ room: { messages, you, typing } }: { room: RoomView }) {
  const t = useTranslate();
  const end = useRef<HTMLDivElement>(null);
  useEffect(() => {
    end.current?.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  }, [messages.length]);
  return (
    <div className={styles.thread} role="log">
      {messages.map((message) => (
        <Message key={message.id} message={message} own={message.from === you} />
      ))}
      {typing.length > 0 && (
        <p className={styles.typing}>
          {typing.length === 1
            ? t('{name} is typing…', { name: typing[0] ?? '' })
            : t('{n} people are typing…', { n: typing.length })}
        </p>
      )}
      <div ref={end} />
    </div>
  );
}

function Message({ message, own }: { message: ChatMessage; own: boolean }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { name, via, text, at, seenBy } = message;
  const sent = SENT_FROM[via];
  const time = new Date(at);
  const clock = Number.isNaN(time.getTime()) ? '' : timeOfDay(time, code);
  return (
    <div className={styles.message} data-own={own}>
      {!own && (
        <strong>
          <Words text={name} />
          {sent && ` · ${t(sent.others)}`}
        </strong>
      )}
      <Words as="p" text={text} />
      <small>
        {[clock, own && sent ? t(sent.own) : ''].filter(Boolean).join(' · ')}
        {seenBy.length > 0 && (
          <span title={seenBy.join(t(', '))}> · {t('Seen by {n}', { n: seenBy.length })}</span>
        )}
      </small>
    </div>
  );
}

function ChatComposer() {
  const t = useTranslate();
  const [text, setText] = useState('');
  const [isDown, setDown] = useState(false);
  const toldAt = useRef(0);

  function change(next: string): void {
    setText(next);
    if (Date.now() - toldAt.current <= TYPING_EVERY_MS) return;
    toldAt.current = Date.now();
    void dorvane.teamchat.send({ type: 'typing' });
  }

  async function say(): Promise<void> {
    const words = text.trim();
    if (!words) return;
    const sent = await dorvane.teamchat.send({ type: 'say', text: words }).catch(() => false);
    setDown(!sent);
    // What was typed meanwhile stays.
    if (sent) setText((now) => (now === text ? '' : now));
  }

  return (
    <div className={styles.composer}>
      {isDown && (
        <Notice tone="warning">{t('Not sent: the chat is not connected. Try again in a moment.')}</Notice>
      )}
      <TextArea
        label={t('Message')}
        hideLabel
        rows={1}
        placeholder={t('Message the team — write @dorvane to ask the AI')}
        value={text}
        onChange={change}
        onKeyDown={(event) => sendOnEnter(event, () => void say())}
      />
      <Button variant="primary" disabled={!text.trim()} onClick={() => void say()}>
        {t('Send')}
      </Button>
    </div>
  );
}
