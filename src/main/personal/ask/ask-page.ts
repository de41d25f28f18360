// A message to a chat: something to do with the last answer, work for the agent, or a question.
import type { AppWindow } from '../../../platform/windows.ts';
import { actionFromWords, readDocFromWords } from '../../../shared/ask/action-words.ts';
import { awaitsYes, isAgentLine } from '../../../shared/ask/agent-turns.ts';
import { ASK_ACTION_MESSAGES, type AskActionResult, type AskSendReply } from '../../../shared/ask/actions.ts';
import type { AskChat, AskReply, AskTurn } from '../../../shared/ask/records.ts';
import { askRoute } from '../../../shared/ask/route.ts';
import type { AskService } from '../../../shared/ask/services.ts';
import { MINUTE_MS, type Timer } from '../../../shared/basics/time.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { freshIntegrationStatus } from '../../abilities/connections/status/status.ts';
import { addFact, proposeLearnedFact } from '../../agent/memory/items/store.ts';
import { routinesLink } from '../../agent/runs/slots.ts';
import { broadcastAll, push } from '../../core/bridge/push.ts';
import { logger } from '../../core/log/logger.ts';
import { askJson } from '../../core/routes/ask-json.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { readGoogleDocAloud } from '../gdocs/find.ts';
import { performAskAction } from './actions/perform.ts';
import { agentTurn, lastExchange, resultFor } from './actions/run-for-chat.ts';
import { answerQuestion, MAX_QUESTION, questionTurn } from './answer/answer-question.ts';
import { historyFrom } from './answer/history.ts';
import type { AskListeners } from './answer/progress.ts';
import { connectedAskServices, searchConnected } from './apps/read-apps.ts';
import { askChats } from './chats/ask-chats.ts';
import type { AskChatStore } from './chats/chat-store.ts';
import { factsFromQuestion } from './facts.ts';
import { askSources } from './own-records/sources.ts';

const log = logger('ask');

const DRAFT_GAP_MS = 60;
const STATUS_AGE_MS = 5 * MINUTE_MS;
const STATUS_WAIT_MS = 1500;

const BROKE =
  'Something went wrong looking through your meetings, notes and apps. Your question is still here.';
const PRIVACY_CHANGED = 'Privacy mode changed. Ask again in the current mode.';

/** By the id that the page gave its question. */
const inFlight = new Map<string, AbortController>();

export function cancelAsk(requestId: string): boolean {
  inFlight.get(requestId)?.abort();
  return true;
}

/** Sends the page the newest draft, at most once in a while. */
function progressTo(page: AppWindow | undefined, requestId: string): AskListeners & { done(): void } {
  if (!requestId) return { done() {} };
  let latest = '';
  let sentAt = 0;
  let timer: Timer | undefined;
  function send(): void {
    timer = undefined;
    sentAt = Date.now();
    push(page, 'meet:ask-progress', requestId, latest);
  }
  return {
    onDraft(text) {
      latest = text;
      timer ??= setTimeout(send, Math.max(0, sentAt + DRAFT_GAP_MS - Date.now()));
    },
    onStatus: (status) => push(page, 'ask:status', requestId, status),
    done: () => clearTimeout(timer),
  };
}

async function askConnected(): Promise<AskService[]> {
  await freshIntegrationStatus(STATUS_AGE_MS, STATUS_WAIT_MS).catch(() => {});
  return connectedAskServices();
}

/** Facts that the user asked to be remembered are kept; what they said in passing waits for their review. */
function learnFromQuestion(question: string, chatId: string): void {
  if (isIncognito()) return;
  try {
    const { told, noticed } = factsFromQuestion(question);
    const kept = told.filter((fact) => addFact(fact).added).length;
    const source = { kind: 'job', ref: `ask:${chatId}` } as const;
    const proposed = noticed.filter((fact) => proposeLearnedFact(fact, source).added).length;
    if (kept + proposed > 0) log.info(`memory: ${kept} kept as told, ${proposed} proposed for review`);
  } catch (error) {
    log.warn('could not pass a fact to memory:', error);
  }
}

interface Message {
  page: AppWindow | undefined;
  store: AskChatStore;
  chat: AskChat | null;
  question: string;
  requestId: string;
  study: boolean;
}

/** A yes or no to the routine that the chat's last turn asks about. */
async function routineAnswered({ store, chat, question }: Message): Promise<AskSendReply | null> {
  const last = chat?.turns.at(-1);
  const reply = chat && last && awaitsYes(last) && routinesLink.current?.takeAnswer?.(question, chat.id);
  if (!reply) return null;
  const answer: AskTurn = { ...agentTurn(), text: reply, agent: { state: 'done' } };
  return { ok: true, message: '', chat: await store.append(chat?.id, questionTurn(question), answer) };
}

