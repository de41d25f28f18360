// What the model is told and shown. The server holds the wording; the versions here say which reply it asks for.
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { type AskExchange, historyBlock } from './history.ts';

const INTRO = serverPrompt('meet-ask-intro', 1);
const ONE_MEETING = serverPrompt('meet-ask-scope-one', 1);

interface Wording {
  scope: string;
  rules: string;
  reply: string;
}

/** By where the material comes from; "oldest" is for a server that lacks the newer texts. */
const WORDINGS = {
  oldest: {
    scope: serverPrompt('meet-ask-scope-all', 1),
    rules: serverPrompt('meet-ask-rules', 1),
    reply: serverPrompt('meet-ask-reply', 1),
  },
  records: {
    scope: serverPrompt('meet-ask-scope-all', 2),
    rules: serverPrompt('meet-ask-rules', 2),
    reply: serverPrompt('meet-ask-reply', 3),
  },
  index: {
    scope: serverPrompt('meet-ask-scope-all', 3),
    rules: serverPrompt('meet-ask-rules', 3),
    reply: serverPrompt('meet-ask-reply', 3),
  },
} satisfies Record<string, Wording>;

/** It may also say that the message is work for the agent. */
const REPLY_OR_TASK = serverPrompt('meet-ask-reply', 4);

export type PromptMode = keyof typeof WORDINGS;

const STUDY_MODE = `Study mode: be a patient teacher who adapts to the learner using relevant, permitted memory and this study conversation. Explain one idea briefly, check understanding with one question, use active recall, and build gradually. Correct mistakes kindly and explain why. Match the learner's language, including Egyptian Arabic mixed with English. Track what has been covered and what to revisit in this conversation so the learner can continue later. Never claim mastery unless the learner demonstrates it. Do not save new personal memory unless explicitly asked. Keep citations attached to factual claims when source material was used.`;

export function askSystem(
  now: Date,
  {
    mode,
    aboutMeeting,
    study,
    mayBeTask,
  }: { mode: PromptMode; aboutMeeting: boolean; study: boolean; mayBeTask: boolean },
): string {
  const { scope, rules, reply } = WORDINGS[mode];
  const parts = [
    INTRO,
    aboutMeeting ? ONE_MEETING : scope,
    rules,
    `Today is ${now.toDateString()}.`,
    mayBeTask && mode !== 'oldest' ? REPLY_OR_TASK : reply,
    ...(study ? [STUDY_MODE] : []),
  ];
  return parts.join('\n\n');
}

export interface AskBody {
  history: readonly AskExchange[];
  /** Empty when the question is about one meeting. */
  inventory: string;
  page: string;
  question: string;
  /** The model may not ask for another look. */
  isLast: boolean;
}

export function askBody({ history, inventory, page, question, isLast }: AskBody): string {
  const before = historyBlock(history);
  return [
    ...(before ? [before] : []),
    'Material:',
    ...(inventory ? [inventory] : []),
    page.trim() || '(nothing in range)',
    '',
    `Question: ${question}`,
    ...(isLast ? ['', 'This is your one extra look. Answer now.'] : []),
  ].join('\n');
}
