// What the model may say in one turn, and the turns of its conversation.
import type { UnknownRecord } from '../basics/records.ts';
import type { TodoItem } from './run.ts';

/** One step. Whether a tool of that name exists is the registry's concern. */
export interface ToolCall {
  tool: string;
  args: UnknownRecord;
}

/** A card that the model asks to show before its steps. */
export interface ConfirmRequest {
  title: string;
  detail: string;
}

/** What finished looks like, and the things that the task is about. */
export interface GoalUpdate {
  outcome: string;
  criteria: string[];
  entities: { type: string; is: string }[];
}

/** Exactly one of `steps` (not empty), `done` and `ask` is set. */
export interface AgentAction {
  say: string;
  confirm: ConfirmRequest | null;
  steps: ToolCall[];
  goal: GoalUpdate | null;
  done: string | null;
  /** With "done": words on the screen that say that something was sent. */
  seen?: string;
  /** With "done": what is still unproved was never asked for, and the answer says why. */
  notAsked?: boolean;
  /** With "done": the person has told something about themselves that other tasks will need too. */
  learn?: boolean;
  ask: string | null;
  options: string[] | null;
  todo: TodoItem[] | null;
  /** The work is on each of many things, however short its list. */
  long?: boolean;
  /** The model asks for reasoning on its next turn. */
  think: boolean;
}

export interface AgentImage {
  dataUrl: string;
  detail?: 'low' | 'high' | 'auto';
  /** Which of several it is, as its step calls it. It goes with the picture, since others may be left out. */
  name?: string;
  /** It shows a file, and not a screen that may have changed since. */
  lasts?: boolean;
}

export interface AgentTurn {
  role: 'user' | 'assistant';
  text: string;
  images?: AgentImage[];
}
