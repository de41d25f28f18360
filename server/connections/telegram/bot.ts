// The user's own Telegram bot: the link to their one chat, and the messages that wait for the program.
import type { Update } from '@grammyjs/types';
import { randomBytes, randomInt } from 'node:crypto';
import type { ChatGuest } from '../../../src/shared/account/sync.ts';
import { logger } from '../../../src/main/core/log/logger.ts';
import { errorMessage } from '../../../src/shared/basics/errors.ts';
import { asList, asNumber, asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';
import { backOff, DAY_MS, MINUTE_MS, SECOND_MS, sleep } from '../../../src/shared/basics/time.ts';
import { said } from '../../../src/shared/language/said.ts';
import { Refused } from '../../http/route.ts';
import type { ConnectorState } from '../connector.ts';
import { notConnected } from '../connector.ts';
import type { SealedRecord } from '../sealed-record.ts';
import { BotApi, reasonOf, resultOf } from './bot-api.ts';
import { TELEGRAM_KEY } from './door.ts';
import { setMenu } from './menu.ts';
import {
  type BotMessage,
  claimed,
  readUpdate,
  type Sender,
  senderOf,
  type StoredMessage,
} from './messages.ts';

const log = logger('server');

const CODE_LIFE_MS = 10 * MINUTE_MS;
/** Below the minute of silence after which a call is given up. */
const LONG_POLL_SECONDS = 50;
const FIRST_RETRY_MS = SECOND_MS;
const LAST_RETRY_MS = MINUTE_MS;
/** An empty answer that comes sooner than this did not wait, so the next question has to. */
const QUICK_ANSWER_MS = SECOND_MS;
/** After a week without messages Telegram begins with any number, and an old offset would hide what comes. */
const OFFSET_LIFE_MS = 6 * DAY_MS;
/** Nobody writes more before they are let in. */
const MAX_HELD_MESSAGES = 20;
const MAX_GUESTS = 5;
const START = /^\/start(?:@\w+)?\s+([\w-]+)\s*$/;

interface Link {
  /** The bot that it belongs to. */
  bot: string;
  user: number;
  chat: number;
  account: string;
  messages: StoredMessage[];
  /** Of the first update that is not stored yet, and when that was known. */
  offset: number;
  offsetAt: number;
}

/** Somebody who opened a link. It becomes the link once the user has said at the computer that it is them. */
interface Guest extends Link {
  /** Sent to that chat, and shown by the question: names can be made up. */
  check: string;
}

const WHO_ASKS = {
  en: (check: string) =>
    `Dorvane now asks on your computer whether this chat is yours. It shows the number ${check}. Say yes there.`,
  ar: (check: string) =>
    `يسألك Dorvane الآن على كمبيوترك هل هذه المحادثة لك. سيظهر هناك الرقم ${check}، فأجب بنعم.`,
};

/** A bot keeps its number when its token is renewed. */
const botOf = (token: string) => token.split(':', 1)[0] ?? '';

function readLink(text: string): Link | null {
  const { bot, user, chat, account, messages, offset, offsetAt } = asRecord(parseJson(text));
  if (typeof bot !== 'string' || typeof user !== 'number' || typeof chat !== 'number') return null;
  return {
    bot,
    user,
    chat,
    account: asString(account),
    // Sealed by us, so it is what we wrote.
    messages: asList(messages) as StoredMessage[],
    offset: asNumber(offset),
    offsetAt: asNumber(offsetAt),
  };
}

export class TelegramBot {
  readonly #record: SealedRecord;
  readonly #token: () => string;
  readonly #onArrival: () => void;
  /** The codes that can link a chat, and until when. */
  readonly #codes = new Map<string, number>();
  readonly #closing = new AbortController();
  #guests: Guest[] = [];
  #link: Link | null;
  #listening = false;
  /** Telegram does not take the token any more. The link stays, for the bot's next one. */
  #isRefused = false;
  /** Confirms updates that nothing was stored of. */
  #seen = 0;

  constructor(record: SealedRecord, token: () => string, onArrival: () => void) {
    this.#record = record;
    this.#token = token;
    this.#onArrival = onArrival;
    this.#link = readLink(record.read());
  }

  get api(): BotApi {
    return new BotApi(this.#token());
  }

  /** The linked chat, for whatever is sent to it. */
  get chat(): number {
    return this.#linked().chat;
  }

  state(): ConnectorState {
    const link = this.#current();
    return { connected: link !== null && !this.#isRefused, account: link?.account ?? null };
  }

  sync(): { linked: boolean; pending: number; guest?: ChatGuest } {
    const link = this.#current();
    const [guest] = this.#guests;
    return {
      linked: link !== null,
      pending: link?.messages.length ?? 0,
      ...(guest && { guest: { chat: guest.chat, name: guest.account, check: guest.check } }),
    };
  }

  /** Links the chat of somebody who opened a link, in the place of the present one, or turns them away. */
  admit(chat: number, isOwner: boolean): boolean {
    const guest = this.#guests.find((each) => each.chat === chat);
    // Whatever the answer is, the link has done its work, or is known to others.
    this.#codes.clear();
    if (!guest) return false;
    const { check: _check, ...link } = guest;
    if (isOwner && !this.#keep(link)) return false;
    this.#guests = isOwner ? [] : this.#guests.filter((each) => each !== guest);
    return true;
  }

  /** Gives the link with which a chat can ask to be connected, for ten minutes. */
  async start(): Promise<{ url: string }> {
    const { api } = this;
    const me = await api.ask('getMe', {}, this.#closing.signal);
    const name = asString(asRecord(resultOf(me)).username);
    if (!me.ok || !name)
      throw new Refused(
        409,
        said("Telegram refuses the bot's token ({reason}). Check {name}.", {
          reason: reasonOf(me),
          name: TELEGRAM_KEY,
        }),
      );
    const hook = await api.ask('getWebhookInfo', {}, this.#closing.signal);
    if (asString(asRecord(resultOf(hook)).url))
      throw new Refused(
        409,
        said(
          'This bot sends its messages to a web address (a webhook), so another program uses it. Make a bot of its own for Dorvane.',
        ),
      );
    void setMenu(api, this.#closing.signal);
    const code = randomBytes(24).toString('base64url');
    this.#codes.set(code, Date.now() + CODE_LIFE_MS);
    this.listen();
    return { url: `https://t.me/${name}?start=${code}` };
  }

  unlink(): void {
    this.#codes.clear();
    this.#guests = [];
    this.#link = null;
    this.#record.write(null);
  }

  /** All that waits. A message is given again until it is done. */
  claim(): object[] {
    const link = this.#linked();
    if (link.messages.some((message) => !message.claimed))
      this.#keep({ ...link, messages: link.messages.map((message) => ({ ...message, claimed: true })) });
    return link.messages.map((message) => claimed(message, Date.now()));
  }

  done(ids: readonly string[]): boolean {
    const link = this.#current();
    return !link || this.#keep({ ...link, messages: link.messages.filter(({ id }) => !ids.includes(id)) });
  }

  /** Hands over the texts that nobody claimed, and clears them. */
  inbox(): object[] {
    const texts = this.#linked().messages.filter(({ kind, claimed: isTaken }) => kind === 'text' && !isTaken);
    return this.done(texts.map(({ id }) => id)) ? texts.map((message) => claimed(message, Date.now())) : [];
  }

  holdsFile(fileId: string): boolean {
    return this.#current()?.messages.some(({ file }) => file?.id === fileId) ?? false;
  }

  /** Asks Telegram for messages for as long as any can matter. */
  listen(): void {
    if (this.#listening || this.#closing.signal.aborted) return;
    this.#listening = true;
    void this.#poll().finally(() => (this.#listening = false));
  }

  close(): void {
    this.#closing.abort();
  }

  /** The link, unless it belongs to another bot than the token's. */
  #current(): Link | null {
    const token = this.#token();
    if (token && this.#link && this.#link.bot !== botOf(token)) this.unlink();
    return this.#link;
  }

  #linked(): Link {
    const link = this.#current();
    if (!link) throw notConnected('Telegram is not linked. Connect it on the Integrations page.');
    return link;
  }

  /** False, with nothing changed, when it cannot be stored. */
  #keep(link: Link): boolean {
    if (!this.#record.write(JSON.stringify(link))) return false;
    this.#link = link;
    return true;
  }

  #isExpecting(): boolean {
    for (const [code, until] of this.#codes) if (until < Date.now()) this.#codes.delete(code);
    return this.#token() !== '' && (this.#current() !== null || this.#codes.size + this.#guests.length > 0);
  }

  async #poll(): Promise<void> {
    const { signal } = this.#closing;
    let failures = 0;
    while (!signal.aborted && this.#isExpecting()) {
      const askedAt = Date.now();
      try {
        const updates = await this.#ask(signal);
        const isStored = this.#take(updates);
        if (!isStored) throw new Error('the messages could not be stored');
        failures = 0;
        if (updates.length === 0 && Date.now() - askedAt < QUICK_ANSWER_MS)
          await sleep(QUICK_ANSWER_MS, signal);
      } catch (error) {
        if (signal.aborted) return;
        if (failures === 0) log.warn(`no messages from Telegram: ${errorMessage(error)}`);
        await sleep(backOff(failures++, FIRST_RETRY_MS, LAST_RETRY_MS), signal).catch(() => {});
      }
    }
  }

  async #ask(signal: AbortSignal): Promise<Update[]> {
    const { offset = 0, offsetAt = 0 } = this.#link ?? {};
    const next = Math.max(this.#seen, Date.now() - offsetAt < OFFSET_LIFE_MS ? offset : 0);
    const answer = await this.api.ask(
      'getUpdates',
      {
        ...(next > 0 && { offset: next }),
        timeout: LONG_POLL_SECONDS,
        allowed_updates: ['message', 'callback_query'],
      },
      signal,
    );
    this.#isRefused = answer.status === 401;
    if (!answer.ok) throw new Error(reasonOf(answer));
    // It was asked for, so its newest updates are confirmed and need no number any more.
    this.#seen = 0;
    // Only Telegram answers here, in the form that it documents.
    return asList(resultOf(answer)) as Update[];
  }

  /** Everything is stored before the next question confirms it. */
  #take(updates: readonly Update[]): boolean {
    if (updates.length === 0) return true;
    const before = this.#current();
    let link = before;
    for (const update of updates) {
      const sender = senderOf(update);
      const code = START.exec(update.message?.text ?? '')?.[1];
      const isInvited = code !== undefined && (this.#codes.get(code) ?? 0) > Date.now();
      // A code that is worth nothing any more gets no answer, whoever sends it.
      if (!sender || (code !== undefined && !isInvited)) continue;
      const message = readUpdate(update);
      if (!message) continue;
      const kept = isInvited ? { ...message, text: '/start' } : message;
      if (link && sender.user === link.user && sender.chat === link.chat) {
        if (link.messages.some(({ id }) => id === message.id)) continue;
        if (update.callback_query) this.#acknowledge(update.callback_query.id);
        link = { ...link, messages: [...link.messages, kept] };
      } else {
        this.#hold(sender, kept, isInvited);
      }
    }
    const next = Math.max(...updates.map(({ update_id: id }) => id)) + 1;
    if (link && link !== before) {
      if (!this.#keep({ ...link, offset: next, offsetAt: Date.now() })) return false;
      this.#onArrival();
    }
    this.#seen = next;
    return true;
  }

  /** Keeps what a guest writes until the user has said who they are. Nobody else is heard. */
  #hold({ user, chat, name, isPrivate, isArabic }: Sender, message: BotMessage, isInvited: boolean): void {
    const known = this.#guests.find((guest) => guest.chat === chat && guest.user === user);
    if (known) {
      const isNew = known.messages.every(({ id }) => id !== message.id);
      if (isNew && known.messages.length < MAX_HELD_MESSAGES) known.messages.push(message);
    } else if (isInvited && isPrivate && this.#guests.length < MAX_GUESTS) {
      const check = String(randomInt(1000, 10_000));
      const bot = botOf(this.#token());
      const messages = [message];
      this.#guests.push({ bot, user, chat, account: name, messages, offset: 0, offsetAt: 0, check });
      this.api
        .ask(
          'sendMessage',
          { chat_id: chat, text: WHO_ASKS[isArabic ? 'ar' : 'en'](check) },
          this.#closing.signal,
        )
        .catch(() => log.info('a new Telegram chat could not be told its number'));
      this.#onArrival();
    }
  }

  /** Until then the button shows that it is waiting. */
  #acknowledge(id: string): void {
    this.api
      .ask('answerCallbackQuery', { callback_query_id: id }, this.#closing.signal)
      .catch(() => log.info('a press on a Telegram button could not be acknowledged'));
  }
}
