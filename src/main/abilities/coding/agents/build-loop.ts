// Lets a coding agent work in rounds: after each, the project's own check runs, and what fails goes back to the agent.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { joined, said, type Said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { agentLabel } from '../catalogue/coding-tools.ts';
import { endingOf } from '../handoff/ending.ts';
import type { CheckResult, CheckRunner } from '../jobs/coding-jobs.ts';
import { CANCELLED_OUTPUT } from '../jobs/run-script.ts';
import { cleanLog, tailLines } from '../records/log-text.ts';
import type { TerminalJob } from '../records/processes.ts';
import { resumeMode } from './agent-state.ts';
import { type AgentAnswer, runCodeAgent } from './run-agent.ts';
import { verifyCommandFor } from './verify-command.ts';

/** The run loop waits 45 minutes for the tool, which first chooses and updates the agent. */
export const CODE_BUILD_BUDGET_MS = 40 * MINUTE_MS;
const MAX_ROUNDS = 6;
/** No round is begun with less than this left. */
const LEAST_ROUND_MS = MINUTE_MS;
const CHECK_LINES = 60;
const SHOWN_WORK_CHARS = 3000;

interface BuildRound {
  /** What the agent said. */
  work: string;
  /** It ended as it should. */
  ok: boolean;
  check?: Pick<CheckResult, 'ok' | 'output' | 'code'> & { command: string };
}

export interface BuildResult {
  ok: boolean;
  /** One line. */
  summary: string;
  rounds: BuildRound[];
}

export interface BuildOptions {
  kind: string;
  brief: string;
  cwd: string;
  /** Left empty, the project's own check is used, if it has one by then. */
  verify: string;
  rounds: number;
  signal?: AbortSignal;
  onProgress: (status: Said) => void;
  budgetMs: number;
  runId?: string;
  onJob: (job: TerminalJob) => void;
  runCheck: CheckRunner;
}

function nextPrompt(
  brief: string,
  { command, code, output }: NonNullable<BuildRound['check']>,
  goesOn: boolean,
) {
  const failure = `The check "${command}" failed (exit ${code ?? 'none'}). Its last lines:\n\n${tailLines(output, CHECK_LINES)}\n\nFix the cause, not the check.`;
  return goesOn
    ? failure
    : `${brief}\n\nThis was worked on already, and what was done is in this folder. ${failure}`;
}

/** Why the work ends with this answer, whatever a check would say. */
async function endedBy(label: string, { ok, output, code }: AgentAnswer): Promise<string | null> {
  if (output === CANCELLED_OUTPUT) return 'cancelled';
  if (!ok) return `${label} did not finish (exit ${code ?? 'none'})`;
  return (await endingOf(output)).question ? `${label} ended on a question` : null;
}

export async function buildLoop(options: BuildOptions): Promise<BuildResult> {
  const { kind, brief, cwd, verify, signal, onProgress, budgetMs, runId, onJob, runCheck } = options;
  const label = agentLabel(kind);
  const until = Date.now() + budgetMs;
  const most = clamp(Math.round(options.rounds), 1, MAX_ROUNDS);
  const rounds: BuildRound[] = [];
  const end = (ok: boolean, summary: string): BuildResult => ({ ok, summary, rounds });

  for (let prompt = brief; rounds.length < most;) {
    const timeoutMs = until - Date.now();
    if (timeoutMs < LEAST_ROUND_MS)
      return end(false, `the time ran out after ${counted(rounds.length, 'round')}`);
    const mode = rounds.length > 0 ? resumeMode(kind) : undefined;
    const onOutput = (text: string) => {
      const line = cleanLog(text).trim().split('\n').at(-1)?.trim();
      if (line) onProgress(joined([label, line.slice(0, 80)], ': '));
    };
    const answer = await runCodeAgent(kind, prompt, { cwd, signal, runId, timeoutMs, onJob, onOutput }, mode);
    const round: BuildRound = { work: answer.output, ok: answer.ok };
    rounds.push(round);
    const ending = await endedBy(label, answer);
    if (ending) return end(answer.ok, ending);

    const command = verify || (await verifyCommandFor(cwd)).command;
    if (!command) return end(true, `${label} finished; nothing checked the work`);
    onProgress(said('Checking with {command}', { command }));
    const left = Math.max(LEAST_ROUND_MS, until - Date.now());
    round.check = { command, ...(await runCheck(command, { cwd, signal, timeoutMs: left })) };
    if (signal?.aborted) return end(false, 'cancelled');
    if (round.check.ok) return end(true, `"${command}" passes after ${counted(rounds.length, 'round')}`);
    prompt = nextPrompt(brief, round.check, resumeMode(kind) !== undefined);
  }
  return end(false, `the check still fails after ${counted(rounds.length, 'round')}`);
}

function describeCheck({ command, ok, code, output }: NonNullable<BuildRound['check']>): string {
  return ok
    ? `Check "${command}": PASSED.`
    : `Check "${command}": FAILED (exit ${code ?? 'none'}).\n${tailLines(output, CHECK_LINES)}`;
}

/** For the model. */
export function describeRounds({ summary, rounds }: BuildResult): string {
  const texts = rounds.map(({ work, check }, at) => {
    const said = work.length > SHOWN_WORK_CHARS ? `…${work.slice(-SHOWN_WORK_CHARS)}` : work;
    return [`ROUND ${at + 1}. The agent said:`, said.trim(), check && describeCheck(check)]
      .filter(Boolean)
      .join('\n');
  });
  return [`Outcome: ${summary}.`, ...texts].join('\n\n');
}
