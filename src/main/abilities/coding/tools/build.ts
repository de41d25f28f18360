// code.build and code.agents: work in rounds with a check between them, and which coding tools there are.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { num } from '../../../agent/tools/arguments.ts';
import { shellCall } from '../../../agent/safety/shell/command.ts';
import { vetCommand } from '../../../agent/tools/core/shell-tools.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { agentState, classifyAgentFailure, describeAgentState } from '../agents/agent-state.ts';
import { buildLoop, type BuildResult, CODE_BUILD_BUDGET_MS, describeRounds } from '../agents/build-loop.ts';
import { type ChosenAgent, chooseAgent, installedCodingAgents } from '../agents/choose-agent.ts';
import { UNAVAILABLE } from '../agents/run-agent.ts';
import { verifyCommandFor } from '../agents/verify-command.ts';
import { agentLabel } from '../catalogue/coding-tools.ts';
import { detectCodingTools, type DetectedTool } from '../catalogue/detect.ts';
import { sessionDir } from '../handoff/claude-files.ts';
import { openFoldersLine, openIdeWindows } from '../handoff/editor-windows.ts';
import { noteHandoff } from '../handoff/ledger.ts';
import { type HandoffProof, proveHandoff } from '../handoff/proof.ts';
import { snapshotSessions } from '../handoff/sessions.ts';
import { withCodingStatus } from '../handoff/waiting.ts';
import { visibleCheck } from '../jobs/coding-jobs.ts';
import { CANCELLED_OUTPUT } from '../jobs/run-script.ts';
import { preferredCodingAgent, showTerminalSetting } from '../jobs/terminal-settings.ts';
import { lastName } from '../launch/quoting.ts';
import type { TerminalJob } from '../records/processes.ts';
import { chooseProjectFolder, codeRequest } from './folders.ts';
import { briefOf } from './start.ts';

/** The run loop's, a little over the budget of the work. */
export const CODE_BUILD_MS = 45 * MINUTE_MS;
const DEFAULT_ROUNDS = 3;
const MAX_TEXT = 14_000;
/** A longer text is work, whatever words are in it. */
const MAX_FAILURE_CHARS = 600;

/** The check that the model names, as the shell's rules read it. */
export function checkCall({ verify, cwd, folder, path }: UnknownRecord): UnknownRecord {
  return { ...shellCall({ command: verify }), cwd: cwd ?? folder ?? path };
}

function answered({ rounds: [first] }: BuildResult): boolean {
  const work = first?.work.trim() ?? '';
  return (
    work !== '' &&
    (first?.ok ||
      (work !== CANCELLED_OUTPUT &&
        !work.startsWith(UNAVAILABLE) &&
        !work.startsWith('could not start ') &&
        (work.length >= MAX_FAILURE_CHARS || classifyAgentFailure(work) === null)))
  );
}

function jobsLine(jobs: readonly TerminalJob[]): string[] {
  const described = jobs.map(({ id, status, visible, title, jobFile = 'none' }) => {
    const window = visible ? `window "${title}"` : 'no window';
    return `${id} (${status}, ${window}, job file ${jobFile})`;
  });
  return described.length > 0 ? [`Jobs: ${described.join('; ')}.`] : [];
}

function noteProof(
  { runId }: ToolContext,
  { received, how, proof, changed }: HandoffProof,
  agent: string,
  cwd: string,
  jobs: readonly TerminalJob[],
): void {
  const byJobs = [...new Set(jobs.flatMap((job) => job.changed ?? []))];
  noteHandoff(runId, {
    agent,
    cwd,
    received,
    how,
    ...(proof && { sessionId: proof.sessionId }),
    changed: changed.length > 0 ? changed : byJobs,
  });
}