async function handToAgent({ store, chat, question }: Message): Promise<AskSendReply> {
  const working = agentTurn();
  const changed = await store.append(chat?.id, questionTurn(question), working);
  void resultFor(question, { chatId: changed.id, ...lastExchange(chat) }).then(async ({ text, state }) => {
    if (state !== 'failed') noteUse('ask', 'action-agent-request');
    if (askChats() !== store) return;
    if (await store.update(changed.id, working.id, text, state)) broadcastAll('ask:chat-updated', changed.id);
  });
  return { ok: true, message: '', chat: changed };
}

function answerToActOn(chat: AskChat | null): AskTurn | undefined {
  return chat?.turns.findLast(({ role, text }) => role === 'assistant' && !isAgentLine(text));
}

async function answerInChat(message: Message): Promise<AskSendReply> {
  const { page, store, chat, question, requestId, study } = message;
  const refused = (text: Sayable): AskSendReply => ({ ok: false, message: text, chat });
  const { done, ...listeners } = progressTo(page, requestId);
  const stop = new AbortController();
  if (requestId) inFlight.set(requestId, stop);
  try {
    const {
      message: problem,
      answer,
      isTask,
    } = await answerQuestion(question, askSources, askJson, {
      history: historyFrom(chat?.turns ?? []),
      connected: await askConnected(),
      searchConnected,
      studyMode: study,
      mayBeTask: true,
      signal: stop.signal,
      ...listeners,
    });
    if (stop.signal.aborted) return refused('');
    if (!answer && !isTask) return refused(problem);
    if (askChats() !== store) return { ok: false, message: PRIVACY_CHANGED, chat: null };
    if (!answer) return await handToAgent(message);
    const changed = await store.append(chat?.id, questionTurn(question), answer);
    learnFromQuestion(question, changed.id);
    return { ok: true, message: '', chat: changed };
  } catch (error) {
    if (stop.signal.aborted) return refused('');
    log.error('the question could not be answered:', error);
    return refused(BROKE);
  } finally {
    done();
    if (inFlight.get(requestId) === stop) inFlight.delete(requestId);
  }
}

/** It counts as a use once there is an answer. */
export async function sendToChat(...message: Parameters<typeof replyInChat>): Promise<AskSendReply> {
  const reply = await replyInChat(...message);
  if (reply.ok && reply.action?.ok !== false) noteUse('ask', 'everything');
  return reply;
}

async function replyInChat(
  page: AppWindow | undefined,
  chatId: unknown,
  words: string,
  requestId: string,
  study: boolean,
): Promise<AskSendReply> {
  const store = askChats();
  const chat = await store.get(chatId);
  const question = cutText(words.trim(), MAX_QUESTION);
  const acted = (action: AskActionResult): AskSendReply => ({ ok: true, message: '', chat, action });
  const message = { page, store, chat, question, requestId, study };
  const confirmed = await routineAnswered(message);
  if (confirmed) return confirmed;

  const document = readDocFromWords(question);
  if (document) {
    const { ok, message, values, url } = await readGoogleDocAloud(document, 'always');
    if (ok) noteUse('ask', 'action-read-doc');
    return acted({ ok, message, ...(values && { params: values }), ...(url && { url }) });
  }

  const action = actionFromWords(question);
  if (!action) return askRoute(question, study) === 'agent' ? handToAgent(message) : answerInChat(message);

  const answer = answerToActOn(chat);
  if (!chat || !answer) return acted({ ok: false, message: ASK_ACTION_MESSAGES.noAnswer });
  return acted(await performAskAction({ ...action, chatId: chat.id, turnId: answer.id }));
}

/** A question outside any chat. */
export async function askOnce(
  page: AppWindow | undefined,
  question: string,
  turns: readonly AskTurn[],
  requestId: string,
): Promise<AskReply> {
  const { done, ...listeners } = progressTo(page, requestId);
  try {
    const reply = await answerQuestion(question, askSources, askJson, {
      history: historyFrom(turns),
      connected: await askConnected(),
      searchConnected,
      ...listeners,
    });
    if (reply.ok) noteUse('ask', 'everything');
    return reply;
  } catch (error) {
    logger('meet:ask').error('the question could not be answered:', error);
    return { ok: false, message: BROKE, answer: null };
  } finally {
    done();
  }
}
