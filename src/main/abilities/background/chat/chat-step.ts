// What the agent's steps in a chat are called, on a page as in an app.
import { byAction, quoting } from '../../../../shared/agent/step-words.ts';

export const CHAT_STEP = byAction('read the chat', {
  list: 'look through the chats',
  unread: 'look through the chats',
  sent: 'check that the message went out',
  check: 'check that the message went out',
  where: 'find the chat app',
  open: quoting('open the chat with "{name}"', 'open a chat', 'name', 'person'),
});
