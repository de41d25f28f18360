// How a message's app and recipient are named on the confirmation card.
import { wordSet } from '../../text/word-sets.ts';

export interface MessagingApp {
  id: string;
  name: string;
}

/** Tried in order. An address that holds the app's name is found by that name. */
const APPS: readonly [id: string, name: string, words: RegExp][] = [
  ['gmail', 'Gmail', /\b(?:gmail|mail\.google\.com)\b/i],
  ['outlook', 'Outlook', /\boutlook\b/i],
  ['slack', 'Slack', /\bslack\b/i],
  ['whatsapp', 'WhatsApp', /\bwhats ?app\b/i],
  ['linkedin', 'LinkedIn', /\blinked ?in\b/i],
  ['telegram', 'Telegram', /\btelegram\b/i],
  ['discord', 'Discord', /\bdiscord\b/i],
  ['teams', 'Teams', /\bteams\b/i],
  ['messenger', 'Messenger', /\bmessenger\b/i],
  ['instagram', 'Instagram', /\binstagram\b/i],
  ['x', 'X', /\b(?:twitter|tweet)\b|(?<![\w-])x\.com\b/i],
];

/** Where each app lives on the web. Its name in some other address means nothing. */
const HOSTS: readonly [id: string, host: RegExp][] = [
  ['gmail', /^mail\.google\.com$/],
  ['outlook', /^outlook\.(?:live|office|office365)\.com$/],
  ['slack', /^(?:[\w-]+\.)?slack\.com$/],
  ['whatsapp', /^web\.whatsapp\.com$/],
  ['linkedin', /^(?:[\w-]+\.)?linkedin\.com$/],
  ['telegram', /^web\.telegram\.org$/],
  ['discord', /^(?:[\w-]+\.)?discord\.com$/],
  ['teams', /^teams\.(?:microsoft|live)\.com$/],
  ['messenger', /^(?:www\.)?messenger\.com$/],
  ['instagram', /^(?:www\.)?instagram\.com$/],
  ['x', /^(?:www\.|mobile\.)?(?:x|twitter)\.com$/],
];

/** By id, those in which Enter sends what was typed. */
export const CHAT_APPS = wordSet('whatsapp telegram messenger instagram slack teams discord linkedin');

const NAME_WORD = String.raw`[A-Z\u0621-\u064A][\p{L}\p{M}\d_.'-]*`;
const TO_NAME = new RegExp(String.raw`\bto +(${NAME_WORD}(?: +${NAME_WORD}){0,2})`, 'u');

export function appFromWords(text: string): MessagingApp | null {
  const [id, name] = APPS.find(([, , words]) => words.test(text)) ?? [];
  return id && name ? { id, name } : null;
}

export function appAtAddress(address: string): MessagingApp | null {
  const host = URL.parse(address)?.hostname ?? '';
  const id = HOSTS.find(([, pattern]) => pattern.test(host))?.[0];
  const name = APPS.find(([app]) => app === id)?.[1];
  return id && name ? { id, name } : null;
}

/** The name in "Send a message to Sara Adel on WhatsApp"; empty when there is none, or it is an app's. */
export function recipientFromWords(text: string): string {
  const name = (TO_NAME.exec(text)?.[1] ?? '').replace(/ +(?:on|in|via|through)$/i, '');
  return appFromWords(name) ? '' : name;
}

/** Parts `"Sara Adel" <sara@example.com>` into the name and the address. */
export function splitRecipient(text: string): { name: string; detail?: string } {
  const [, written = '', address] = /^([^<>]*)<([^<>]+)>$/.exec(text.trim()) ?? [];
  if (!address) return { name: text.trim() };
  const name = written.trim().replace(/^"(.*)"$/, '$1');
  return name ? { name, detail: address.trim() } : { name: address.trim() };
}

/** One or two letters for an avatar. Of several people, those of the first. */
export function initialsOf(name: string): string {
  const trimmed = /[^<>,;]+/.exec(name)?.[0].trim() ?? '';
  if (trimmed.startsWith('#')) return '#';
  const parts = trimmed.replace(/^@|@.*/g, '').match(/[^\s._-]+/g) ?? [];
  const ends = parts.length > 1 ? [parts[0], parts.at(-1)] : parts;
  const initials = ends.map((part = '') => [...part][0]).join('');
  return initials.toUpperCase() || '?';
}
