// The messages that the page shows now, each with where it stands: a long conversation drops those that scroll away.
import { isClockTime, isDayLine, statusWord } from '../../../src/shared/chats/words.ts';
import type { OpenChat, ChatMessage } from '../../../src/shared/chats/sent-check.ts';
import { textOf } from '../elements/drawn-text.ts';
import { isTextField, nameOf } from '../elements/naming.ts';
import { chatSite } from './chat-sites.ts';
import { findPanes, headerOf, itemsOf, scrolls } from './panes.ts';
import { type Phrase, phrasesOf } from './phrases.ts';

/** A message, or a line that says which day follows. */
export interface ScreenLine extends ChatMessage {
  day?: string;
  /** The page's own name for it; empty when there is none. */
  id: string;
  /** How far below the edge of the conversation it stands. */
  y: number;
}

export interface ChatScreen extends OpenChat {
  messages: ScreenLine[];
  /** What `page.type` finds the message box by. */
  composer: string;
  hasConversation: boolean;
}

const ID = '[data-id], [data-message-id], [data-mid]';
const AUTHOR = 'h1, h2, h3, h4, h5, h6, [role=heading], strong, [data-author]';
const YOU_PREFIX = /^(?:you sent|you|أنت)\s*[:,]?\s*$/i;
/** Nearer to the middle than this share of the width, a text without a time is a notice. */
const MIDDLE_SHARE = 0.04;

function idOf(item: Element): string {
  const named = item.matches(ID) ? item : item.querySelector(ID);
  if (!(named instanceof HTMLElement)) return '';
  const { id, messageId, mid } = named.dataset;
  return id ?? messageId ?? mid ?? '';
}

/** From -0.5, the side of the others, to 0.5, the user's. In Arabic the sides are turned round. */
function offsetOf({ element }: Phrase, pane: Element): number {
  const range = document.createRange();
  range.selectNodeContents(element);
  const [words, { left, width }] = [range.getBoundingClientRect(), pane.getBoundingClientRect()];
  const offset = (words.left + words.width / 2 - left) / (width || 1) - 0.5;
  return getComputedStyle(pane).direction === 'rtl' ? -offset : offset;
}

function readLine(item: Element, pane: Element, header: string): ScreenLine | null {
  const phrases = phrasesOf(item);
  const time = phrases.findLast(({ text }) => isClockTime(text))?.text;
  const status = phrases.findLast(({ text, isIcon }) => (isIcon || phrases.length > 1) && statusWord(text));
  const words = phrases.filter((phrase) => !phrase.isIcon && phrase !== status && !isClockTime(phrase.text));
  const place = { id: idOf(item), y: Math.round(item.getBoundingClientRect().top) };
  const [first] = words;
  if (!first) return null;
  if (words.length === 1 && !time && isDayLine(first.text))
    return { ...place, day: first.text, out: false, from: '', text: '' };

  const own = chatSite()?.own;
  const saysYou = words.length > 1 && YOU_PREFIX.test(first.text);
  const hasAuthor =
    words.length > 1 && first.element.closest(AUTHOR) !== null && item.contains(first.element);
  const said = saysYou || hasAuthor ? words.slice(1) : words;
  const offset = offsetOf(said[0] ?? first, pane);
  const isMarked = Boolean(own && (item.matches(own) || item.querySelector(own)));
  if (!isMarked && !saysYou && !time && Math.abs(offset) <= MIDDLE_SHARE) return null;
  const out = isMarked || saysYou || (!own && offset > 0);
  return {
    ...place,
    out,
    from: out ? 'you' : hasAuthor ? first.text : header || 'them',
    text: said.map(({ text }) => text).join('\n'),
    ...(time && { time }),
    ...(status && { status: statusWord(status.text) }),
  };
}

export function chatScreen(): ChatScreen {
  const panes = findPanes();
  const { messageBox, conversation } = panes;
  const header = headerOf(panes);
  const lines = conversation ? itemsOf(conversation) : [];
  return {
    header,
    typed: messageBox ? (isTextField(messageBox) ? messageBox.value : textOf(messageBox)) : '',
    composer: messageBox ? nameOf(messageBox) : '',
    hasConversation: conversation !== undefined,
    messages: lines
      .map((item) => conversation && readLine(item, conversation, header))
      .filter((line) => line !== null && line !== undefined),
  };
}

const SCREEN_SHARE = 0.7;

function scrollerOf(pane: Element): Element {
  for (let at: Element | null = pane; at; at = at.parentElement) if (scrolls(at)) return at;
  return Array.from(pane.querySelectorAll('*')).find(scrolls) ?? pane;
}

interface ChatScroll {
  pane: 'conversation' | 'chats';
  to: 'up' | 'down' | 'end' | 'start';
}

/** Gives the distance that the list really moved. */
export function scrollChat({ pane, to }: ChatScroll): number {
  const found = findPanes()[pane];
  if (!found) return 0;
  const scroller = scrollerOf(found);
  const before = scroller.scrollTop;
  const step = scroller.clientHeight * SCREEN_SHARE;
  const top = { up: -step, down: step, end: scroller.scrollHeight, start: -scroller.scrollHeight }[to];
  scroller.scrollBy({ top, behavior: 'instant' });
  // A tab that is not showing is never drawn, and a browser tells of scrolling only when it draws.
  if (document.hidden) scroller.dispatchEvent(new Event('scroll'));
  return Math.round(scroller.scrollTop - before);
}
