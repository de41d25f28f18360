// Puts what the browser helper read of a chat or a feed into words for the model.
import {
  asCount,
  asList,
  asNumber,
  asRecord,
  asString,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';

/** Of a conversation or a feed. */
const MAX_CHAT_CHARS = 20_000;

const records = (value: unknown) => asList(value).map(asRecord);
const onOneLine = (text: string) => text.replace(/[\r\n]+/g, ' / ');
export const unreadFirst = <Row extends { unread?: unknown }>(rows: readonly Row[]) => [
  ...rows.filter(({ unread }) => unread),
  ...rows.filter(({ unread }) => !unread),
];

/** A row of a chat list: whether it is read, its name, its last message and the time. */
export function describeRow({ unread, count, name, last, time }: UnknownRecord): string {
  const state = unread ? `UNREAD${asCount(count) > 0 ? ` (${asCount(count)})` : ''}` : 'read';
  const message = asString(last) && `"${asString(last)}"`;
  return [state, asString(name), message, asString(time)].filter(Boolean).join(' · ');
}

export function renderChatList({ chats, listed, unread, url, note }: UnknownRecord): string {
  const rows = records(chats);
  if (rows.length === 0) {
    const address = asString(url) && ` (${asString(url)})`;
    return `no chats ${asCount(listed) > 0 ? 'match' : 'are listed'} here${address}.`;
  }
  const unreadCount = asNumber(unread, rows.filter((row) => row.unread).length);
  const lines = [`${unreadCount} unread of ${asNumber(listed, rows.length)} chats shown:`];
  for (const row of unreadFirst(rows)) {
    const why = row.unread && asString(row.why) ? ` [${asString(row.why)}]` : '';
    lines.push(`- ${describeRow(row)}${why}`);
  }
  if (asString(note)) lines.push(`NOTE: ${asString(note)}`);
  return lines.join('\n');
}

/** A message of a conversation. */
export function describeMessage({ time, from, text, status }: UnknownRecord): string {
  const when = asString(time) && `[${asString(time)}] `;
  const state = asString(status) && ` (${asString(status)})`;
  return `${when}${asString(from)}: ${onOneLine(asString(text))}${state}`;
}

function conversationBody(messages: readonly UnknownRecord[]): string {
  const lines: string[] = [];
  let lastDay = '';
  for (const message of messages) {
    const day = asString(message.day);
    if (day && day !== lastDay) lines.push(`— ${day} —`);
    lastDay = day || lastDay;
    lines.push(describeMessage(message));
  }
  const body = lines.join('\n');
  if (body.length <= MAX_CHAT_CHARS) return body;
  const kept = body.slice(-MAX_CHAT_CHARS);
  return `…(older messages cut)\n${kept.slice(kept.indexOf('\n') + 1)}`;
}

export function renderConversation(answer: UnknownRecord): string {
  const messages = records(answer.messages);
  const own = asNumber(answer.yours, messages.filter(({ from }) => from === 'you').length);
  const extent = answer.reachedTop
    ? 'Read from the start of the chat.'
    : `Stopped: ${asString(answer.stopped) || '?'} — there are older messages.`;
  const gaps = asCount(answer.gaps);
  const jumped =
    gaps > 0 ? ` NOTE: ${gaps} place(s) where the list jumped; a message there may be missing.` : '';
  const chat = asString(answer.chat) || '(no name in the header)';
  const head = `chat: ${chat} — ${counted(messages.length, 'message')}, ${own} of them the user's ("you"). ${extent}${jumped}`;
  const newest = messages.at(-1);
  if (!newest) return head;
  const sender = newest.from === 'you' ? "the user's own" : `from ${asString(newest.from)}`;
  return [head, conversationBody(messages), `The newest message is ${sender}.`].join('\n');
}

function describeItem(item: UnknownRecord, at: number): string {
  const counts = (['likes', 'comments', 'shares'] as const)
    .filter((key) => asCount(item[key]) > 0)
    .map((key) => `${asCount(item[key])} ${key}`);
  const head = [asString(item.author) || '(no author shown)', asString(item.time), counts.join(', ')];
  const below = [asString(item.link), onOneLine(asString(item.text))].filter(Boolean);
  return [`${at + 1}. ${head.filter(Boolean).join(' · ')}`, ...below.map((line) => `   ${line}`)].join('\n');
}

export function renderFeed({ items, what, title, url, stopped, expanded }: UnknownRecord): string {
  const found = records(items);
  const place = asString(title) || asString(url) || 'this page';
  const opened = asCount(expanded) > 0 ? `; opened ${asCount(expanded)} "See more"` : '';
  const kind = what === 'comments' ? 'comment' : 'post';
  const head = `${counted(found.length, kind)} from ${place} — stopped: ${asString(stopped) || '?'}${opened}`;
  const text = [head, ...found.map(describeItem)].join('\n');
  return text.length > MAX_CHAT_CHARS
    ? `${text.slice(0, MAX_CHAT_CHARS)}\n…(cut; ask for fewer with "max")`
    : text;
}
