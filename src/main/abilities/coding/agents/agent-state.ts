// What each coding agent can do at the moment, as its last jobs have shown. A limit or a missing sign-in is believed
// for a while only: nobody tells Dorvane when the person has put it right.
import { hourMinute, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { type LaunchMode, toolSpec } from '../catalogue/coding-tools.ts';

export type AgentProblem = 'rate-limited' | 'signed-out';

export interface AgentState {
  /** It can take work now. */
  ok: boolean;
  reason?: AgentProblem;
  /** When it is tried again. */
  until?: number;
}

/** The first that matches decides. Only the end of an output is looked at, where an agent says why it gave up. */
const FAILURES: readonly [AgentProblem, RegExp][] = [
  [
    'signed-out',
    /not (?:logged|signed) in|please (?:run \S*login|log ?in|sign ?in)|(?:log|sign) ?in (?:required|again)|invalid api key|authentication[_ ](?:error|failed|required)|\b401\b.{0,40}unauthori[sz]ed|unauthori[sz]ed.{0,40}\b401\b|no api key|api key (?:is )?(?:missing|not (?:found|set))|(?:token|session) (?:has )?expired/i,
  ],
  [
    'rate-limited',
    /rate[- _]?limit|usage limit|(?:limit|quota) (?:reached|exceeded|exhausted)|hit your (?:\w+ )?limit|too many requests|resource[_ ]exhausted|\b429\b|out of (?:credits|quota)|insufficient[_ ]quota|credit balance is too low/i,
  ],
];
const END_CHARS = 1500;
const RESTS: Record<AgentProblem, number> = { 'rate-limited': 20 * MINUTE_MS, 'signed-out': 3 * MINUTE_MS };

const problems = new Map<string, Required<Omit<AgentState, 'ok'>>>();

/** Why an agent that failed could not work at all. Null when it failed at the work itself. */
export function classifyAgentFailure(output: string): { reason: AgentProblem } | null {
  const end = output.trim().slice(-END_CHARS);
  const reason = FAILURES.find(([, shape]) => shape.test(end))?.[0];
  return reason ? { reason } : null;
}

export function agentState(kind: string, now = Date.now()): AgentState {
  const problem = problems.get(kind);
  return problem && now < problem.until ? { ok: false, ...problem } : { ok: true };
}

/** Called once for each job that ended by itself. */
export function noteAgentOutcome(kind: string, ok: boolean, output: string): void {
  const failure = ok ? null : classifyAgentFailure(output);
  if (failure) problems.set(kind, { ...failure, until: Date.now() + RESTS[failure.reason] });
  else problems.delete(kind);
}

/** One sentence without its full stop, which begins with the label. */
export function describeAgentState(label: string, { reason, until = 0 }: AgentState): string {
  const again = hourMinute(until);
  if (reason === 'rate-limited')
    return `${label} has reached its usage limit; it can be tried again at ${again}`;
  if (reason === 'signed-out')
    return `${label} is signed out: the person signs in by running it once in a terminal`;
  return `${label} is ready`;
}

export function canResume(kind: string): boolean {
  return resumeMode(kind) !== undefined;
}

/** The launch that goes on with the agent's last conversation in a folder. */
export function resumeMode(kind: string): LaunchMode | undefined {
  return toolSpec(kind)?.resume;
}

export function resetAgentStates(): void {
  problems.clear();
}
