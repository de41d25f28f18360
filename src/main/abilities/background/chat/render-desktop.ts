// Puts a reading of a desktop chat window into words for the model.
import type { ChatElement } from './chat-elements.ts';
import type { DesktopChat } from './desktop-chat.ts';
import { describeMessage, describeRow, unreadFirst } from './render-web.ts';

const OLDER =
  'Only what the window shows is here. For older messages scroll the conversation up (cursor.scroll over it) and read again.';
const TRUNCATED =
  'NOTE: the window has more controls than were read; what is missing is below or behind these.';
const REFS = 'Refs are from this reading only: act on them now, or read again after anything changes.';

function controlsLine({ search, messageBox, send, attach }: DesktopChat): string {
  const named = (label: string, { ref, name }: ChatElement) => `${label} [${ref}] "${name}"`;
  const controls = [
    search && named('search box', search),
    messageBox ? named('message box', messageBox) : 'no message box (no chat is open)',
    send && `Send [${send.ref}]`,
    attach && `Attach [${attach.ref}]`,
  ];
  return `controls: ${controls.filter(Boolean).join(', ')}`;
}

export function renderDesktopChat(app: string, chat: DesktopChat, mode: 'list' | 'read' | 'open'): string {
  const { header, chats, messages, truncated } = chat;
  const lines = [`${app} (desktop app)${header && ` — open chat: ${header}`}`, controlsLine(chat)];
  if (mode === 'list' || messages.length === 0) {
    const unread = chats.filter((row) => row.unread).length;
    lines.push(`${unread} unread of ${chats.length} chats shown:`);
    for (const row of unreadFirst(chats)) lines.push(`- [${row.ref}] ${describeRow({ ...row })}`);
  }
  if (mode !== 'list') {
    const own = messages.filter(({ out }) => out).length;
    lines.push(`${messages.length} messages on screen (${own} the user's):`);
    for (const message of messages) lines.push(describeMessage({ ...message }));
    lines.push(OLDER);
  }
  if (truncated) lines.push(TRUNCATED);
  return [...lines, REFS].join('\n');
}
