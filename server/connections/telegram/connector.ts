// Telegram as a row of the relay's table: the operations that the program asks for by name.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  oneOf,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { said } from '../../../src/shared/language/said.ts';
import { Refused } from '../../http/route.ts';
import { type Connector, type ConnectorCall, notConnected, type ServiceAnswer } from '../connector.ts';
import { resultOf } from './bot-api.ts';
import type { TelegramBot } from './bot.ts';
import { TELEGRAM_KEY } from './door.ts';

/** How far behind a known message one is looked for whose answer was lost. */
const LOOK_AHEAD = 5;
/** The most that Telegram takes with a file. */
const CAPTION_CHARS = 1024;
const OGG = Buffer.from('OggS');

type BotOperation = (
  bot: TelegramBot,
  variables: UnknownRecord,
  signal: AbortSignal,
) => ServiceAnswer | Promise<ServiceAnswer>;

async function botOf({ context }: Pick<ConnectorCall, 'context'>): Promise<TelegramBot> {
  const bot = await context.telegram.open();
  if (!bot) throw notConnected('There is no Telegram bot.');
  return bot;
}

function answered(body: object, ok = true): ServiceAnswer {
  return { status: ok ? 200 : 500, ok, headers: {}, body };
}

/**
 * Whether a text has arrived since another message, with its number and time. A bot can read its chat only by forwarding
 * a message to itself, and the copy is deleted at once.
 */
async function findText(bot: TelegramBot, { text, after }: UnknownRecord, signal: AbortSignal) {
  const chat_id = bot.chat;
  const first = asNumber(after) + 1;
  for (let message_id = first; message_id < first + LOOK_AHEAD; message_id++) {
    const where = { chat_id, from_chat_id: chat_id, message_id, disable_notification: true };
    const copy = await bot.api.ask('forwardMessage', where, signal);
    if (!copy.ok) continue;
    const { message_id: copyId, text: found, forward_origin: origin } = asRecord(resultOf(copy));
    await bot.api.ask('deleteMessage', { chat_id, message_id: asNumber(copyId) }, signal);
    const { date, sender_user: sender } = asRecord(origin);
    if (asRecord(sender).is_bot === true && asString(found).trim() === asString(text).trim())
      return answered({ result: { message_id, date } });
  }
  return answered({ result: null });
}

function rowOf(buttons: unknown) {
  const row = asList(buttons).map((button) => {
    const { text, data } = asRecord(button);
    return { text: asString(text), callback_data: asString(data) };
  });
  return row.length > 0 ? { reply_markup: { inline_keyboard: [row] } } : {};
}

function bytesIn({ data }: UnknownRecord): Buffer<ArrayBuffer> {
  return Buffer.from(asString(data), 'base64');
}

const OPERATIONS: Readonly<Record<string, BotOperation>> = {
  claim: (bot) => answered({ messages: bot.claim() }),
  done: (bot, { ids }) => {
    const isKept = bot.done(asStrings(ids));
    return answered({ ok: isKept }, isKept);
  },
  inbox: (bot) => answered({ messages: bot.inbox() }),
  admit: (bot, { chat, isOwner }) => {
    const isDone = bot.admit(asNumber(chat), isOwner === true);
    return answered({ ok: isDone }, isDone);
  },
  // Nobody but the program asks for the messages here, so there is nobody to tell that it no longer does.
  agent: () => answered({ ok: true }),
  send: (bot, { text, buttons }, signal) =>
    bot.api.ask('sendMessage', { chat_id: bot.chat, text: asString(text), ...rowOf(buttons) }, signal),
  find: findText,
  unbutton: (bot, { messageId }, signal) =>
    bot.api.ask(
      'editMessageReplyMarkup',
      { chat_id: bot.chat, message_id: asNumber(messageId), reply_markup: { inline_keyboard: [] } },
      signal,
    ),
  typing: (bot, { action }, signal) => {
    const shown = oneOf(action, ['record_voice', 'upload_document'], 'typing');
    return bot.api.ask('sendChatAction', { chat_id: bot.chat, action: shown }, signal);
  },
  voice: (bot, variables, signal) => {
    const bytes = bytesIn(variables);
    const isOgg = bytes.subarray(0, OGG.length).equals(OGG);
    const voice = { name: isOgg ? 'voice.ogg' : 'voice.m4a', type: isOgg ? 'audio/ogg' : 'audio/mp4', bytes };
    return bot.api.ask(
      'sendVoice',
      { chat_id: bot.chat, voice, duration: asNumber(variables.durationS) },
      signal,
    );
  },
  document: async (bot, variables, signal) => {
    const file = { name: asString(variables.name, 'file'), bytes: bytesIn(variables) };
    const caption = asString(variables.caption).slice(0, CAPTION_CHARS);
    const rest = { chat_id: bot.chat, ...(caption && { caption }) };
    if (variables.photo === true) {
      const answer = await bot.api.ask('sendPhoto', { ...rest, photo: file }, signal);
      // Too large, too long a side, or no picture after all: it can still go as it is.
      if (answer.status !== 400 && answer.status !== 413) return answer;
    }
    return bot.api.ask('sendDocument', { ...rest, document: file }, signal);
  },
};

export const telegramConnector: Connector = {
  variables: [TELEGRAM_KEY],
  base: () => {
    throw new Refused(400, 'Telegram is asked for operations by name.');
  },
  headers: () => ({}),
  operations: Object.fromEntries(
    Object.entries(OPERATIONS).map(([name, operation]) => [
      name,
      async (variables, _send, call) => operation(await botOf(call), variables, call.signal),
    ]),
  ),
  status: async (call) => (await botOf(call)).state(),
  start: async (call) => (await botOf(call)).start(),
  disconnect: async ({ context }) => {
    await context.telegram.forget();
    return said('{label} is disconnected.', { label: 'Telegram' });
  },
};
