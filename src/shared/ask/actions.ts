// What can be done with an answer.
import { isOneOf } from '../basics/records.ts';
import type { Sayable } from '../language/said.ts';
import type { AskChat } from './records.ts';

/** The order breaks ties. */
export const ASK_ACTIONS = ['note', 'todos', 'reminder', 'email', 'calendar', 'agent', 'gdoc'] as const;
export type AskAction = (typeof ASK_ACTIONS)[number];

export function isAskAction(value: unknown): value is AskAction {
  return isOneOf(value, ASK_ACTIONS);
}

export const ASK_ACTION_MESSAGES = {
  noted: 'Saved to Notes.',
  oneTodo: 'Saved 1 task to Notes.',
  oneTodoReminder: 'Saved 1 task to Notes, with a reminder.',
  todos: 'Saved {count} tasks to Notes.',
  todosReminders: 'Saved {count} tasks to Notes, {reminders} with a reminder.',
  noTodos: 'There was nothing in that answer to make into tasks.',
  reminded: 'Reminder set.',
  whenMissing: 'When should I remind you? Say a time, like tomorrow at 9.',
  handed: 'Handed to Dorvane. It asks you before it sends, pays for or deletes anything.',
  noAnswer: 'Ask something first, then say what to do with the answer.',
  failed: "That didn't work. The answer is still here — try again.",
};

export interface AskActionRequest {
  kind: AskAction;
  chatId: string;
  /** The answer. */
  turnId: string;
  /** Whom to write to, when, or what to call the document. */
  arg: string;
}

export interface AskActionResult {
  ok: boolean;
  /** Translated, and filled with `params`, where it is shown. */
  message: string;
  params?: Record<string, string | number>;
  /** The note that was made. */
  noteId?: string;
  /** When the reminder comes. */
  dueAt?: number;
  /** The Google Doc. */
  url?: string;
}

/** What a message to a chat came to: a chat with one more answer, or something done with the last one. */
export interface AskSendReply {
  ok: boolean;
  message: Sayable;
  chat: AskChat | null;
  action?: AskActionResult;
}
