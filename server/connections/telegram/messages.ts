// What the user sent the bot, in the form in which the program claims it.
import type { Message, Update } from '@grammyjs/types';
import { MINUTE_MS, SECOND_MS } from '../../../src/shared/basics/time.ts';

const LATE_AFTER_MS = 2 * MINUTE_MS;

interface AttachedFile {
  id: string;
  name?: string;
  mime?: string;
  size?: number;
}

export interface BotMessage {
  id: string;
  kind: 'text' | 'voice' | 'audio' | 'photo' | 'video' | 'document' | 'callback';
  text: string;
  /** The sender's first name. */
  first: string;
  /** Of a pressed button. */
  data?: string;
  file?: AttachedFile;
  /** Somebody else may have written it. */
  forwarded?: true;
  /** When Telegram took it, as an ISO time. */
  at: string;
}

export interface StoredMessage extends BotMessage {
  claimed?: true;
}

/** Who sent an update, and in which chat. */
export interface Sender {
  user: number;
  chat: number;
  isPrivate: boolean;
  name: string;
  isArabic: boolean;
}

export function senderOf({ message, callback_query: press }: Update): Sender | null {
  const from = message?.from ?? press?.from;
  const chat = message?.chat ?? press?.message?.chat;
  if (!from || !chat || from.is_bot) return null;
  const name = from.username ? `@${from.username}` : from.first_name;
  const isArabic = from.language_code?.startsWith('ar') ?? false;
  return { user: from.id, chat: chat.id, isPrivate: chat.type === 'private', name, isArabic };
}

type TelegramFile = { file_id: string; file_size?: number; file_name?: string; mime_type?: string };

function fileOf({ file_id: id, file_name: name, mime_type: mime, file_size: size }: TelegramFile) {
  return { id, ...(name && { name }), ...(mime && { mime }), ...(size && { size }) };
}

function contentOf(message: Message): Pick<BotMessage, 'kind' | 'file'> | null {
  const { voice, audio, photo, video, video_note: round, document } = message;
  if (voice) return { kind: 'voice', file: fileOf(voice) };
  if (audio) return { kind: 'audio', file: fileOf(audio) };
  // The sizes come smallest first, but nothing says so.
  const largest = photo?.toSorted((one, other) => other.width * other.height - one.width * one.height)[0];
  if (largest) return { kind: 'photo', file: fileOf(largest) };
  const film = video ?? round;
  if (film) return { kind: 'video', file: fileOf(film) };
  if (document) return { kind: 'document', file: fileOf(document) };
  const saysSomething =
    message.text ?? message.sticker ?? message.location ?? message.contact ?? message.poll;
  // The rest are notes of Telegram's own, such as that a message was pinned.
  return saysSomething === undefined ? null : { kind: 'text' };
}

/** Null for what is no message of the user's. */
export function readUpdate({ update_id, message, callback_query: press }: Update): BotMessage | null {
  const id = String(update_id);
  if (press) {
    const first = press.from.first_name;
    return { id, kind: 'callback', text: '', first, data: press.data ?? '', at: new Date().toISOString() };
  }
  const content = message && contentOf(message);
  if (!content) return null;
  return {
    id,
    ...content,
    text: message.text ?? message.caption ?? '',
    first: message.from?.first_name ?? '',
    ...(message.forward_origin && { forwarded: true }),
    at: new Date(message.date * SECOND_MS).toISOString(),
  };
}

/** The message as the program gets it. `late`: the computer was off, or away from the network, when it was sent. */
export function claimed({ claimed: _claimed, ...message }: StoredMessage, now: number) {
  return { ...message, ...(now - Date.parse(message.at) > LATE_AFTER_MS && { late: true }) };
}
