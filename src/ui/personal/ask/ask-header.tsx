// The Ask page's head: the chat's title, and what can be done with the whole chat.
import { MessagesSquare, Share2, Smartphone } from 'lucide-react';
import { useState } from 'react';
import { Button, LinkButton } from '../../kit/controls/button.tsx';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { IncognitoToggle } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { OneLine } from '../../kit/language/one-line.tsx';
import styles from './ask-page.module.css';
import { NewChatButton } from './chats/new-chat-button.tsx';
import { shareChat } from './share-chat.ts';
import { StreakChip } from './streak-chip.tsx';
import type { AskChatState } from './use-ask-chat.ts';

function ShareButtons({ state: { chat, setNote } }: { state: AskChatState }) {
  const t = useTranslate();
  const [busy, setBusy] = useState(false);
  // Both lead into a team chat.
  const isLocal = useIsLocal();
  if (isLocal || !chat?.turns.length) return null;
  async function share(everywhere: boolean): Promise<void> {
    if (!chat) return;
    setBusy(true);
    const message = await shareChat(chat, everywhere, t);
    if (message) setNote({ kind: 'problem', message, question: null });
    setBusy(false);
  }
  return (
    <>
      <Button
        icon={Share2}
        disabled={busy}
        title={t('Share this chat with your team or by email')}
        onClick={() => void share(false)}
      >
        {t('Share')}
      </Button>
      <Button
        icon={Smartphone}
        disabled={busy}
        title={t('Keep talking from your phone, the web or Telegram')}
        onClick={() => void share(true)}
      >
        {t('Continue anywhere')}
      </Button>
    </>
  );
}

interface AskHeaderProps {
  study: boolean;
  title: string;
  state: AskChatState;
  canBegin: boolean;
  onBegin: () => void;
  onShowChats: () => void;
}

export function AskHeader({ study, title, state, canBegin, onBegin, onShowChats }: AskHeaderProps) {
  const t = useTranslate();
  return (
    <header className={styles.header}>
      <Button
        className={styles.showChats}
        icon={MessagesSquare}
        aria-label={t('Show chats')}
        title={`${t('Show chats')} (Ctrl+K)`}
        onClick={onShowChats}
      >
        {t('Chats')}
      </Button>
      <OneLine as="h1" text={title} />
      {!study && (
        <>
          <LinkButton
            href="#/agent"
            variant="ghost"
            className={styles.agentLink}
            title={t('Give the agent a task on the Agent page')}
          >
            {t('Agent page')}
          </LinkButton>
          <ShareButtons state={state} />
          <IncognitoToggle />
        </>
      )}
      <StreakChip study={study} />
      {state.chat && <NewChatButton className={styles.newChat} disabled={!canBegin} onClick={onBegin} />}
    </header>
  );
}
