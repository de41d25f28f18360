// Plays Telegram's Bot API and the people who write to a bot. It keeps updates until their offset is confirmed, and
// refuses what is larger than Telegram takes.
import type { Update } from '@grammyjs/types';
import { buffer } from 'node:stream/consumers';
import {
  asNumber,
  asRecord,
  asString,
  parseJson,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { serveOnLoopback } from '../local-api/loopback-server.ts';

const MIB = 1024 * 1024;
const MAX_TEXT = 4096;
const MAX_BUTTON_BYTES = 64;
const PICTURE = /^(?:\xff\xd8|\x89PNG|RIFF)/;
const MAX_FILE_OUT = 20 * MIB;

export interface SentByBot {
  method: string;
  id: number;
  text: string;
  date: number;
  buttons: { text: string; data: string }[];
  file?: { name: string; bytes: Buffer };
  fields: UnknownRecord;
}

interface Person {
  id: number;
  first_name: string;
  is_bot: false;
}

class Refusal extends Error {
  readonly status: number;
  constructor(status: number, description: string) {
    super(description);
    this.status = status;
  }
}

export class TelegramStandIn {
  readonly token = '4242:secret-bot-token';
  readonly owner: Person = { id: 1001, first_name: 'Nora', is_bot: false };
  readonly stranger: Person = { id: 2002, first_name: 'Mallory', is_bot: false };
  /** What the bot sent, without its signs of typing. */
  readonly sent: SentByBot[] = [];
  readonly calls: string[] = [];
  webhook = '';
  /** While it is on, every connection is cut. */
  isDown = false;
  /** The answer to the next message with these words is lost, and then all connections, until it is back. */
  loses: RegExp | undefined;
  environment: Record<string, string> = {};
  #updates: Update[] = [];
  #files = new Map<string, Buffer>();
  #lastId = 100;
  #lastDate = 0;
  #wake = new Set<() => void>();
  /** The messages that `heard` has given. */
  #heard = new Set<SentByBot>();
  #around: { before: () => void; after: () => void } | undefined;
  #close = () => Promise.resolve();

  static async start(): Promise<TelegramStandIn> {
    const telegram = new TelegramStandIn();
    const server = await serveOnLoopback(async (incoming, outgoing) => {
      const url = incoming.url ?? '';
      const content = await buffer(incoming);
      if (telegram.isDown) return incoming.socket.destroy();
      const file = url.split(`/file/bot${telegram.token}/`)[1];
      if (file) return outgoing.end(telegram.#files.get(file));
      const [, token, method = ''] = /^\/bot([^/]+)\/(\w+)/.exec(url) ?? [];
      const fields = await readFields(content, incoming.headers['content-type'] ?? '');
      try {
        if (token !== telegram.token) throw new Refusal(401, 'Unauthorized');
        telegram.calls.push(method);
        const result = await telegram.#answer(method, fields);
        if (telegram.isDown) return incoming.socket.destroy();
        const around = Array.isArray(result) && result.length > 0 ? telegram.#takeAround() : undefined;
        around?.before();
        outgoing
          .writeHead(200, { 'content-type': 'application/json' })
          .end(JSON.stringify({ ok: true, result }), around?.after);
      } catch (error) {
        const status = error instanceof Refusal ? error.status : 500;
        const description = error instanceof Error ? error.message : '';
        outgoing
          .writeHead(status, { 'content-type': 'application/json' })
          .end(JSON.stringify({ ok: false, error_code: status, description }));
      }
    });
    telegram.environment = { DORVANE_ADDRESS_TELEGRAM_API: server.origin };
    telegram.#close = () => server.close();
    return telegram;
  }

  async stop(): Promise<void> {
    this.isDown = true;
    this.#wakeAll();
    await this.#close();
  }

  /** Ends every connection until it is back. */
  goDown(isDown = true): void {
    this.isDown = isDown;
    this.#wakeAll();
  }

  /** Does something right before the next messages leave for the bot, and something right after. */
  aroundNextUpdates(before: () => void, after: () => void): void {
    this.#around = { before, after };
  }

  /** A message of the owner's, unless another person or chat is given. */
  say(text: string, more: UnknownRecord = {}, from = this.owner): void {
    const message = {
      message_id: ++this.#lastId,
      date: this.#now(),
      from,
      chat: { id: from.id, type: 'private', first_name: from.first_name },
      ...(text && { text }),
      ...more,
    };
    this.#add({ message });
  }

  sendFile(
    kind: 'voice' | 'document' | 'photo',
    bytes: Buffer,
    more: UnknownRecord = {},
    from?: Person,
  ): void {
    const id = `file-${++this.#lastId}`;
    this.#files.set(id, bytes);
    const file = { file_id: id, file_unique_id: id, file_size: bytes.length, width: 10, height: 10, ...more };
    this.say('', { [kind]: kind === 'photo' ? [{ ...file, file_id: 'small', width: 1 }, file] : file }, from);
  }

  press(data: string, from = this.owner): void {
    const message = { message_id: 1, date: this.#now(), chat: { id: from.id, type: 'private' } };
    this.#add({ callback_query: { id: String(++this.#lastId), from, message, chat_instance: '1', data } });
  }

  /** Presses the button whose label has these words, on the newest message that has one. */
  pressLabel(label: string): void {
    const buttons = this.sent.toReversed().flatMap((each) => each.buttons);
    const found = buttons.find(({ text }) => text.includes(label));
    if (!found) throw new Error(`There is no button "${label}".`);
    this.press(found.data);
  }

  /** How many updates the bot has not confirmed. */
  get unconfirmed(): number {
    return this.#updates.length;
  }

  /** The bot's oldest message with these words that was not given before. */
  heard(words: RegExp): SentByBot | undefined {
    const found = this.sent.find((message) => !this.#heard.has(message) && words.test(message.text));
    if (found) this.#heard.add(found);
    return found;
  }

  texts(): string[] {
    return this.sent.map(({ text }) => text);
  }

  #takeAround() {
    const around = this.#around;
    this.#around = undefined;
    return around;
  }

  #now(): number {
    // No two of them in the same second: the answer to a question is always later than the question.
    return (this.#lastDate = Math.max(Math.floor(Date.now() / 1000), this.#lastDate + 1));
  }

  #add(update: object): void {
    // The parts of an update that the bot reads.
    this.#updates.push({ update_id: ++this.#lastId, ...update } as Update);
    this.#wakeAll();
  }

  #wakeAll(): void {
    for (const wake of this.#wake) wake();
    this.#wake.clear();
  }

  async #getUpdates({ offset, timeout }: UnknownRecord): Promise<Update[]> {
    this.#updates = this.#updates.filter(({ update_id: id }) => id >= asNumber(offset));
    if (this.#updates.length === 0) {
      await new Promise<void>((resolve) => {
        this.#wake.add(resolve);
        setTimeout(resolve, asNumber(timeout) * 1000).unref();
      });
    }
    return this.#updates;
  }

  #answer(method: string, fields: UnknownRecord): unknown {
    if (method === 'getUpdates') return this.#getUpdates(fields);
    if (method === 'getMe')
      return { id: 4242, is_bot: true, first_name: 'Dorvane', username: 'NorasDorvaneBot' };
    if (method === 'getWebhookInfo') return { url: this.webhook };
    if (method === 'getFile') {
      const id = asString(fields.file_id);
      const size = this.#files.get(id)?.length ?? 0;
      if (size > MAX_FILE_OUT) throw new Refusal(400, 'Bad Request: file is too big');
      return { file_id: id, file_path: id };
    }
    if (/^send(?:Message|Voice|Photo|Document)$/.test(method)) return this.#keep(method, fields);
    if (method === 'forwardMessage') {
      const message = this.sent.find(({ id }) => id === asNumber(fields.message_id));
      if (!message) throw new Refusal(400, 'Bad Request: message to forward not found');
      const origin = { type: 'user', date: message.date, sender_user: { id: 4242, is_bot: true } };
      return { message_id: ++this.#lastId, date: this.#now(), text: message.text, forward_origin: origin };
    }
    if (method === 'editMessageReplyMarkup') {
      const message = this.sent.find(({ id }) => id === asNumber(fields.message_id));
      if (message) message.buttons = [];
    }
    return true;
  }

  #keep(method: string, fields: UnknownRecord): unknown {
    const { inline_keyboard: rows } = asRecord(fields.reply_markup);
    const buttons = (Array.isArray(rows) ? rows.flat() : []).map((button) => ({
      text: asString(asRecord(button).text),
      data: asString(asRecord(button).callback_data),
    }));
    if (buttons.some(({ data }) => !data || Buffer.byteLength(data) > MAX_BUTTON_BYTES))
      throw new Refusal(400, 'Bad Request: BUTTON_DATA_INVALID');
    const text = asString(fields.text ?? fields.caption);
    if (method === 'sendMessage' && (!text.trim() || text.length > MAX_TEXT))
      throw new Refusal(
        400,
        text.trim() ? 'Bad Request: message is too long' : 'Bad Request: message text is empty',
      );
    const found = Object.values(fields).find(
      (value): value is SentByBot['file'] => asRecord(value).bytes !== undefined,
    );
    if (found && found.bytes.length > (method === 'sendPhoto' ? 10 : 50) * MIB)
      throw new Refusal(method === 'sendPhoto' ? 400 : 413, 'Bad Request: file is too big');
    if (found && method === 'sendPhoto' && !PICTURE.test(found.bytes.subarray(0, 4).toString('latin1')))
      throw new Refusal(400, 'Bad Request: IMAGE_PROCESS_FAILED');
    const id = ++this.#lastId;
    const date = this.#now();
    this.sent.push({ method, id, text, buttons, fields, date, ...(found && { file: found }) });
    if (this.loses?.test(text)) this.goDown();
    return { message_id: id, date, chat: { id: fields.chat_id } };
  }
}

async function readFields(content: Buffer, type: string): Promise<UnknownRecord> {
  if (!type.startsWith('multipart/')) return asRecord(parseJson(content.toString()));
  const form = await new Response(new Uint8Array(content), { headers: { 'content-type': type } }).formData();
  const fields: UnknownRecord = {};
  for (const [name, value] of form) {
    fields[name] =
      typeof value === 'string'
        ? (parseJson(value) ?? value)
        : { name: value.name, bytes: Buffer.from(await value.arrayBuffer()) };
  }
  return fields;
}
