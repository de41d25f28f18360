// The chats over the page, where a narrow window has no room for them beside it.
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { ChatList, type ChatListProps } from './chat-list.tsx';
import { NewChatButton } from './new-chat-button.tsx';

interface ChatHistorySheetProps extends ChatListProps {
  onClose: () => void;
  onNew: () => void;
  canNew: boolean;
}

export function ChatHistorySheet({ onClose, onNew, canNew, ...list }: ChatHistorySheetProps) {
  const t = useTranslate();
  const action = <NewChatButton disabled={!canNew} onClick={onNew} />;
  return (
    <Modal open onClose={onClose} title={t('Chat history')} footer={action}>
      <ChatList {...list} autoFocus />
    </Modal>
  );
}
