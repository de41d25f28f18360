// What a job is doing, judged by the end of its log and by how long it has been silent.
import { MINUTE_MS, SECOND_MS } from '../../../../../shared/basics/time.ts';
import { promptIn, questionLine, type SeenQuestion } from './prompts.ts';

interface JobTiming {
  /** After so long a silence, a question in the last line counts as one. */
  askAfterMs: number;
  quietAfterMs: number;
  stuckAfterMs: number;
}

/** They print next to nothing until they end, so their silence says nothing of a question. */
const SAVES_ITS_OUTPUT: JobTiming = {
  askAfterMs: Infinity,
  quietAfterMs: 20 * MINUTE_MS,
  stuckAfterMs: 90 * MINUTE_MS,
};
const OTHERS: JobTiming = {
  askAfterMs: 3 * MINUTE_MS,
  quietAfterMs: 10 * MINUTE_MS,
  stuckAfterMs: 45 * MINUTE_MS,
};
const TIMINGS = new Map<string, JobTiming>([
  ['claude', SAVES_ITS_OUTPUT],
  ['cursor', SAVES_ITS_OUTPUT],
  ['command', { ...OTHERS, askAfterMs: 2 * MINUTE_MS, stuckAfterMs: 30 * MINUTE_MS }],
]);

function timingFor(tool: string): JobTiming {
  return TIMINGS.get(tool) ?? OTHERS;
}

/** A prompt counts once nothing has followed it for so long. */
export const PROMPT_SETTLE_MS = 5 * SECOND_MS;

export interface JobSigns {
  /** The agent's id. */
  tool: string;
  /** Its process still runs. */
  live: boolean;
  /** Undefined until it has written one. */
  exit: number | undefined;
  /** The end of its log. */
  tail: string;
  lastOutputAt: number;
  lastActivityAt: number;
  now: number;
}

export type JobAssessment = { silentMs: number } & (
  | { state: 'working' | 'quiet' | 'stuck' }
  | { state: 'needs-input'; question: SeenQuestion }
  /** Without an exit code it vanished. */
  | { state: 'ended'; exit: number | null }
);

export function assess(signs: JobSigns): JobAssessment {
  const { tool, live, exit, tail, lastOutputAt, lastActivityAt, now } = signs;
  const silentMs = Math.max(0, now - Math.max(lastActivityAt, lastOutputAt));
  if (exit !== undefined) return { state: 'ended', exit, silentMs };
  if (!live) return { state: 'ended', exit: null, silentMs };

  const { askAfterMs, quietAfterMs, stuckAfterMs } = timingFor(tool);
  const prompt = now - lastOutputAt >= PROMPT_SETTLE_MS ? promptIn(tail, tool) : null;
  const question = prompt ?? (silentMs >= askAfterMs ? questionLine(tail) : null);
  if (question) return { state: 'needs-input', question, silentMs };
  if (silentMs >= stuckAfterMs) return { state: 'stuck', silentMs };
  return { state: silentMs >= quietAfterMs ? 'quiet' : 'working', silentMs };
}
