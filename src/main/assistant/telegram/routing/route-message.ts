// Decides what a message is: a command, an answer, a button press, guidance for a running task, or a task.
import { spokenAnswer } from '../../../../shared/agent/spoken/answers.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { type ButtonAction, readButtonData } from './button-data.ts';
import type { ChatState } from './chat-state.ts';
import type { TelegramMessage } from './message.ts';

const FOLLOW_UP_WINDOW_MS = 30 * MINUTE_MS;
const ANSWER_WINDOW_MS = 12 * HOUR_MS;
const DESK_CONFIRM_WINDOW_MS = HOUR_MS;

export type TelegramRoute =
  | { type: 'stale-button' | 'status' | 'stop' | 'help' | 'jobs' | 'new' | 'empty' }
  /** A yes or no to a question that its writer had not seen, or behind which another came. */
  | { type: 'early-answer' }
  | { type: 'confirm'; approved: boolean; key: string }
  | { type: 'button'; action: ButtonAction; key: string }
  | { type: 'steer' | 'task'; text: string }
  | { type: 'answer'; text: string; fromRunId: string; task: string; question: string }
  | { type: 'follow'; text: string; fromRunId: string };

export type ReadMessage = Pick<TelegramMessage, 'kind'> &
  Partial<Pick<TelegramMessage, 'data' | 'at' | 'forwarded'>>;

const COMMAND = /^\/(\w+)(?:@\w+)?(?:\s+([\s\S]*))?$/;
const COMMANDS = new Map<string, 'status' | 'stop' | 'help' | 'jobs'>([
  ['status', 'status'],
  ['stop', 'stop'],
  ['cancel', 'stop'],
  ['help', 'help'],
  ['start', 'help'],
  ['chat', 'help'],
  ['jobs', 'jobs'],
]);

function commandIn(text: string): TelegramRoute | null {
  const [, word = '', argument = ''] = COMMAND.exec(text) ?? [];
  const name = word.toLowerCase();
  if (name === 'new') return argument.trim() ? { type: 'task', text: argument.trim() } : { type: 'new' };
  const type = COMMANDS.get(name);
  return type ? { type } : null;
}

function pressed(data: string, chat: ChatState, isKnownKey: (key: string) => boolean): TelegramRoute {
  const button = readButtonData(data);
  if (!button) return { type: 'stale-button' };
  const isOpenCard = button.action === 'confirm' && chat.pendingConfirm?.key === button.key;
  if (!isOpenCard && !isKnownKey(button.key)) return { type: 'stale-button' };
  if (button.action === 'confirm') return { type: 'confirm', approved: button.approved, key: button.key };
  return { type: 'button', action: button.action, key: button.key };
}

/** Whether a message was written after a question was there to be read. */
export function wasAsked({ reachedAt }: { reachedAt: number | null }, { at = '' }: ReadMessage): boolean {
  return reachedAt !== null && Date.parse(at) > reachedAt;
}

function answered(
  message: ReadMessage,
  text: string,
  chat: ChatState,
  now: number,
  isKnownKey: (key: string) => boolean,
): TelegramRoute | null {
  const { pendingConfirm, deskConfirm, running, last } = chat;
  const deskAskedAt = deskConfirm?.at ?? 0;
  const isDeskOpen =
    !running &&
    deskConfirm !== null &&
    now - deskAskedAt <= DESK_CONFIRM_WINDOW_MS &&
    // A result that came after it is what a "send it" means.
    deskAskedAt > (last?.endedAt ?? 0) &&
    isKnownKey(deskConfirm.key);
  const question = pendingConfirm ?? (isDeskOpen ? deskConfirm : null);
  const answer = question && spokenAnswer(text, question.question);
  if (!question || !answer || answer === 'wait') return null;
  // The task that runs is told to stop, and takes its card down itself.
  if (answer === 'stop' && pendingConfirm) return null;
  const cameLast = pendingConfirm === null || deskAskedAt <= (pendingConfirm.reachedAt ?? 0);
  return cameLast && wasAsked(question, message)
    ? { type: 'confirm', approved: answer === 'yes', key: question.key }
    : { type: 'early-answer' };
}

/** `text` is the whole task text of the message. The first rule that applies decides. */
export function routeMessage(
  message: ReadMessage,
  text: string,
  chat: ChatState,
  now: number,
  isKnownKey: (key: string) => boolean = () => false,
): TelegramRoute {
  if (message.kind === 'callback') return pressed(message.data ?? '', chat, isKnownKey);
  const said = text.trim();
  const command = commandIn(said);
  if (command) return command;
  if (!said && message.kind === 'text') return { type: 'empty' };
  // Before steering: an answer to a card never reaches the running task as guidance.
  const answer = message.forwarded ? null : answered(message, said, chat, now, isKnownKey);
  if (answer) return answer;

  const { running, last } = chat;
  // Also another errand: tasks from the phone wait for one another, and this one is told to do both.
  if (running) return { type: said && !message.forwarded ? 'steer' : 'task', text: said };
  if (last?.asked && said && now - last.endedAt <= ANSWER_WINDOW_MS)
    return { type: 'answer', text: said, fromRunId: last.runId, task: last.task, question: last.asked };
  if (last && said && message.kind === 'text' && now - last.endedAt <= FOLLOW_UP_WINDOW_MS)
    return { type: 'follow', text: said, fromRunId: last.runId };
  return { type: 'task', text: said };
}
