// Finds the parts of a chat page: the message box, the conversation above it, and the list of chats beside them.
import { mayBeName } from '../../../src/shared/chats/words.ts';
import { isSearch, messageBoxAmong, visibleControls } from '../elements/controls.ts';
import { isShown, isWithin, lineage, selectAll } from '../elements/dom.ts';
import { takesText } from '../elements/naming.ts';
import { hasMore } from '../acting/scrolling.ts';
import { chatSite } from './chat-sites.ts';
import { phrasesOf } from './phrases.ts';

const LIST = '[role=log], [role=list], [role=grid], [role=listbox], [role=table], [role=feed], ul, ol';
const ITEM = '[role=row], [role=listitem], [role=option], [role=treeitem], [role=article], li';
/** The name stands at most so far above the conversation. */
const HEADER_PX = 160;

export interface Panes {
  messageBox?: Element;
  search?: Element;
  conversation?: Element;
  chats?: Element;
}

export function scrolls(element: Element): boolean {
  return hasMore(element) && /auto|scroll/.test(getComputedStyle(element).overflowY);
}

/** Where it is seen: a long list is far higher than the panel that it scrolls in. */
function boxOf(element: Element): DOMRect {
  return (lineage(element).find(scrolls) ?? element).getBoundingClientRect();
}

function areaOf(element: Element): number {
  const { width, height } = boxOf(element);
  return width * height;
}

function overlapsAcross(one: Element, other: Element): boolean {
  const [first, second] = [boxOf(one), boxOf(other)];
  const middle = first.left + first.width / 2;
  return middle > second.left && middle < second.right;
}

/** The rows or messages in a list, by their roles or else as the children that are alike. */
export function itemsOf(list: Element): Element[] {
  const items = selectAll(ITEM, list);
  const outermost = items.filter((item) => !items.some((other) => other !== item && other.contains(item)));
  if (outermost.length > 0) return outermost.filter(isShown);
  let holder = list;
  while (holder.childElementCount === 1 && holder.firstElementChild) holder = holder.firstElementChild;
  return Array.from(holder.children).filter(isShown);
}

function conversationAbove(messageBox: Element, lists: readonly Element[]): Element | undefined {
  const { top } = boxOf(messageBox);
  return lists
    .filter(
      (list) => !isWithin(messageBox, list) && boxOf(list).top < top && overlapsAcross(messageBox, list),
    )
    .toSorted((one, other) => areaOf(other) - areaOf(one))[0];
}

/** Rows of a chat list say more than one thing: a name, and the last message or its time. */
function looksLikeChats(list: Element): number {
  return itemsOf(list).filter((item) => phrasesOf(item).length > 1).length;
}

export function findPanes(): Panes {
  const site = chatSite();
  const known = (selector: string | undefined) => (selector ? selectAll(selector).find(isShown) : undefined);
  const controls = visibleControls();
  const messageBox = messageBoxAmong(controls);
  const search = controls.find((control) => takesText(control) && isSearch(control));
  const lists = [...new Set([...selectAll(LIST), ...selectAll('div, main, section').filter(scrolls)])].filter(
    isShown,
  );
  const conversation = known(site?.conversation) ?? (messageBox && conversationAbove(messageBox, lists));
  const beside = lists.filter(
    (list) =>
      !conversation ||
      (!isWithin(list, conversation) && !isWithin(conversation, list) && !overlapsAcross(list, conversation)),
  );
  const ranked = beside
    .map((list) => ({ list, rows: looksLikeChats(list) }))
    .filter(({ rows }) => rows > 0)
    .toSorted((one, other) => other.rows - one.rows);
  return { messageBox, search, conversation, chats: known(site?.list) ?? ranked[0]?.list };
}

/** Whose chat is open, as the page says above the conversation. */
export function headerOf({ conversation }: Panes): string {
  if (!conversation) return '';
  const { top, left, right } = boxOf(conversation);
  const above = selectAll('h1, h2, h3, h4, [role=heading], a, span, div, p').filter((element) => {
    if (element.childElementCount > 0 || !isShown(element)) return false;
    const box = element.getBoundingClientRect();
    return (
      box.bottom <= top + 2 && box.top > top - HEADER_PX && box.left >= left - 2 && box.right <= right + 2
    );
  });
  return (
    above
      .flatMap(phrasesOf)
      .filter(({ isIcon }) => !isIcon)
      .map(({ text }) => text)
      .find(mayBeName) ?? ''
  );
}
