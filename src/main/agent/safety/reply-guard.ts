// Holds a reply that is about to go into a conversation which the run has not read.
import type { ToolCall } from '../../../shared/agent/action.ts';
import { actionOf, sendPreviewFor } from '../../../shared/agent/safety/send-preview.ts';
import { toText } from '../../../shared/basics/records.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';

type ReplyKind = 'gmail' | 'outlook' | 'slack-thread' | 'chat';

/** A step that the run has made. `action` is `actionOf` its arguments. */
export interface RanStep {
  tool: string;
  ok: boolean;
  action: string;
}

const REPLY_READ_BLOCK = serverPrompt('agent-block-reply-read', 1);

const CHAT_APPS = wordSet('whatsapp telegram messenger instagram slack teams discord linkedin');

interface Reading {
  reads(tool: string, action: string): boolean;
  hint: string;
}

const READINGS: Record<ReplyKind, Reading> = {
  gmail: {
    reads: (tool, action) => tool === 'gmail.messages' && action === 'read',
    hint: 'read the message you are answering first: gmail.messages "read" with its id',
  },
  outlook: {
    reads: (tool, action) => tool === 'outlook.mail' && action === 'read',
    hint: 'read the message you are answering first: outlook.mail "read" with its id',
  },
  'slack-thread': {
    reads: (tool, action) => tool === 'slack.messages' && action === 'history',
    hint: 'read the thread first: slack.messages "history" with its "thread"',
  },
  chat: {
    reads: (tool, action) =>
      ['page.read', 'page.sweep', 'screen.state'].includes(tool) ||
      (['page.chat', 'app.chat'].includes(tool) && ['open', 'read'].includes(action)),
    hint: `open the chat and read it first: page.chat (or app.chat) "open" with the person's name, then "read" — and check the header is the right person`,
  },
};

function replyKind(steps: readonly ToolCall[], context = ''): ReplyKind | null {
  for (const { tool, args } of steps) {
    const action = actionOf(args);
    if (tool === 'gmail.messages' && action === 'reply') return 'gmail';
    if (tool === 'outlook.mail' && action === 'reply') return 'outlook';
    if (tool === 'slack.messages' && action === 'send' && toText(args.thread).trim()) return 'slack-thread';
  }
  if (steps.some(({ tool }) => tool.endsWith('.messages'))) return null;
  const preview = sendPreviewFor(steps, context);
  return preview && !preview.public && CHAT_APPS.has(preview.app) ? 'chat' : null;
}

/** A chat may also be read by the very batch that answers it. */
function readFirst(kind: ReplyKind, ranSteps: readonly RanStep[], steps: readonly ToolCall[] = []): boolean {
  const { reads } = READINGS[kind];
  if (ranSteps.some(({ tool, ok, action }) => ok && reads(tool, action))) return true;
  return kind === 'chat' && steps.some(({ tool, args }) => reads(tool, actionOf(args)));
}

/** What sends the batch back to the model, or null when it may go on. */
export function blindReply(
  steps: readonly ToolCall[],
  ranSteps: readonly RanStep[],
  context = '',
): string | null {
  const kind = replyKind(steps, context);
  if (!kind || readFirst(kind, ranSteps, steps)) return null;
  return `${REPLY_READ_BLOCK}\n\nNOT SENT — this reply was about to go into a conversation this run has not read. ${READINGS[kind].hint}. Then send it.`;
}
