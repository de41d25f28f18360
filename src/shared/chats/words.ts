// The words by which chat apps mark times, states and controls, in English and Arabic, and comparing what was said.
import { monthPattern } from '../ask/date-words.ts';
import { writingsOf } from '../language/arabic.ts';
import { answersTo, meantBy } from '../language/names.ts';
import { anyOf, WORD_END } from '../text/word-sets.ts';

const whole = (...patterns: string[]) => new RegExp(`^(?:${patterns.join('|')})$`, 'iu');

const CLOCK = whole(String.raw`\d{1,2}[:.]\d{2}(?:\s?[ap]\.?\s?m\.?)?`, String.raw`\d{1,2}[:.]\d{2}\s?[صم]`);

const UNITS = anyOf('s, m, h, d, w, y, min, mins, hr, hrs, hour, hours, day, days, wk, yr');
const SHORT_WEEKDAY = '(?:mon|tues?|wed|thu(?:rs?)?|fri|sat|sun)';
const FULL_WEEKDAY = '(?:mon|tues|wednes|thurs|fri|satur|sun)day';

/** How long ago, or the day. */
const STAMP = whole(
  String.raw`\d{1,3}\s?${UNITS}`,
  anyOf('just now, now, yesterday, today, أمس, اليوم'),
  SHORT_WEEKDAY,
  FULL_WEEKDAY,
  String.raw`\d{1,2}/\d{1,2}(?:/\d{2,4})?`,
  String.raw`${monthPattern}\.? \d{1,2}(?:,? \d{4})?`,
);

const DAY = [
  anyOf('today, yesterday, اليوم, أمس'),
  FULL_WEEKDAY,
  String.raw`\d{1,2}/\d{1,2}/\d{2,4}`,
  String.raw`${monthPattern}\.? \d{1,2},? \d{4}`,
].join('|');
const DAY_LINE = whole(String.raw`(?:${DAY})(?:,? (?:at )?\d{1,2}[:.]\d{2}(?:\s?[ap]m)?)?`);

export type MessageStatus = 'failed' | 'pending' | 'read' | 'delivered' | 'sent';

const MAX_STATUS_CHARS = 40;

/** The first row that matches counts. */
const STATUS_WORDS: readonly [MessageStatus, RegExp][] = [
  [
    'failed',
    new RegExp(
      `^${anyOf("failed, not delivered, couldn't send, couldn’t send, couldnt send, message not sent, not sent, failed to send, لم يتم الإرسال, فشل الإرسال")}${WORD_END}`,
      'iu',
    ),
  ],
  ['pending', whole(anyOf('pending, sending, sending..., sending…, queued, جار الإرسال'))],
  ['read', whole(anyOf('read, seen, seen just now, opened, تمت القراءة, شوهدت'), 'seen by .+')],
  ['delivered', whole(anyOf('delivered, تم التسليم'))],
  ['sent', whole(anyOf('sent, تم الإرسال'))],
];

const CONTROL_WORDS = whole(
  anyOf(`video call, voice call, audio call, call, search, menu, more options, more, attach, send, emoji, emojis,
    sticker, stickers, gif, gifs, voice message, record, close, back, profile, details, contact info, info, new chat,
    chats, calls, status, settings, communities, channels, archived, filter, unread, favourites, favorites, groups, all,
    click here for contact info, online, typing…, typing...`),
);

export const isClockTime = (text: string): boolean => CLOCK.test(text.trim());
export const isStamp = (text: string): boolean => STAMP.test(text.trim());
export const isDayLine = (text: string): boolean => DAY_LINE.test(text.trim());
export const isControlWord = (text: string): boolean => CONTROL_WORDS.test(text.trim());

export function statusWord(text: string): MessageStatus | '' {
  const trimmed = text.trim();
  if (!trimmed || trimmed.length > MAX_STATUS_CHARS) return '';
  return STATUS_WORDS.find(([, words]) => words.test(trimmed))?.[0] ?? '';
}

/** Whether a line above a chat can be who it is with. */
export function mayBeName(text: string): boolean {
  return !isControlWord(text) && !isClockTime(text) && !isDayLine(text) && !statusWord(text);
}

/** Only the letters and digits, in lower case. */
function fold(text: string): string {
  return text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '');
}

/** Its words, or the signs of a message that has none, such as "👍🏽". Empty for a blank text. */
export function foldMessage(text: string): string {
  return fold(text) || text.replace(/[\s\uFE0F\p{Emoji_Modifier}]/gu, '');
}

/** A part of a message counts from this length on. */
const MIN_PART = 12;

export function sameWords(one: string, other: string): boolean {
  const [first, second] = [foldMessage(one), foldMessage(other)];
  if (!first || !second) return false;
  if (first === second) return true;
  const [longer, shorter] = first.length > second.length ? [first, second] : [second, first];
  return shorter.length >= Math.min(MIN_PART, longer.length) && longer.includes(shorter);
}

/** The one name that is meant; several when it fits more than one and none exactly; null when it fits none. */
export function pickName(names: readonly string[], wanted: string): string | string[] | null {
  const meant = [...new Set(meantBy(names, wanted, (name) => [name]))];
  return meant.length > 1 ? meant : (meant[0] ?? null);
}

/** As `pickName`, among the chat that is open and those in the list. "Maya" may be either of the two who are there. */
export function pickChat(open: string, listed: readonly string[], wanted: string): string | string[] | null {
  const isOpenOne = (name: string) => answersTo(name, open) || answersTo(open, name);
  return pickName([open, ...listed.filter((name) => !isOpenOne(name))].filter(Boolean), wanted);
}

const MOST_SEARCHES = 3;

/** What to type into an app's search for a chat, one after the other: it may know a name only as it is spelt there. */
export function searchesFor(name: string): string[] {
  const [first = '', ...others] = name.trim().split(/\s+/);
  return writingsOf(first)
    .slice(0, MOST_SEARCHES)
    .map((writing, at) => (at === 0 ? [writing, ...others].join(' ') : writing));
}
