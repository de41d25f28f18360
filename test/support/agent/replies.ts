// The model's side of a run, for the scripted provider. The same in unit tests, end to end and in benchmarks:
//
//   provider.chat.next(step('files.write', { path, text }), done('Saved.'));
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import type { ChatCall, ScriptedProvider } from '../local-api/scripted-provider.ts';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';

/** No turn is asked a second time for reasoning, so a run uses one scripted reply for each of its turns. */
export const SCRIPTED_RUN_SETTINGS = { agentThinking: 'off' } satisfies SettingsPatch;

/** A reply of one step. `more` holds its other fields, such as `say` or `confirm`. */
export function step(tool: string, args: UnknownRecord = {}, more: UnknownRecord = {}): ScriptedReply {
  return { json: { ...more, steps: [{ tool, args }] } };
}

export function steps(...calls: [tool: string, args?: UnknownRecord][]): ScriptedReply {
  return { json: { steps: calls.map(([tool, args = {}]) => ({ tool, args })) } };
}

export function done(answer = 'All set.', more: UnknownRecord = {}): ScriptedReply {
  return { json: { ...more, done: answer } };
}

export function ask(question: string, options?: string[]): ScriptedReply {
  return { json: { ask: question, options } };
}

/** The planner's answer, each action given as its title and its tools. */
export function plan(...actions: [title: string, ...tools: string[]][]): ScriptedReply {
  const written = actions.map(([title, ...tools]) => ({ title, tools }));
  return { json: { goal: 'The task is done.', environment: [], actions: written, criteria: [] } };
}

const isJudgeCall = ({ system }: ChatCall) => system === 'Answer with exactly one word.';
/** How far a coding agent got. */
export const isEndingCall = ({ user }: ChatCall) => user.startsWith('A coding agent was given a job');
export const isPlannerCall = ({ system }: ChatCall) => system.startsWith('You write the plan');
export const isLearnCall = ({ system }: ChatCall) =>
  system.startsWith("You keep a desktop assistant's memory");
/** What comes of a step, asked for a card. */
export const isReaderCall = ({ system }: ChatCall) => system.startsWith('Somebody is about to be asked');
const isDictionaryReview = ({ system }: ChatCall) => system.startsWith("You review entries of a person's");
/** Of Ask. */
export const isAnswerCall = ({ system }: ChatCall) => system.startsWith('You are Dorvane, a voice assistant');
export const isTurnCall = ({ system }: ChatCall) =>
  system.startsWith('You are Dorvane, an assistant that works');

/** Keeps all calls but a run's turns from taking the replies meant for these. A later `chat.when` overrules this. */
export function answerSideCalls({ chat }: ScriptedProvider): void {
  chat.when(isJudgeCall, 'multi');
  chat.when(isEndingCall, ({ user }) => (user.trimEnd().endsWith('?') ? 'asks' : 'done'));
  chat.when(isPlannerCall, { json: {} });
  chat.when(isLearnCall, { json: {} });
  // Of nothing else is anything said, so a card has the program's own words.
  chat.when(isReaderCall, ({ user }) => ({
    json: /"(?:press|opens)":/.test(user) ? { acts: false, sentence: 'It only looks.' } : {},
  }));
  chat.when(isDictionaryReview, { json: {} });
}

export function turnCalls({ chat }: ScriptedProvider): ChatCall[] {
  return chat.calls.filter(isTurnCall);
}

/** All that the model had been told by its latest turn. */
export function toldToModel(provider: ScriptedProvider): string {
  const messages = turnCalls(provider).at(-1)?.messages ?? [];
  return messages.flatMap(({ role, text }) => (role === 'user' ? text : [])).join('\n\n');
}

/** What the model was told of each call of a tool, in order. */
export function answersTo(provider: ScriptedProvider, tool: RegExp): string[] {
  const told = new RegExp(`(?:^|\\n)(?:${tool.source}) -> ([^]*)$`);
  return turnCalls(provider).flatMap(({ user }) => told.exec(user)?.[1]?.split('\n\nTOOL DETAILS')[0] ?? []);
}
