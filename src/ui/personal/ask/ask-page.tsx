// The Ask page, where questions about the user's own records are answered; and the Study page, its teacher.
import { ArrowDown } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { chatTitle } from '../../../shared/ask/chat-list.ts';
import type { AskCitation } from '../../../shared/ask/records.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { isOnTour } from '../../kit/data/use-visit.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Page } from '../../kit/layout/page.tsx';
import { Notice } from '../../kit/status/states.tsx';
import type { PageProps } from '../../shell/page-props.ts';
import { THREAD_ATTRIBUTE } from './actions/more-actions-menu.tsx';
import { SourceSheet } from './answer/source-sheet.tsx';
import { AskHeader } from './ask-header.tsx';
import { AskNotes } from './ask-notes.tsx';
import styles from './ask-page.module.css';
import { AskComposer, type ComposerHandle } from './box/ask-composer.tsx';
import { PresetSlotForm } from './box/preset-slot-form.tsx';
import { ChatHistorySheet } from './chats/chat-history-sheet.tsx';
import { ChatList } from './chats/chat-list.tsx';
import { NewChatButton } from './chats/new-chat-button.tsx';
import { openWrapAt, studyChatId, takeAskSeed, takeStudySeed } from './hand-over.ts';
import { Thread } from './thread.tsx';
import { useAskChat } from './use-ask-chat.ts';
import { useStickToEnd } from './use-stick-to-end.ts';
import { ASK_TEXTS, Welcome } from './welcome.tsx';

/** Below it there is no room for the chats beside the thread. */
const NARROW = '(max-width: 1000px)';

/** Ctrl+N begins a chat, and Ctrl+K looks for one. */
function useChatKeys(onNew: () => void, onSearch: () => void): void {
  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent) || event.altKey || event.shiftKey) return;
    if (!event.ctrlKey && !event.metaKey) return;
    const key = event.key.toLowerCase();
    if (key !== 'n' && key !== 'k') return;
    event.preventDefault();
    if (key === 'n') onNew();
    else onSearch();
  });
}

interface ChatRailProps {
  canBegin: boolean;
  onBegin: () => void;
  /** The chats. */
  children: ReactNode;
}

function ChatRail({ canBegin, onBegin, children }: ChatRailProps) {
  const t = useTranslate();
  return (
    <aside className={styles.rail} aria-label={t('Chat history')}>
      <div className={styles.railTitle}>
        <h2>{t('Chats')}</h2>
        <NewChatButton size="sm" disabled={!canBegin} onClick={onBegin} />
      </div>
      {children}
    </aside>
  );
}

export function AskPage({ study = false }: PageProps & { study?: boolean }) {
  const t = useTranslate();
  const texts = study ? ASK_TEXTS.study : ASK_TEXTS.ask;
  const state = useAskChat(study);
  const { chat, pending, text, version, setText, ask, stop, open, close } = state;
  const [seed] = useState(() => {
    const topic = study ? takeStudySeed() : '';
    return study ? topic && `Teach me ${topic}` : takeAskSeed();
  });
  const [prompt, setPrompt] = useState<string | null>(null);
  const [showsChats, setShowsChats] = useState(false);
  const [source, setSource] = useState<AskCitation | null>(null);
  const box = useRef<ComposerHandle>(null);
  const search = useRef<HTMLInputElement>(null);
  const { scroller, content, isAtEnd, onScroll, toEnd } = useStickToEnd();

  const busy = pending !== null;
  const isEmpty = !chat?.turns.length && !busy;
  const canBegin = !busy && chat !== null;
  const title = chat?.title ?? (pending ? chatTitle(pending.question) : texts.title);

  function send(question: string): void {
    setPrompt(null);
    ask(question);
    toEnd();
  }

  function begin(): void {
    if (busy) return;
    close();
    setPrompt(null);
    setText('');
    setShowsChats(false);
    box.current?.focus();
  }

  async function openChat(id: string): Promise<void> {
    if (!(await open(id))) return;
    setPrompt(null);
    setShowsChats(false);
    toEnd();
    if (!isOnTour()) box.current?.focus();
  }

  const arrive = useEffectEvent(() => {
    if (seed) send(seed);
    else if (study && studyChatId()) void openChat(studyChatId());
  });
  // Not while the page is still being mounted: what it asks changes the page itself.
  useEffect(() => {
    const timer = setTimeout(() => arrive());
    return () => clearTimeout(timer);
  }, []);

  useChatKeys(begin, () => {
    if (matchMedia(NARROW).matches) setShowsChats(true);
    else search.current?.focus();
  });

  const openMoment = useAction(openWrapAt);
  function openCitation(citation: AskCitation): void {
    if (citation.kind === 'segment') openMoment.run(citation);
    else setSource(citation);
  }

  const list = {
    activeId: chat?.id ?? null,
    busy,
    version,
    onOpen: (id: string) => void openChat(id),
    onDeleted: (id: string) => {
      if (id === chat?.id) close();
    },
  };

  return (
    <Page width="fill" className={styles.page}>
      <ChatRail canBegin={canBegin} onBegin={begin}>
        <ChatList {...list} searchField={search} />
      </ChatRail>

      <section className={styles.conversation} aria-label={t(texts.title)}>
        <AskHeader
          study={study}
          title={chat || pending ? title : t(title)}
          state={state}
          canBegin={canBegin}
          onBegin={begin}
          onShowChats={() => setShowsChats(true)}
        />

        <div ref={scroller} className={styles.scroller} onScroll={onScroll} {...THREAD_ATTRIBUTE}>
          <div ref={content} className={isEmpty ? styles.welcome : styles.thread}>
            {isEmpty ? (
              <Welcome texts={texts} isFilling={prompt !== null} onAsk={send} onFill={setPrompt} />
            ) : (
              <Thread state={{ ...state, ask: send }} onOpen={openCitation} />
            )}
          </div>
        </div>

        <div className={styles.dock}>
          {!isEmpty && !isAtEnd && (
            <Button size="sm" className={styles.toEnd} icon={ArrowDown} onClick={() => toEnd('smooth')}>
              {t('Jump to the latest')}
            </Button>
          )}
          {openMoment.error && <Notice tone="danger">{t(openMoment.error)}</Notice>}
          <AskNotes state={state} onAsk={send} />
          {prompt !== null && (
            <PresetSlotForm key={prompt} prompt={prompt} onSend={send} onCancel={() => setPrompt(null)} />
          )}
          <AskComposer
            value={text}
            onChange={(words) => {
              if (state.note?.kind === 'stopped') state.setNote(null);
              openMoment.clearError();
              setText(words);
            }}
            onSend={send}
            onStop={stop}
            busy={busy}
            placeholder={isEmpty ? texts.firstPlaceholder : texts.placeholder}
            handle={box}
            autoFocus={!isOnTour()}
          />
          <p className={styles.keys}>{t('Enter to send · Shift+Enter for a new line')}</p>
        </div>
      </section>

      {showsChats && (
        <ChatHistorySheet {...list} onClose={() => setShowsChats(false)} onNew={begin} canNew={canBegin} />
      )}
      {source && <SourceSheet citation={source} onClose={() => setSource(null)} />}
    </Page>
  );
}

export function StudyPage(props: PageProps) {
  return <AskPage {...props} study />;
}
