// Puts the texts of a desktop conversation together into messages. The side that a text stands on tells who sent it.
import { bottom, type ChatElement, type ElementMessage, partsOf } from './chat-elements.ts';
import { isClockTime, statusWord } from '../../../../shared/chats/words.ts';

export interface Pane {
  start: number;
  width: number;
  lineHeight: number;
  /** The open chat's name. */
  header: string;
}

const YOU_PREFIX = /^(?:you|me|أنت|انت)\s*[:,]\s*/i;
/** A group chat names the sender within the text. */
const SENDER_PREFIX = /^([^:]{1,40}):\s+(.+)$/s;

/** A banner, such as a date, is this wide. */
const WIDE_SHARE = 0.9;
/** Nearer to the middle than this, a text is on nobody's side. */
const MIDDLE_SHARE = 0.04;
const SAME_MESSAGE_GAP = 0.9;

type Side = 'out' | 'in' | null;

function sideOf({ name, rect }: ChatElement, { start, width }: Pane): Side {
  if (YOU_PREFIX.test(name.trim())) return 'out';
  if (rect.w >= WIDE_SHARE * width) return null;
  const offset = rect.x + rect.w / 2 - (start + width / 2);
  if (Math.abs(offset) <= MIDDLE_SHARE * width) return null;
  return offset > 0 ? 'out' : 'in';
}

function messageFrom(element: ChatElement, side: 'out' | 'in', { header }: Pane): ElementMessage {
  const isText = element.role === 'Text';
  const [first = '', ...further] = isText ? [element.name.trim()] : partsOf(element.name);
  const message: ElementMessage = {
    ref: element.ref,
    out: side === 'out',
    from: side === 'out' ? 'you' : header || 'them',
    text: first.replace(YOU_PREFIX, ''),
  };
  const named = side === 'in' && !isText ? SENDER_PREFIX.exec(message.text) : null;
  if (named) Object.assign(message, { from: named[1]?.trim(), text: named[2] });
  for (const part of further) {
    if (message.time === undefined && isClockTime(part)) message.time = part;
    else if (message.status === undefined && statusWord(part)) message.status = statusWord(part);
    else message.text += `, ${part}`;
  }
  return message;
}

export function readMessages(elements: readonly ChatElement[], pane: Pane): ElementMessage[] {
  const messages: ElementMessage[] = [];
  let open: { message: ElementMessage; bottom: number } | null = null;
  const close = () => {
    if (open?.message.text) messages.push(open.message);
    open = null;
  };
  for (const element of elements) {
    const status = statusWord(element.name);
    if (status) {
      const own = open?.message.out ? open.message : messages.findLast(({ out }) => out);
      if (own) own.status ??= status;
      continue;
    }
    if (isClockTime(element.name)) {
      if (open) open.message.time ??= element.name.trim();
      close();
      continue;
    }
    const side = sideOf(element, pane);
    if (!side) {
      close();
      continue;
    }
    const message = messageFrom(element, side, pane);
    const continues =
      element.role === 'Text' &&
      open?.message.out === message.out &&
      element.rect.y - open.bottom < SAME_MESSAGE_GAP * pane.lineHeight;
    if (open && continues) {
      open.message.text += `\n${message.text}`;
      open.bottom = bottom(element);
      continue;
    }
    close();
    open = { message, bottom: bottom(element) };
    if (element.role !== 'Text') close();
  }
  close();
  return messages;
}
