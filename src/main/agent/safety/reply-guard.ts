// Holds a reply that is about to go into a conversation which the run has not read.
import type { ToolCall } from '../../../shared/agent/action.ts';
import { CHAT_APPS } from '../../../shared/agent/safety/send-labels.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText } from '../../../shared/basics/records.ts';
import { upperFirst } from '../../../shared/text/strings.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { actionOf, messageSendsOf, type SendContext, sendPreviewFor } from './send-preview.ts';

/** A step whose answer the run has been given. */
export interface RanStep extends ToolCall {
  ok: boolean;
  /** The ids of the messages that its answer showed whole. */
  shows?: readonly string[];
}

const REPLY_READ_BLOCK = serverPrompt('agent-block-reply-read', 1);

/** Something that has to be read before it is answered. */
interface ReplyKind {
  reads(step: Omit<RanStep, 'ok'>): boolean;
  /** What the model is told to do. */
  hint: string;
}

const CHAT: ReplyKind = {
  reads({ tool, args }) {
    const shows = factsOf(tool)?.showsChat ?? [];
    return shows === true || shows.includes(actionOf(args));
  },
  hint: `open the chat and read it first: page.chat (or app.chat) "open" with the person's name, then "read" — and check the header is the right person`,
};

/** What a step of a connected service answers. */
function answeredBy({ tool, args }: ToolCall): ReplyKind | null {
  const { answers, actions = [] } = messageSendsOf(tool) ?? {};
  if (!answers) return null;
  const { to, readBy } = answers;
  const action = actionOf(args);
  const isAnswer =
    to === 'message' ? action === 'reply' : actions.includes(action) && toText(args.thread).trim();
  if (!isAnswer) return null;
  return {
    reads: (ran) =>
      ran.tool === tool &&
      (actionOf(ran.args) === readBy ||
        (to === 'message' && ran.shows?.includes(toText(args.id).trim()) === true)),
    hint:
      to === 'message'
        ? `read the message you are answering first: ${tool} "${readBy}" with its id`
        : `read the thread first: ${tool} "${readBy}" with its "thread"`,
  };
}

function replyKind(steps: readonly ToolCall[], context: SendContext = {}): ReplyKind | null {
  const answered = steps.map(answeredBy).find(Boolean);
  if (answered) return answered;
  if (steps.some(({ tool }) => messageSendsOf(tool))) return null;
  const preview = sendPreviewFor(steps, context);
  return preview && !preview.public && CHAT_APPS.has(preview.app) ? CHAT : null;
}

/** A chat may also be read by the very batch that answers it. */
function readFirst(kind: ReplyKind, ranSteps: readonly RanStep[], steps: readonly ToolCall[] = []): boolean {
  if (ranSteps.some((step) => step.ok && kind.reads(step))) return true;
  return kind === CHAT && steps.some((step) => kind.reads(step));
}

/** What sends the batch back to the model, or null when it may go on. */
export function blindReply(
  steps: readonly ToolCall[],
  ranSteps: readonly RanStep[],
  context: SendContext = {},
): string | null {
  const kind = replyKind(steps, context);
  if (!kind || readFirst(kind, ranSteps, steps)) return null;
  return `NOT SENT — this reply was about to go into a conversation this run has not read. ${upperFirst(kind.hint)}. Then send it.\n\n${REPLY_READ_BLOCK}`;
}
