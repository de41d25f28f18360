// The Team page: the chats of a team, and the document folders that its answers come from.
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Muted, Page } from '../../kit/layout/page.tsx';
import type { PageProps } from '../../shell/page-props.ts';
import { FoldersView } from '../folders/folders-view.tsx';
import { TeamChatList } from './chats/team-chat-list.tsx';
import styles from './team-page.module.css';

const CHATS = {
  route: 'team-chat',
  label: phrase('Chats'),
  about: phrase(
    'Talk with your team and the AI together. Your own tasks for the computer are on the Agent page.',
  ),
};
const FOLDERS = {
  route: 'team-chat/folders',
  label: phrase('Folders'),
  about: phrase("Each folder holds one client's or project's files. Ask about them here, or in any chat."),
};

export function TeamPage({ route }: Pick<PageProps, 'route'>) {
  const t = useTranslate();
  const chosen = route.split('/')[1] === 'folders' ? FOLDERS : CHATS;
  return (
    <Page width="wide" className={styles.page}>
      <nav className={styles.tabs} aria-label={t('Team')}>
        {[CHATS, FOLDERS].map((tab) => (
          <a key={tab.route} href={`#/${tab.route}`} aria-current={tab === chosen ? 'page' : undefined}>
            {t(tab.label)}
          </a>
        ))}
      </nav>
      <Muted>{t(chosen.about)}</Muted>
      {chosen === CHATS ? <TeamChatList /> : <FoldersView />}
    </Page>
  );
}
