// A coding agent that ended on a question. Its session waits for the person, whose reply goes straight to it.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { CodingAnswer, CodingSession } from '../../../agent/runs/slots.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { canResume, classifyAgentFailure } from '../agents/agent-state.ts';
import { agentLabel } from '../catalogue/coding-tools.ts';

const log = logger('handoff');

/** How long a question can be answered. */
const WAITING_FOR_MS = 12 * HOUR_MS;
const MAX_QUESTION = 280;
const LOGGED_CHARS = 120;
const ENDS_AS_QUESTION = /\?[\s"')*_]*$/;
const ASKS = phrases([
  'sh(?:ould|all) i|do you want(?: me)?|would you like(?: me)?|which (?:one|option|approach|of these)',
  '(?:can|could) you (?:confirm|clarify|tell me)|let me know (?:if|whether|which|how)',
  'please (?:confirm|clarify|choose|pick)|what would you (?:like|prefer)|do you prefer',
  'are you (?:sure|ok|okay) with',
]);

let session: (CodingSession & { at: number }) | null = null;

function asks(text: string): boolean {
  return ENDS_AS_QUESTION.test(text) || ASKS.test(text);
}

/** The question on which an agent's output ends; empty when it ends on none. */
export function questionIn(output: string): string {
  const text = output
    .replaceAll('\r\n', '\n')
    .replace(/```[^]*?```/g, '')
    .trim();
  const tail = text
    .split(/\n\s*\n/)
    .filter((paragraph) => paragraph.trim())
    .slice(-2)
    .join('\n')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .slice(-4)
    .join(' ');
  if (!tail || !asks(tail)) return '';
  const question = tail.split(/(?<=[.?!])\s+/).findLast(asks) ?? tail;
  const plain = question.replace(/^[-*>#\s]+/, '');
  return plain.length > MAX_QUESTION ? `${cutText(plain, MAX_QUESTION - 3)}…` : plain;
}

export function readCodingStatus({
  ok,
  output,
  code,
}: CodingAnswer): Pick<CodingSession, 'status' | 'question'> {
  const failure = ok ? null : classifyAgentFailure(output);
  if (failure) return { status: failure.reason, question: '' };
  const question = code === null ? '' : questionIn(output);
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
export function withCodingStatus(
  result: ToolResult,
  kind: string,
  cwd: string,
  runId: string | undefined,
  output = result.text,
): ToolResult {
  const code = result.ok ? 0 : 1;
  const cancelled = result.text.startsWith('FAILED: cancelled');
  const status = readCodingStatus({ ok: result.ok, output, code: cancelled ? null : code });
  if (!runId) return result;
  const label = agentLabel(kind);
  noteCodingSession({ kind, label, cwd, runId, ...status });
  if (status.status !== 'waiting') return result;
  return { ...result, text: result.text + waitingNote(label, status.question ?? '') };
}
