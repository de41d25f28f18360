// Holds a reply that is about to go into a conversation which the run has not read.
import type { ToolCall } from '../../../shared/agent/action.ts';
import { CHAT_APPS } from '../../../shared/agent/safety/send-labels.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText } from '../../../shared/basics/records.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { actionOf, messageSendsOf, type SendContext, sendPreviewFor } from './send-preview.ts';

/** A step that the run has made. `action` is `actionOf` its arguments. */
export interface RanStep {
  tool: string;
  ok: boolean;
  action: string;
}

const REPLY_READ_BLOCK = serverPrompt('agent-block-reply-read', 1);

/** Something that has to be read before it is answered. */
interface ReplyKind {
  reads(tool: string, action: string): boolean;
  /** What the model is told to do. */
  hint: string;
}

const CHAT: ReplyKind = {
  reads(tool, action) {
    const shows = factsOf(tool)?.showsChat ?? [];
    return shows === true || shows.includes(action);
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
    reads: (ranTool, ranAction) => ranTool === tool && ranAction === readBy,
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
  if (ranSteps.some(({ tool, ok, action }) => ok && kind.reads(tool, action))) return true;
  return kind === CHAT && steps.some(({ tool, args }) => kind.reads(tool, actionOf(args)));
}

/** What sends the batch back to the model, or null when it may go on. */
export function blindReply(
  steps: readonly ToolCall[],
  ranSteps: readonly RanStep[],
  context: SendContext = {},
): string | null {
  const kind = replyKind(steps, context);
  if (!kind || readFirst(kind, ranSteps, steps)) return null;
  return `${REPLY_READ_BLOCK}\n\nNOT SENT — this reply was about to go into a conversation this run has not read. ${kind.hint}. Then send it.`;
}
