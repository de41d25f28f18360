// The list of chats beside the conversation: reading the rows that are there now, and opening one.
import { type ChatRow, rowFrom } from '../../../src/shared/chats/chat-rows.ts';
import { press } from '../acting/pointing.ts';
import { bringIntoView } from '../acting/scrolling.ts';
import { setValue, writeInEditor } from '../acting/typing.ts';
import { isTextField, isEditor } from '../elements/naming.ts';
import { findPanes, itemsOf } from './panes.ts';
import { phrasesOf } from './phrases.ts';

export interface ListedChat extends Omit<ChatRow, 'ref'> {
  /** Why it counts as unread, where no mark says so. */
  why?: string;
}

const BOLD = 600;
const PRESSABLE = 'a[href], button, [role=button], [role=link]';

const weightOf = (element: Element) => Number(getComputedStyle(element).fontWeight);

function readRow(item: Element): ListedChat | null {
  const phrases = phrasesOf(item);
  const row = rowFrom(
    0,
    phrases.map(({ text }) => text),
  );
  if (!row) return null;
  const { ref: _, ...chat } = row;
  const last = phrases.find(({ text }) => text === row.last);
  // Some apps only print the last message of an unread chat in bold.
  if (!row.unread && last && weightOf(last.element) >= BOLD)
    return { ...chat, unread: true, why: 'its last message is in bold' };
  return chat;
}

function rows(): { item: Element; chat: ListedChat }[] {
  const { chats } = findPanes();
  return (chats ? itemsOf(chats) : []).flatMap((item) => {
    const chat = readRow(item);
    return chat ? [{ item, chat }] : [];
  });
}

export function chatRows(): ListedChat[] {
  return rows().map(({ chat }) => chat);
}

/** False when no row has exactly that name. */
export function openChatRow(name: string): boolean {
  const item = rows().find(({ chat }) => chat.name === name)?.item;
  if (!item) return false;
  bringIntoView(item);
  press(item.matches(PRESSABLE) ? item : (item.querySelector(PRESSABLE) ?? item));
  return true;
}

/** False when the page has no search box for chats. */
export function searchChats(name: string): boolean {
  const { search } = findPanes();
  if (!search) return false;
  if (isTextField(search)) setValue(search, name);
  else if (isEditor(search)) writeInEditor(search, name, { replace: true });
  return true;
}
