// A row of a chat list, from its texts.
import { isClockTime, isControlWord, isStamp } from './words.ts';

export interface ChatRow {
  /** The element to press. */
  ref: number;
  name: string;
  /** Normally the last message. */
  last: string;
  time: string;
  unread: boolean;
  /** Left out when there is none. */
  count?: number;
}

const MAX_MARK_CHARS = 30;
/** "3 unread messages", or "unread messages: 3". */
const UNREAD_COUNT = /^(?:(\d+)\s*unread\b|unread(?:\s+messages?)?:?\s*(\d*)$)/i;
const UNREAD_MARK = /\bunread\b|غير مقروء/i;
const BADGE = /^(\d{1,3})\+?$/;

export function rowFrom(ref: number, texts: readonly string[]): ChatRow | null {
  const row: ChatRow = { ref, name: '', last: '', time: '', unread: false };
  for (const text of texts.map((part) => part.trim()).filter(Boolean)) {
    const counted = UNREAD_COUNT.exec(text) ?? BADGE.exec(text);
    if (counted || (text.length <= MAX_MARK_CHARS && UNREAD_MARK.test(text))) {
      row.unread = true;
      const count = Number(counted?.[1] || counted?.[2] || 0);
      if (count > 0) row.count ??= count;
    } else if (!row.time && (isClockTime(text) || isStamp(text))) row.time = text;
    else if (!row.name) row.name = text;
    else row.last ||= text;
  }
  return row.name && !isControlWord(row.name) ? row : null;
}
