// Lets the user's bot answer while this computer is off: a copy of what it may know goes to the server whenever it
// changes, and what was answered meanwhile comes home to Ask.
import { randomUUID } from 'node:crypto';
import { platform } from '../../../../platform/current.ts';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asNumber, asRecord, asString, isRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { tzOffsetMinutes } from '../../../../shared/grow/days.ts';
import { countedArabic } from '../../../../shared/language/counted-arabic.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { confirmedItems } from '../../../agent/memory/items/store.ts';
import { onMemoryChanged } from '../../../agent/memory/sections/files.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call } from '../../../core/account/api-call.ts';
import { account, credentials } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { readAnswer } from '../../../core/net/answers.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import { questionTurn } from '../../../personal/ask/answer/answer-question.ts';
import { askChats } from '../../../personal/ask/chats/ask-chats.ts';
import { listNotes } from '../../../personal/notes/store/notes.ts';
import { type AwayEntry, awayBrief, type AwayLanguage, awayLogText } from './brief.ts';

const log = logger('away');

const FIRST_WORK_MS = 25 * SECOND_MS;
const WATCH_EVERY_MS = MINUTE_MS;
const SYNC_EVERY_MS = 30 * MINUTE_MS;
const TAKE_EVERY_MS = 10 * MINUTE_MS;

interface AwayState {
  /** Of the last brief that the server kept. */
  sentHash: string | null;
  sentAt: number;
  /** The server holds a brief. */
  on: boolean;
  /** The chat that collects the answers. */
  chatId: string | null;
}

const state = new KeptState<AwayState>('away.json', (stored) => {
  const file = asRecord(stored);
  return {
    ...file,
    sentHash: asString(file.sentHash) || null,
    sentAt: asNumber(file.sentAt),
    on: file.on === true,
    chatId: asString(file.chatId) || null,
  };
});

let syncing = false;
let timers: Timer[] = [];
let checkedAt = 0;
let takenAt = 0;
let stopListening = () => {};

function awayOn(): boolean {
  return getSettings().awayAnswers === true;
}

const language = (): AwayLanguage => (uiLanguageOf(getSettings()) === 'ar' ? 'ar' : 'en');

/** Null when no answer comes. */
function ask(path: string, options: RequestInit): Promise<Response | null> {
  return call(path, options, ACCOUNT_REQUEST_TIMEOUT_MS).catch(() => null);
}

async function buildBrief(): Promise<string> {
  return JSON.stringify(
    awayBrief({
      items: confirmedItems(),
      notes: listNotes(),
      chats: await askChats()
        .all()
        .catch(() => []),
      name: account()?.name ?? '',
      lang: language(),
      tz: tzOffsetMinutes(),
      now: Date.now(),
    }),
  );
}

async function deleteBrief(): Promise<void> {
  const { on, sentHash } = state.current;
  if (!on && !sentHash) return;
  const response = await ask('/api/away/brief', { method: 'DELETE' });
  if (!response?.ok) return;
  state.note((before) => ({ ...before, on: false, sentHash: null, sentAt: 0 }));
  noteUse('telegram', 'away:off');
}

async function sendBrief(): Promise<void> {
  const body = await buildBrief();
  const hash = sha256Hex(body);
  const { on, sentHash } = state.current;
  // Incognito or a sign-out may have come while the chats were read.
  if (isIncognito() || !credentials() || (on && hash === sentHash)) return;
  const headers = { 'content-type': 'application/json' };
  const response = await ask('/api/away/brief', { method: 'PUT', headers, body });
  if (!response) return;
  if (!response.ok) return log.warn(`the server did not keep the copy (${response.status})`);
  if (!on) noteUse('telegram', 'away:on');
  state.note((before) => ({ ...before, on: true, sentHash: hash, sentAt: Date.now() }));
}

