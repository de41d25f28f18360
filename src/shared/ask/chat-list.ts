// How chats are titled, previewed, searched and grouped in their list.
import { searchFor, searchForm } from '../language/search.ts';
import { DAY_MS } from '../basics/time.ts';
import { cutAtBlank, shortenText } from '../text/cut.ts';
import { collapseSpaces } from '../text/strings.ts';
import type { AskChat, AskChatSummary } from './records.ts';

const MAX_TITLE = 64;
/** A title is cut at a blank only when that leaves most of it. */
const EARLIEST_BLANK = MAX_TITLE * 0.6;
const PREVIEW_CHARS = 140;

export function chatTitle(question: string): string {
  const title = collapseSpaces(question);
  if (title.length <= MAX_TITLE) return title || 'New chat';
  const whole = cutAtBlank(title, MAX_TITLE, EARLIEST_BLANK);
  return `${whole.replace(/[\s,.;:،؛-]+$/, '')}…`;
}

/** A group of brackets may hold several keys. */
const MARKS = /\s?\[(?:[^[\]\n]*@\d{1,3}:\d{2}|[^[\]\n]*(?:note|mem|dict|run|rem|doc|cmt|src):[^[\]\n]*)\]/g;

export function withoutMarks(text: string): string {
  return text.replace(MARKS, '');
}

function plainPreview(text: string): string {
  const plain = collapseSpaces(
    withoutMarks(text)
      .replace(/\[([^[\]\n]*)\]\(https?:\/\/[^\s)]*\)/g, '$1')
      .replace(/^#{1,6} /gm, '')
      .replace(/^\s*(?:[-*•]|\d+[.)])\s+/gm, '')
      .replace(/\*\*|__|`/g, ''),
  );
  return shortenText(plain, PREVIEW_CHARS);
}

export function summariseChat({ id, title, createdAt, updatedAt, turns }: AskChat): AskChatSummary {
  return {
    id,
    title,
    createdAt,
    updatedAt,
    questions: turns.filter(({ role }) => role === 'user').length,
    preview: plainPreview(turns.findLast(({ role }) => role === 'assistant')?.text ?? ''),
  };
}

/** Latest first. */
export function sortChats<Chat extends { updatedAt: string }>(chats: readonly Chat[]): Chat[] {
  const timed = chats.map((chat) => ({ chat, at: Date.parse(chat.updatedAt) || 0 }));
  return timed.sort((one, other) => other.at - one.at).map(({ chat }) => chat);
}

const folded = new WeakMap<AskChat, string>();

/** What a search looks through. Folding is slow, so each chat's is kept. */
export function searchedText(chat: AskChat): string {
  const known = folded.get(chat);
  if (known !== undefined) return known;
  const text = searchForm([chat.title, ...chat.turns.map((turn) => turn.text)].join('\n'));
  folded.set(chat, text);
  return text;
}

/** The chats that hold every word of the query, latest first. */
export function searchChats(chats: readonly AskChat[], query: string): AskChat[] {
  const wanted = searchFor(query);
  return sortChats(chats.filter((chat) => wanted.isIn(searchedText(chat))));
}

const CHAT_GROUPS = ['today', 'yesterday', 'week', 'month', 'older'] as const;
export type ChatGroup = (typeof CHAT_GROUPS)[number];

function chatGroup(updatedAt: string, now: Date): ChatGroup {
  const at = Date.parse(updatedAt);
  const today = new Date(now).setHours(0, 0, 0, 0);
  if (Number.isNaN(at) || at >= today) return 'today';
  if (at >= today - DAY_MS) return 'yesterday';
  if (at >= today - 7 * DAY_MS) return 'week';
  return at >= today - 30 * DAY_MS ? 'month' : 'older';
}

export function groupChats<Chat extends { updatedAt: string }>(
  chats: readonly Chat[],
  now: Date,
): { group: ChatGroup; chats: Chat[] }[] {
  const groups = Map.groupBy(sortChats(chats), ({ updatedAt }) => chatGroup(updatedAt, now));
  return CHAT_GROUPS.flatMap((group) => {
    const held = groups.get(group);
    return held ? [{ group, chats: held }] : [];
  });
}
