// A coding agent that ended on a question. Its session waits for the person, whose reply goes straight to it.
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { CodingAnswer, CodingSession } from '../../../agent/runs/slots.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { canResume, classifyAgentFailure } from '../agents/agent-state.ts';
import { agentLabel } from '../catalogue/coding-tools.ts';
import { endingOf, UNTOLD } from './ending.ts';

const log = logger('handoff');

/** How long a question can be answered. */
const WAITING_FOR_MS = 12 * HOUR_MS;
const LOGGED_CHARS = 120;

let session: (CodingSession & { at: number }) | null = null;

export async function readCodingStatus({
  ok,
  output,
  code,
}: CodingAnswer): Promise<Pick<CodingSession, 'status' | 'question'>> {
  const failure = ok ? null : classifyAgentFailure(output);
  if (failure) return { status: failure.reason, question: '' };
  const { question } = code === null ? UNTOLD : await endingOf(output);
  if (question) return { status: 'waiting', question };
  return { status: ok ? 'done' : 'failed', question: '' };
}

/** Takes the place of whatever session was noted before. */
export function noteCodingSession(noted: CodingSession): void {
  session = { ...noted, at: Date.now() };
  const { label, status, question = '' } = noted;
  if (status === 'waiting')
    log.info(`${label} is waiting on the user: ${inQuotes(cutText(question, LOGGED_CHARS))}`);
}

export function waitingCodingSession(now = Date.now()): CodingSession | null {
  return session?.status === 'waiting' && now - session.at <= WAITING_FOR_MS ? session : null;
}

/** The question for the run's card. */
export function codingView(runId: string, now = Date.now()): NonNullable<AgentRun['coding']> | null {
  const waiting = waitingCodingSession(now);
  if (waiting?.runId !== runId) return null;
  const { kind, label, question = '' } = waiting;
  return { agent: label, question, canReply: canResume(kind) };
}

function waitingNote(label: string, question: string): string {
  return `\n\n${label} is WAITING FOR THE USER. It asked: "${question}". Do not answer for them and do not hand the job over again. Finish now: tell the user the question in one sentence. They reply with the follow-up key, which sends their answer straight into ${label}'s session.`;
}

/** Notes how the agent's work in a run ended. A question is added to the tool's result. */
export async function withCodingStatus(
  result: ToolResult,
  kind: string,
  cwd: string,
  runId: string | undefined,
  output = result.text,
): Promise<ToolResult> {
  const code = result.ok ? 0 : 1;
  const cancelled = result.text.startsWith('FAILED: cancelled');
  if (!runId) return result;
  const status = await readCodingStatus({ ok: result.ok, output, code: cancelled ? null : code });
  const label = agentLabel(kind);
  noteCodingSession({ kind, label, cwd, runId, ...status });
  if (status.status !== 'waiting') return result;
  return { ...result, text: result.text + waitingNote(label, status.question ?? '') };
}