/** Brings the server's copy in line with the setting and with what it is made from. */
export async function syncAway(): Promise<void> {
  if (isIncognito() || syncing || !credentials()) return;
  syncing = true;
  try {
    await (awayOn() ? sendBrief() : deleteBrief());
  } finally {
    syncing = false;
  }
}

function readEntry(value: unknown): AwayEntry {
  const { at, question, reply, kind, runAt } = asRecord(value);
  return {
    at: typeof at === 'number' ? new Date(at).toISOString() : asString(at),
    question: asString(question),
    reply: asString(reply),
    kind: asString(kind),
    runAt: asString(runAt),
  };
}

/** Each by itself: they are handed over only once, and one that is wrong must not cost the others. */
async function addToAsk(value: unknown): Promise<void> {
  const entry = readEntry(value);
  const answeredAt = Date.parse(entry.at);
  const at = Number.isNaN(answeredAt) ? new Date() : new Date(answeredAt);
  const answer = {
    id: randomUUID(),
    role: 'assistant' as const,
    text: awayLogText(entry, language()),
    citations: [],
    at: at.toISOString(),
  };
  const chat = await askChats().append(state.current.chatId, questionTurn(entry.question, at), answer);
  if (chat.id !== state.current.chatId) state.note((before) => ({ ...before, chatId: chat.id }));
}

function announce(count: number): void {
  const { notifications } = platform();
  if (!notifications.isSupported()) return;
  const one = count === 1;
  const [title, body] =
    language() === 'ar'
      ? [
          'أثناء إغلاق جهازك',
          `رد Dorvane على ${countedArabic(count, ['رسالة', 'رسالتين', 'رسائل', 'رسالة'])} في Telegram. افتح صفحة «اسأل» لتقرأ الردود.`,
        ]
      : [
          'While your computer was off',
          `Dorvane answered ${count} Telegram message${one ? '' : 's'}. Open Ask to see ${one ? 'it' : 'them'}.`,
        ];
  notifications.show({ title, body, onClick: () => openDorvanePage('/ask') });
}

/** Gives how many answers came home. */
export async function takeAwayLog(): Promise<number> {
  if (isIncognito() || !credentials()) return 0;
  const response = await ask('/api/away/log/take', { method: 'POST' });
  const entries = response?.ok ? asList((await readAnswer(response)).entries).filter(isRecord) : [];
  if (entries.length === 0) return 0;
  for (const entry of entries) {
    await addToAsk(entry).catch((error: unknown) =>
      log.warn('could not add the answers to Ask:', errorMessage(error)),
    );
  }
  bestEffort(() => announce(entries.length));
  noteUse('telegram', 'away:answers_home');
  return entries.length;
}

function watch(): void {
  const now = Date.now();
  const isSyncDue = awayOn() !== state.current.on || now - checkedAt >= SYNC_EVERY_MS;
  if (isSyncDue && !syncing) {
    checkedAt = now;
    void syncAway();
  }
  if (!awayOn() || now - takenAt < TAKE_EVERY_MS) return;
  takenAt = now;
  void takeAwayLog();
}

/** A server on this computer is off when the computer is. */
export function startAway(): void {
  if (usesLocalApi()) return;
  timers = [
    setTimeout(() => void takeAwayLog().then(() => syncAway()), FIRST_WORK_MS).unref(),
    setInterval(watch, WATCH_EVERY_MS).unref(),
  ];
  // What was corrected or forgotten must not be answered for half an hour more.
  stopListening = onMemoryChanged(() => (checkedAt = 0));
}

/** Sends a last copy, which the quit does not wait for. */
export function stopAway(): void {
  if (timers.length > 0 && awayOn()) void syncAway();
  for (const timer of timers) clearTimeout(timer);
  timers = [];
  stopListening();
  checkedAt = 0;
  takenAt = 0;
}

/** The server has no copy for whoever signs in next. */
export function forgetAway(): void {
  if (state.current.sentHash) state.note((before) => ({ ...before, sentHash: null }));
}
