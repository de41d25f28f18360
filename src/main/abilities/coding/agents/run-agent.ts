// Drives one coding agent through a prompt or a reply, and waits for what it says.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { agentLabel, type LaunchMode } from '../catalogue/coding-tools.ts';
import { BACKGROUND_JOB_TIMEOUT_MS, startCodingJob } from '../jobs/coding-jobs.ts';
import { preferredCodingAgent } from '../jobs/terminal-settings.ts';
import type { TerminalJob } from '../records/processes.ts';
import { agentState, describeAgentState, resumeMode } from './agent-state.ts';
import { installedCodingAgents } from './choose-agent.ts';

export interface AgentAnswer {
  ok: boolean;
  /** "cancelled" after an abort. Begins with "[AGENT_UNAVAILABLE]" when the agent cannot take work. */
  output: string;
  code: number | null;
  job?: TerminalJob;
}

export interface AgentRunOptions {
  /** Without a folder, the program's own. */
  cwd: string | null;
  signal?: AbortSignal;
  runId?: string;
  timeoutMs?: number;
  onJob?: (job: TerminalJob) => void;
  onOutput?: (text: string) => void;
}

export const UNAVAILABLE = '[AGENT_UNAVAILABLE]';

function unavailable(why: string): AgentAnswer {
  return { ok: false, output: `${UNAVAILABLE} ${why}`, code: null };
}

export async function runCodeAgent(
  kind: string,
  prompt: string,
  { cwd, signal, runId, timeoutMs, onJob, onOutput }: AgentRunOptions,
  mode?: LaunchMode,
): Promise<AgentAnswer> {
  const label = agentLabel(kind);
  const state = agentState(kind);
  if (!state.ok) return unavailable(describeAgentState(label, state));
  const exe = (await installedCodingAgents()).find(({ id }) => id === kind)?.path;
  if (!exe) return unavailable(`${label} is not installed or not on PATH`);
  try {
    const { entry, done } = await startCodingJob({
      kind,
      prompt,
      exe,
      mode,
      cwd: cwd || process.cwd(),
      signal,
      runId,
      timeoutMs,
      onOutput,
    });
    onJob?.(entry);
    const { ok, output, code, process: job } = await done;
    return { ok, output, code, job };
  } catch (error) {
    return { ok: false, output: `could not start ${label}: ${errorMessage(error)}`, code: null };
  }
}

/** Sends the person's reply into the agent's last conversation in that folder. */
export async function resumeCodeAgent(
  kind: string,
  reply: string,
  options: AgentRunOptions,
): Promise<AgentAnswer> {
  const mode = resumeMode(kind);
  if (!mode) return unavailable(`${agentLabel(kind)} cannot go on with an earlier conversation`);
  return runCodeAgent(kind, reply, { timeoutMs: BACKGROUND_JOB_TIMEOUT_MS, ...options }, mode);
}

/** The person's choice first. */
export async function installedAgents(): Promise<{ id: string; label: string }[]> {
  const agents = (await installedCodingAgents()).map(({ id, label }) => ({ id, label }));
  const preferred = preferredCodingAgent();
  return agents.sort((one, other) => Number(other.id === preferred) - Number(one.id === preferred));
}