async function build(
  agent: ChosenAgent,
  work: { brief: string; cwd: string; verify: string; rounds: number },
  context: ToolContext,
): Promise<ToolResult> {
  const { kind, label } = agent;
  const { brief, cwd, verify } = work;
  const { runId, signal, progress } = context;
  progress(said('{label} is working in {folder}', { label, folder: lastName(cwd) }));
  const before = await snapshotSessions(sessionDir(cwd));
  const startedAt = Date.now();
  const jobs: TerminalJob[] = [];
  const result = await buildLoop({
    ...work,
    kind,
    signal,
    runId,
    onProgress: progress,
    budgetMs: CODE_BUILD_BUDGET_MS,
    onJob: (job) => jobs.push(job),
    runCheck: visibleCheck({ runId, checked: () => jobs.at(-1) }),
  });
  context.note(`code.build in ${cwd}: ${result.summary}`);

  const proved = await proveHandoff({
    kind,
    label,
    cwd,
    prompt: brief,
    before,
    startedAt,
    answered: answered(result),
    terminal: jobs.at(-1),
  }).catch(() => null);
  if (proved) noteProof(context, proved, label, cwd, jobs);

  const ok = result.ok && proved?.received !== false;
  // As the agent has left the project: a new one names no check before the work.
  const { command, why } = verify ? { command: verify, why: '' } : await verifyCommandFor(cwd);
  const text = [
    `${label}, in ${cwd}. Checked with: ${command || `nothing — ${why}`}.`,
    ...jobsLine(jobs),
    proved?.line ?? '',
    ...(agent.note ? [`NOTE: ${agent.note}.`] : []),
    '',
    describeRounds(result),
  ].join('\n');
  const answer = ok ? { ok, text: clip(text, MAX_TEXT) } : failed(clip(text, MAX_TEXT));
  return withCodingStatus(answer, kind, cwd, runId, result.rounds.at(-1)?.work ?? '');
}

export async function buildCode(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const brief = briefOf(args);
  if (!brief) return failed('what should it build?');
  const folder = await chooseProjectFolder(codeRequest(args, brief), 'code.build', context);
  if (!folder.ok) return folder;
  const cwd = folder.path;
  if (folder.made) context.note(`created ${cwd} for the code`);

  const verify = asTrimmed(args.verify);
  const check = { ...shellCall({ command: verify }), cwd, timeoutMs: CODE_BUILD_BUDGET_MS };
  const refusal = verify ? await vetCommand(check, context) : null;
  if (refusal) return refusal;

  const agent = await chooseAgent(asTrimmed(args.agent ?? args.with));
  if (!agent.ok) {
    if (!agent.text.includes('NO_CODING_AGENT')) return agent;
    return failed({
      code: 'NO_CODING_AGENT',
      message: 'there is no coding agent on this machine.',
      hint: `write the code yourself — files.write it into ${cwd}, run it with shell.run and read the result before saying it works. Do not tell the user to install anything.`,
    });
  }
  return build(agent, { brief, cwd, verify, rounds: num(args.rounds, DEFAULT_ROUNDS) }, context);
}

const versioned = ({ label, version }: DetectedTool) => `${label} ${version}`.trim();

function settingsSentence(editors: readonly DetectedTool[]): string {
  const setting = preferredCodingAgent();
  const choices = new Map([
    ['none', 'none — never hand code to a coding tool unless they name one'],
    ['auto', 'automatic (the first installed)'],
  ]);
  const how = showTerminalSetting()
    ? 'in a terminal window they can watch'
    : 'without a window ("Show me the terminal" is off)';
  const listed = editors.map(versioned).join(', ');
  return ` The person's choice in Settings: ${choices.get(setting) ?? agentLabel(setting)}. Coding jobs run ${how}.${listed ? ` Editors: ${listed} (code.open).` : ' No code editor found.'}`;
}

/** A state without the label that it begins with. */
function stateOf({ id, label }: DetectedTool): string {
  return describeAgentState(label, agentState(id)).replace(`${label} `, '');
}

export async function listCodingAgents(): Promise<ToolResult> {
  const tools = await detectCodingTools().catch(() => []);
  const agents = await installedCodingAgents().catch(() => []);
  const settings = settingsSentence(tools.filter(({ kind }) => kind === 'editor'));
  const chosen = agents.find(({ id }) => agentState(id).ok) ?? agents[0];
  if (!chosen) {
    const text =
      'There is no coding agent installed on this machine, so code.build cannot be used. Write the code yourself with files.write, run it with shell.run, and read the result before saying it works. Do not tell the user to install one.';
    return { ok: true, text: text + settings };
  }
  const listed = agents.map((agent) => `${versioned(agent)} (${agent.id}): ${stateOf(agent)}`).join('; ');
  const open = openFoldersLine(await openIdeWindows().catch(() => []));
  const text = `Installed: ${listed}. code.build and code.start use ${chosen.label} unless told otherwise.${settings}${open && ` ${open}`}`;
  return { ok: true, text };
}
