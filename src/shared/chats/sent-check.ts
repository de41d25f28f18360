// Whether a message really is in the conversation, on the user's side.
import { sameWords } from './words.ts';

export interface ChatMessage {
  /** The user sent it. */
  out: boolean;
  /** "you" for the user's own. */
  from: string;
  text: string;
  time?: string;
  status?: string;
}

/** The chat that a window or a page shows. */
export interface OpenChat {
  /** Whose it is. */
  header: string;
  /** What stands in the message box. */
  typed: string;
  /** From the oldest to the newest. */
  messages: readonly ChatMessage[];
}

export interface SentCheck {
  /** It is on the user's side, and neither failed nor waiting. */
  sent: boolean;
  /** The open chat's name. */
  chat: string;
  /** "shown" when the app shows none. */
  status?: string;
  text?: string;
  time?: string;
  /** It is the user's newest message. */
  newest?: boolean;
  repliesSince?: number;
  why?: string;
  /** Given when the message is missing. */
  yourNewest?: { text: string; time?: string };
  note?: string;
}

/** Of a message in an app that shows no states. */
export const NO_STATUS = 'shown';

const STILL_IN_BOX = 'the words are still in the message box — it was not sent; press Enter or click Send';

export function sentOn({ header, typed, messages }: OpenChat, wanted: string): SentCheck {
  const own = messages.filter(({ out }) => out);
  const newest = own.at(-1);
  const missing = (why: string): SentCheck => ({
    sent: false,
    chat: header,
    why,
    ...(newest && { yourNewest: { text: newest.text, time: newest.time } }),
  });
  // The same words may also stand in an earlier message.
  if (sameWords(typed, wanted)) return missing(STILL_IN_BOX);
  const found = own.findLast(({ text }) => sameWords(text, wanted));
  if (!found) return missing('no message of yours with those words is in the conversation');

  const { text, time, status = NO_STATUS } = found;
  const facts = { chat: header, status, text, time };
  if (status === 'failed')
    return { ...facts, sent: false, why: 'the app says this message was not sent — re-send it' };
  if (status === 'pending') return { ...facts, sent: false, why: 'still sending (clock icon)' };
  const replies = messages.slice(messages.indexOf(found) + 1).filter(({ out }) => !out).length;
  return { ...facts, sent: true, newest: found === newest, ...(replies > 0 && { repliesSince: replies }) };
}
