// Work that the agent does for a chat, and what becomes of it there.
import { randomUUID } from 'node:crypto';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { ASK_AGENT_LINES } from '../../../../shared/ask/agent-turns.ts';
import { awaitsYes } from '../../../../shared/agent/routines/routine.ts';
import { continuesConversation } from '../../../../shared/agent/spoken/continuation.ts';
import type { AskChat, AskTurn } from '../../../../shared/ask/records.ts';
import { handleSpoken } from '../../../agent/runs/routing/handle-spoken.ts';
import type { SpokenAnswer } from '../../../agent/runs/routing/spoken-task.ts';
import { listTasks } from '../../../agent/store/routines.ts';
import { withReferences } from '../../../agent/runs/start/start-run.ts';
import { broadcastAll } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { onTaskRunFinished } from '../../../work/routines/after-run.ts';
import { askChats } from '../chats/ask-chats.ts';

const log = logger('ask');

/** The last thing that the user said in the chat, and what was answered. */
interface Before {
  chatId: string;
  said: string;
  answer: string;
}

export function lastExchange(chat: AskChat | null): Omit<Before, 'chatId'> {
  const last = (role: AskTurn['role']) => chat?.turns.findLast((turn) => turn.role === role)?.text ?? '';
  return { said: last('user'), answer: last('assistant') };
}

export function agentTurn(): AskTurn {
  return {
    id: randomUUID(),
    role: 'assistant',
    text: ASK_AGENT_LINES.working,
    citations: [],
    at: new Date().toISOString(),
    agent: { state: 'working' },
  };
}

/** As `handleSpoken` gives it. A password in the exchange before does not reach the run. */
async function runForChat(text: string, before: Before): Promise<SpokenAnswer | null | undefined> {
  const { chatId, said, answer } = before;
  const exchange = { task: withReferences(said), result: withReferences(answer) };
  const asking = listTasks().find(
    (routine) => awaitsYes(routine) && routine.origin?.chatId === chatId && routine.origin.answer === answer,
  );
  // "Make it eight", said to "shall I save that?".
  const isAnswer = asking !== undefined && continuesConversation(text, exchange);
  const follows = said.trim()
    ? { ...exchange, ...(isAnswer && { asked: true, from: asking.origin?.runId }) }
    : null;
  return handleSpoken(text, { trigger: 'typed', saidIn: { chatId }, follows });
}

/** Resolves to the turn's text and state once the work has ended. What needed no run has no state. */
export async function resultFor(
  text: string,
  before: Before,
): Promise<{ text: string; state?: 'done' | 'failed' | 'scheduled' }> {
  try {
    const result = await runForChat(text, before);
    if (result === undefined) return { text: ASK_AGENT_LINES.noRun };
    if (result?.answer) {
      const state = result.scheduled ? 'scheduled' : result.ok ? 'done' : 'failed';
      return { text: result.answer, state };
    }
  } catch (error) {
    log.error('the agent could not take the request:', error);
  }
  return { text: ASK_AGENT_LINES.failed, state: 'failed' };
}

/** A routine that was made from a chat reports each of its runs there. */
export function wireAskAgent(): Unsubscribe {
  return onTaskRunFinished(({ result, ok }, { origin }) => {
    const chatId = origin?.chatId;
    if (!chatId || !result.trim()) return;
    const at = new Date().toISOString();
    const turn: AskTurn = {
      id: randomUUID(),
      role: 'assistant',
      text: result,
      citations: [],
      at,
      agent: { state: ok ? 'done' : 'failed', doneAt: at },
    };
    askChats()
      .addTurn(chatId, turn)
      .then((chat) => chat && broadcastAll('ask:chat-updated', chatId))
      .catch((error: unknown) => log.warn('could not report a routine to its chat:', error));
  });
}
