// The user's chats with Ask, by age, to open, search and delete.
import { Trash2 } from 'lucide-react';
import { type Ref, useState } from 'react';
import { agentLineFor } from '../../../../shared/ask/agent-turns.ts';
import { type ChatGroup, groupChats } from '../../../../shared/ask/chat-list.ts';
import type { AskChatSummary } from '../../../../shared/ask/records.ts';
import { MAX_CHATS } from '../../../../shared/ask/stored-chat.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { SearchField } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSignalAfter, useToday } from '../../../kit/data/use-timers.ts';
import { useEmptyText } from '../../../kit/incognito/incognito.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import styles from './chats.module.css';

const SEARCH_REST_MS = 140;

const chatGroupLabels: Record<ChatGroup, string> = {
  today: phrase('Today'),
  yesterday: phrase('Yesterday'),
  week: phrase('Previous 7 days'),
  month: phrase('Previous 30 days'),
  older: phrase('Older'),
};

/** The hour for the last two days, and the date before them. */
function chatTimeLabel(updatedAt: string, group: ChatGroup, language: string): string {
  const date = new Date(updatedAt);
  if (Number.isNaN(date.getTime())) return '';
  const isRecent = group === 'today' || group === 'yesterday';
  const isThisYear = date.getFullYear() === new Date().getFullYear();
  const form: Intl.DateTimeFormatOptions = isRecent
    ? { hour: 'numeric', minute: '2-digit' }
    : { day: 'numeric', month: 'short', ...(!isThisYear && { year: 'numeric' }) };
  return orElse(() => date.toLocaleString(localeFor(language), form), date.toDateString());
}

export interface ChatListProps {
  activeId: string | null;
  busy: boolean;
  /** The list is read again whenever it changes. */
  version: number;
  autoFocus?: boolean;
  onOpen: (id: string) => void;
  onDeleted: (id: string) => void;
  searchField?: Ref<HTMLInputElement>;
}

interface RowProps extends Pick<ChatListProps, 'busy' | 'onOpen'> {
  chat: AskChatSummary;
  group: ChatGroup;
  isActive: boolean;
  onDelete: () => void;
}

function ChatRow({ chat, group, isActive, busy, onOpen, onDelete }: RowProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const [confirms, setConfirms] = useState(false);
  const { id, title, updatedAt, preview } = chat;
  if (confirms)
    return (
      <li className={styles.confirm}>
        <span>{t('Delete this chat?')}</span>
        <Button size="sm" onClick={() => setConfirms(false)}>
          {t('Cancel')}
        </Button>
        <Button size="sm" variant="danger" autoFocus onClick={onDelete}>
          {t('Delete')}
        </Button>
      </li>
    );
  const line = agentLineFor(preview);
  return (
    <li className={styles.row}>
      <button type="button" aria-current={isActive || undefined} disabled={busy} onClick={() => onOpen(id)}>
        <OneLine as="b" text={title} />
        <time dateTime={updatedAt}>{chatTimeLabel(updatedAt, group, code)}</time>
        <OneLine as="small" text={line ? t(line) : preview} />
      </button>
      <IconButton
        quiet
        label={t('Delete this chat')}
        disabled={busy && isActive}
        onClick={() => setConfirms(true)}
      >
        <Trash2 size={14} aria-hidden />
      </IconButton>
    </li>
  );
}

export function ChatList(props: ChatListProps) {
  const { activeId, busy, version, autoFocus, onOpen, onDeleted, searchField } = props;
  const t = useTranslate();
  const nothing = useEmptyText(phrase('Your chats will be kept here.'));
  useToday();
  const [query, setQuery] = useState('');
  const [rested, setRested] = useState('');
  useSignalAfter(query, SEARCH_REST_MS, () => setRested(query));
  const wanted = query && rested;
  const { data, error, set } = useBridgeData(() => dorvane.meet.askChats(wanted), {
    key: `${version} ${wanted}`,
    // Also said when a locked keyring has opened.
    reloadOn: (reload) => dorvane.account.onChanged(() => reload()),
  });
  const chats = data ?? (error === undefined ? undefined : []);

  async function remove(id: string): Promise<void> {
    const left = await dorvane.meet.deleteAskChat(id).catch(() => null);
    if (!left) return;
    const listed = new Set(chats?.map((chat) => chat.id));
    set(wanted ? left.filter((chat) => listed.has(chat.id)) : left);
    onDeleted(id);
  }

  function content() {
    if (!chats) return <p className={styles.empty}>{t('Loading…')}</p>;
    if (error) return <p className={styles.empty}>{t(error)}</p>;
    if (chats.length === 0)
      return <p className={styles.empty}>{t(wanted ? 'No chats match that.' : nothing)}</p>;
    return (
      <FirstRows items={chats} reach={chats.findIndex(({ id }) => id === activeId)}>
        {(rows) =>
          groupChats(rows, new Date()).map(({ group, chats: held }) => (
            <section key={group}>
              <h3>{t(chatGroupLabels[group])}</h3>
              <ul>
                {held.map((chat) => (
                  <ChatRow
                    key={chat.id}
                    {...{ chat, group, busy, onOpen }}
                    isActive={chat.id === activeId}
                    onDelete={() => void remove(chat.id)}
                  />
                ))}
              </ul>
            </section>
          ))
        }
      </FirstRows>
    );
  }

  return (
    <div className={styles.chats}>
      <SearchField
        label={t('Search your chats')}
        value={query}
        onChange={setQuery}
        autoFocus={autoFocus}
        ref={searchField}
        onKeyDown={(event) => {
          if (event.key !== 'Escape' || !query) return;
          event.preventDefault();
          event.stopPropagation();
          setQuery('');
        }}
      />
      <div className={styles.list}>{content()}</div>
      <p className={styles.kept}>{t('The latest {n} chats are kept.', { n: MAX_CHATS })}</p>
    </div>
  );
}
