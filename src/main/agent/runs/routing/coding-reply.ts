// Carries the person's reply to a coding agent that ended on a question.
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { closedWith } from '../../../../shared/agent/tasks/run-answer.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { CANCELLED } from '../../loop/flow.ts';
import { contained } from '../contained.ts';
import { deskEntry, type DeskEntry, isLiveEntry, openCard, retire, updateCard } from '../desk/desk.ts';
import { inWords, speakResult } from '../desk/voice.ts';
import { codingLink, type CodingSession } from '../slots.ts';

const log = logger('handoff');

const OUTPUT_CHARS = 4000;

type CodingLink = NonNullable<typeof codingLink.current>;

/** The run's own card when that is still on the desk, else a new one. */
function cardFor({ runId, label }: CodingSession): DeskEntry {
  const working: Partial<AgentRun> = {
    phase: 'acting',
    status: said('Sent your reply to {label}', { label }),
  };
  const entry = deskEntry(runId);
  if (!entry) return openCard({ ...working, task: inWords(said('Reply to {label}', { label })) });
  entry.retireAt = null;
  entry.controller = new AbortController();
  updateCard(entry, {
    ...working,
    coding: undefined,
    result: null,
    error: null,
    closing: undefined,
    confirm: null,
    question: null,
  });
  return entry;
}

function endingOf(
  { label, status, question }: CodingSession,
  output: string,
): { view: Partial<AgentRun>; spoken: Said } {
  const text = output.length > OUTPUT_CHARS ? `…${output.slice(-OUTPUT_CHARS)}` : output;
  if (status === 'waiting') {
    return {
      view: { phase: 'done', status: said('{label} is asking you something', { label }), result: text },
      spoken: said('{label} asks: {question}', { label, question: question ?? '' }),
    };
  }
  if (status === 'done')
    return {
      view: { phase: 'done', status: said('{label} finished', { label }), result: text },
      spoken: said('{label} finished.', { label }),
    };
  return {
    view: { phase: 'error', status: said('{label} did not finish', { label }), error: text },
    spoken: said('{label} did not finish.', { label }),
  };
}

async function sendReply(coding: CodingLink, waiting: CodingSession, reply: string): Promise<void> {
  const { kind, label, cwd } = waiting;
  const entry = cardFor(waiting);
  const runId = entry.view.id;
  const { signal } = entry.controller;
  try {
    log.info(`replying to ${label} in ${cwd || '(no folder)'}`);
    coding.noteCodingSession({ kind, label, cwd, runId, status: 'working' });
    const answer = await coding
      .resumeCodeAgent(kind, reply, { cwd, signal, runId })
      .catch((error: unknown) => ({ ok: false, output: errorMessage(error), code: null }));
    const session = { kind, label, cwd, runId, ...(await coding.readCodingStatus(answer)) };
    coding.noteCodingSession(session);

    const { view, spoken } = endingOf(session, answer.output);
    const cancelled: Partial<AgentRun> = {
      phase: 'done',
      status: said('Stopped'),
      ...closedWith(said(CANCELLED.text)),
    };
    updateCard(entry, {
      ...(signal.aborted ? cancelled : view),
      coding: coding.codingView(runId) ?? undefined,
    });
    if (!signal.aborted) speakResult(inWords(spoken));
  } finally {
    retire(entry);
  }
}

/** False when no coding agent is waiting, when it belongs to another run than `runId`, or when that run is still live. */
export function replyToCodingAgent(runId: string | null, words: string): boolean {
  const reply = words.trim();
  const coding = codingLink.current;
  const waiting = coding?.waitingCodingSession();
  if (!reply || !coding || !waiting) return false;
  if ((runId && runId !== waiting.runId) || isLiveEntry(deskEntry(waiting.runId))) return false;
  contained('a reply to a coding agent', () => sendReply(coding, waiting, reply));
  return true;
}
