// Holds a reply that is about to go into a conversation which the run has not read.
import type { ToolCall } from '../../../shared/agent/action.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { actionOf, messageSendsOf, sendPreviewFor } from './send-preview.ts';
import { factsOf } from './tool-facts.ts';

/** A step that the run has made. `action` is `actionOf` its arguments. */
export interface RanStep {
  tool: string;
  ok: boolean;
  action: string;
}

const REPLY_READ_BLOCK = serverPrompt('agent-block-reply-read', 1);

const CHAT_APPS = wordSet('whatsapp telegram messenger instagram slack teams discord linkedin');

const CHAT_HINT = `open the chat and read it first: page.chat (or app.chat) "open" with the person's name, then "read" — and check the header is the right person`;

/** What has to be read before a batch may go on. */
interface Reading {
  hint: string;
  done(ranSteps: readonly RanStep[], steps: readonly ToolCall[]): boolean;
}

/** The service's own reading of the conversation that a step answers. */
function serviceReading({ tool, args }: ToolCall): Reading | null {
  const answers = messageSendsOf(tool)?.answers;
  if (!answers?.isAnswer(actionOf(args), args)) return null;
  const { hint, readBy } = answers;
  return {
    hint,
    done: (ranSteps) => ranSteps.some((ran) => ran.ok && ran.tool === tool && ran.action === readBy),
  };
}

function showsChat(tool: string, action: string): boolean {
  const shows = factsOf(tool)?.showsChat ?? [];
  return shows === true || shows.includes(action);
}

/** A chat may also be read by the very batch that answers it. */
const CHAT_READING: Reading = {
  hint: CHAT_HINT,
  done: (ranSteps, steps) =>
    ranSteps.some(({ tool, ok, action }) => ok && showsChat(tool, action)) ||
    steps.some(({ tool, args }) => showsChat(tool, actionOf(args))),
};

function readingFor(steps: readonly ToolCall[], context: string): Reading | null {
  const answered = steps.map(serviceReading).find(Boolean);
  if (answered) return answered;
  if (steps.some(({ tool }) => messageSendsOf(tool))) return null;
  const preview = sendPreviewFor(steps, context);
  return preview && !preview.public && CHAT_APPS.has(preview.app) ? CHAT_READING : null;
}

/** What sends the batch back to the model, or null when it may go on. */
export function blindReply(
  steps: readonly ToolCall[],
  ranSteps: readonly RanStep[],
  context = '',
): string | null {
  const reading = readingFor(steps, context);
  if (!reading || reading.done(ranSteps, steps)) return null;
  return `${REPLY_READ_BLOCK}\n\nNOT SENT — this reply was about to go into a conversation this run has not read. ${reading.hint}. Then send it.`;
}
