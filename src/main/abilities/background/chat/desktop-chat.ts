// Reads a desktop chat app's window from the list of its controls: where things stand tells what they are.
import { upperMedian } from '../../../../shared/basics/numbers.ts';
import { mayBeName } from '../../../../shared/chats/words.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { UiReading } from '../../../core/win32/controls.ts';
import { bottom, type ChatElement, type ElementMessage, partsOf, right } from './chat-elements.ts';
import { type ChatRow, rowFrom } from '../../../../shared/chats/chat-rows.ts';
import { readMessages } from './desktop-messages.ts';
import type { OpenChat } from '../../../../shared/chats/sent-check.ts';

export interface DesktopChat {
  search?: ChatElement;
  messageBox?: ChatElement;
  send?: ChatElement;
  attach?: ChatElement;
  /** The open chat's name. */
  header: string;
  chats: ChatRow[];
  messages: ElementMessage[];
  /** The window has more controls than were read. */
  truncated: boolean;
}

const ENTRY_ROLES = wordSet('Edit Document ComboBox');
const BUTTON_ROLES = wordSet('Button SplitButton Hyperlink');
const ROW_ROLES = wordSet('ListItem DataItem TreeItem');
const TEXT_ROLES = wordSet('Text ListItem DataItem');

const SEARCH_NAME = /search|find|start (?:a )?new chat|ابحث|بحث/i;
const MESSAGE_NAME = /message|type|write|reply|^\s*aa\s*$|اكتب|رسالة/i;
const SEND_NAME = /^\s*(?:send|send message|إرسال|ارسال)\s*$/i;
const ATTACH_NAME = /\battach|إرفاق|ارفاق/i;

const DEFAULT_HEIGHT = 18;
/** The chat list takes up at least so much of the window, and so much where nothing tells. */
const LIST_SHARE = { least: 0.15, usual: 0.35 };
const ROW_GAP = 2.2;
const HEADER_GAP = 1.6;

const middle = ({ rect }: ChatElement) => rect.y + rect.h / 2;
const byPlace = (one: ChatElement, other: ChatElement) =>
  one.rect.y - other.rect.y || one.rect.x - other.rect.x;
const usualHeight = (elements: readonly ChatElement[]): number =>
  upperMedian(elements.map(({ rect }) => rect.h)) || DEFAULT_HEIGHT;

function lowest(elements: readonly ChatElement[]): ChatElement | undefined {
  return elements.reduce<ChatElement | undefined>(
    (found, element) => (!found || element.rect.y > found.rect.y ? element : found),
    undefined,
  );
}

interface Controls {
  entries: ReadonlySet<ChatElement>;
  search?: ChatElement;
  messageBox?: ChatElement;
}

function findControls(elements: readonly ChatElement[]): Controls {
  const entries = elements.filter(({ role }) => ENTRY_ROLES.has(role));
  const others = entries.filter(({ name }) => !SEARCH_NAME.test(name));
  return {
    entries: new Set(entries),
    search: entries.find(({ name }) => SEARCH_NAME.test(name)),
    messageBox: lowest(others.filter(({ name }) => MESSAGE_NAME.test(name))) ?? lowest(others),
  };
}

/** Where the conversation begins, from left to right. */
function splitOf(
  elements: readonly ChatElement[],
  { search, messageBox }: Controls,
  left: number,
  width: number,
): number {
  if (messageBox) {
    // The buttons beside the message box belong to the conversation too.
    const beside = elements.filter(
      (element) =>
        Math.abs(middle(element) - middle(messageBox)) < Math.max(messageBox.rect.h, 24) &&
        element.rect.x < messageBox.rect.x,
    );
    return beside.reduce((least, { rect }) => Math.min(least, rect.x), messageBox.rect.x) - 4;
  }
  return search ? right(search) + 4 : left + LIST_SHARE.usual * width;
}

function rowTexts(item: ChatElement, texts: readonly ChatElement[]): string[] {
  const inside = texts.filter(
    (text) => text !== item && text.rect.y >= item.rect.y - 1 && bottom(text) <= bottom(item) + 1,
  );
  return inside.length > 0 ? inside.map(({ name }) => name) : partsOf(item.name);
}

/** For an app that does not say which of its texts form a row. */
function groupRows(texts: readonly ChatElement[]): ChatElement[][] {
  const gap = ROW_GAP * usualHeight(texts);
  const groups: ChatElement[][] = [];
  for (const text of texts) {
    const group = groups.at(-1);
    if (group?.[0] && text.rect.y - group[0].rect.y < gap) group.push(text);
    else groups.push([text]);
  }
  return groups;
}

function readChats(
  elements: readonly ChatElement[],
  { entries, search }: Controls,
  split: number,
): ChatRow[] {
  const top = search ? bottom(search) : -Infinity;
  const listed = elements.filter(
    (element) => right(element) <= split + 6 && element.rect.y >= top - 2 && !entries.has(element),
  );
  const texts = listed.filter(({ role }) => role === 'Text').sort(byPlace);
  const items = listed.filter(({ role }) => ROW_ROLES.has(role));
  const rows =
    items.length > 0
      ? items.map((item) => rowFrom(item.ref, rowTexts(item, texts)))
      : groupRows(texts).map((group) =>
          rowFrom(
            group[0]?.ref ?? 0,
            group.map(({ name }) => name),
          ),
        );
  return rows.filter((row) => row !== null);
}

export function readDesktopChat({
  elements: all,
  truncated,
}: Pick<UiReading, 'elements' | 'truncated'>): DesktopChat {
  const elements = all.flatMap((element): ChatElement[] => {
    const { rect } = element;
    return rect && rect.w > 0 && rect.h > 0 ? [{ ...element, rect }] : [];
  });
  if (elements.length === 0) return { header: '', chats: [], messages: [], truncated };

  const left = elements.reduce((least, { rect }) => Math.min(least, rect.x), Infinity);
  const end = elements.reduce((most, element) => Math.max(most, right(element)), -Infinity);
  const controls = findControls(elements);
  const { entries, search, messageBox } = controls;
  const split = splitOf(elements, controls, left, end - left);
  const hasList = split - left > LIST_SHARE.least * (end - left);

  const start = hasList ? split : left;
  const limit = messageBox?.rect.y ?? Infinity;
  const conversation = elements.filter(
    (element) =>
      TEXT_ROLES.has(element.role) &&
      element.rect.x >= start - 2 &&
      bottom(element) <= limit + 2 &&
      !entries.has(element),
  );
  const header = conversation.find(({ name }) => mayBeName(name));
  const lineHeight = usualHeight(conversation);
  const from = header ? bottom(header) + HEADER_GAP * lineHeight : -Infinity;
  const name = header?.name.trim() ?? '';
  const buttons = elements.filter(({ role }) => BUTTON_ROLES.has(role));
  return {
    search,
    messageBox,
    send: buttons.find((button) => SEND_NAME.test(button.name)),
    attach: buttons.find((button) => ATTACH_NAME.test(button.name)),
    header: name,
    chats: hasList ? readChats(elements, controls, split) : [],
    messages: readMessages(
      conversation.filter(
        (element) => element !== header && element.rect.y >= from && element.name.trim() !== '',
      ),
      { start, width: end - start, lineHeight, header: name },
    ),
    truncated,
  };
}

/** What a check for a sent message goes by. */
export function openChatIn({ header, messageBox, messages }: DesktopChat): OpenChat {
  return { header, typed: messageBox?.value ?? '', messages };
}
