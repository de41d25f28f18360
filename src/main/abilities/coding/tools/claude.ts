// code.claude: puts a question or a small job to Claude Code and gives its answer, with what shows that it got it.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { runCodeAgent, UNAVAILABLE } from '../agents/run-agent.ts';
import { agentLabel } from '../catalogue/coding-tools.ts';
import { sessionDir } from '../handoff/claude-files.ts';
import { noteHandoff } from '../handoff/ledger.ts';
import { proveHandoff } from '../handoff/proof.ts';
import { snapshotSessions } from '../handoff/sessions.ts';
import { withCodingStatus } from '../handoff/waiting.ts';
import { CANCELLED_OUTPUT } from '../jobs/run-script.ts';
import type { TerminalJob } from '../records/processes.ts';
import { gate } from './folders.ts';

const KIND = 'claude';
const CLAUDE_CODE_TIMEOUT_MS = 10 * MINUTE_MS;
/** The run loop waits a little longer. */
export const CODE_CLAUDE_MS = CLAUDE_CODE_TIMEOUT_MS + MINUTE_MS;
const MAX_ANSWER = 12_000;
const MAX_FAILURE = 1500;

function whereItRan(job: TerminalJob | undefined): string {
  if (!job) return '';
  const { visible, title, id, jobFile = 'none' } = job;
  const where = visible ? `in a terminal window the user can see, "${title}"` : 'without a window';
  return `\n(It ran ${where}; job ${id}, job file ${jobFile}.)`;
}

interface ClaudeAnswer extends ToolResult {
  /** What Claude Code itself said. */
  said: string;
  job?: TerminalJob;
}

async function askClaudeCode(
  prompt: string,
  cwd: string,
  { runId, signal }: ToolContext,
  timeoutMs: number,
): Promise<ClaudeAnswer> {
  const mode = { args: ['-p'], stdin: true };
  const answer = await runCodeAgent(KIND, prompt, { cwd, signal, runId, timeoutMs }, mode);
  const { ok, output, code, job } = answer;
  const whole = output.trim();
  const failure = (why: string): ClaudeAnswer => ({ ...failed(why), said: whole, job });
  if (output === CANCELLED_OUTPUT) return failure('cancelled');
  if (output.startsWith(UNAVAILABLE))
    return failure(`${output}. Use code.build with another agent, or tell the user.`);
  const where = whereItRan(job);
  if (ok) return { ok, text: (clip(whole, MAX_ANSWER) || '(no output)') + where, said: whole, job };
  const why =
    job?.status === 'timed-out'
      ? `did not finish within ${Math.round(timeoutMs / MINUTE_MS)} minutes`
      : `exited with ${code ?? job?.status ?? 'an error'}`;
  return failure(`${agentLabel(KIND)} ${why}. ${clip(whole, MAX_FAILURE)}${where}`);
}

export async function consultClaude(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const prompt = str(args.prompt).trim();
  if (!prompt) return failed('nothing to ask');
  const folder = gate(asTrimmed(args.cwd) || process.cwd(), 'code.claude', context);
  if (!folder.ok) return folder;
  const cwd = folder.path;
  const label = agentLabel(KIND);
  context.progress(said('{label} is working', { label }));

  const before = await snapshotSessions(sessionDir(cwd));
  const startedAt = Date.now();
  const { said: whole, job, ...answer } = await askClaudeCode(prompt, cwd, context, CLAUDE_CODE_TIMEOUT_MS);
  const proved = await proveHandoff({
    kind: KIND,
    label,
    cwd,
    prompt,
    before,
    startedAt,
    answered: answer.ok,
    terminal: job,
  }).catch(() => null);
  if (proved) {
    const { received, how, proof, changed, line } = proved;
    noteHandoff(context.runId, {
      agent: label,
      cwd,
      received,
      how,
      ...(proof && { sessionId: proof.sessionId }),
      changed: changed.length > 0 ? changed : (job?.changed ?? []),
    });
    answer.text += `\n\n${line}`;
  }
  return withCodingStatus(answer, KIND, cwd, context.runId, whole);
}
