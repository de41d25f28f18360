// The chats over the page, where a narrow window has no room for them beside it.
import { Plus } from 'lucide-react';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { ChatList, type ChatListProps } from './chat-list.tsx';

interface ChatHistorySheetProps extends ChatListProps {
  onClose: () => void;
  onNew: () => void;
  canNew: boolean;
}

export function ChatHistorySheet({ onClose, onNew, canNew, ...list }: ChatHistorySheetProps) {
  const t = useTranslate();
  const action = (
    <Button icon={Plus} disabled={!canNew} title={`${t('New chat')} (Ctrl+N)`} onClick={onNew}>
      {t('New chat')}
    </Button>
  );
  return (
    <Modal open onClose={onClose} title={t('Chat history')} footer={action}>
      <ChatList {...list} autoFocus />
    </Modal>
  );
}
