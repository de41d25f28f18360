// What can be told of a job for a coding agent before anybody is asked about it: where it is done and by whom, and
// whether the person has asked for just that.
import type { CallingRun, Settled } from '../../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { toolIdOf } from '../agents/agent-names.ts';
import { pickAgent } from '../agents/choose-agent.ts';
import { namedChoice } from '../agents/route.ts';
import { toolSpec } from '../catalogue/coding-tools.ts';
import { isAllCommitted } from '../jobs/git-changes.ts';
import { processesFor, type TerminalJob } from '../records/processes.ts';
import { codeRequest, findProject } from './folders.ts';
import { briefOf, readStart } from './start.ts';

/** The person has agreed to that agent's work in the folder, and so to its being carried on there. */
function goesOn({ id, follows }: CallingRun, kind: string, cwd: string): boolean {
  const jobs = [...processesFor(id), ...processesFor(follows)];
  return jobs.some((job) => toolIdOf(job.label) === kind && job.cwd === cwd);
}

/** "Have Codex add a page" asks for Codex, and git can give back all that it may change. */
async function isAskedFor({ words, ranCommands }: CallingRun, kind: string, cwd: string): Promise<boolean> {
  const isNamed = namedChoice(words ?? '') === kind && toolSpec(kind)?.keepsToFolder === true;
  return isNamed && !ranCommands && (await isAllCommitted(cwd));
}

/** Nobody is asked again as long as only the person's words and the project's own files can have shaped the work. */
async function isAgreed(run: CallingRun, kind: string, cwd: string): Promise<boolean> {
  const { words, opened } = run;
  if (words === null || !opened.every((path) => isInside(cwd, path) || isFolder(path))) return false;
  return goesOn(run, kind, cwd) || isAskedFor(run, kind, cwd);
}

interface Work {
  brief: string;
  /** The job that it goes on with. */
  previous?: TerminalJob;
}

/** Where the work is done and by whom, or why it cannot begin. */
async function settleWork(
  args: UnknownRecord,
  { id, task }: CallingRun,
  { brief, previous }: Work,
): Promise<{ refusal: string } | { kind: string; cwd: string; fills: UnknownRecord }> {
  const project = previous
    ? { kind: 'use' as const, path: previous.cwd }
    : await findProject(codeRequest(args, brief), { task, runId: id });
  if (project.kind === 'ask') return { refusal: project.text };
  const agent = await pickAgent(previous ? toolIdOf(previous.label) : str(args.agent ?? args.with));
  if (!agent.ok) return { refusal: agent.text };
  const { id: kind, label } = agent.chosen;
  const { path: cwd } = project;
  // A new folder gets its name when it is made.
  return { kind, cwd, fills: { agent: label, ...(project.kind === 'use' && { cwd }) } };
}

export async function settleStart(args: UnknownRecord, run: CallingRun): Promise<Settled> {
  const start = readStart(args, run.id);
  if ('text' in start) return { refusal: start.text };
  const work = await settleWork(args, run, { brief: start.brief, previous: start.previous?.job });
  if ('refusal' in work) return work;
  const { kind, cwd, fills } = work;
  return { fills, agreed: await isAgreed(run, kind, cwd) };
}

export async function settleClaude(args: UnknownRecord, run: CallingRun): Promise<Settled> {
  const cwd = resolvePath(str(args.cwd));
  return { agreed: cwd !== '' && (await isAgreed(run, 'claude', cwd)) };
}

/** It is always asked about: the check that follows the work runs what the agent has written. */
export async function settleBuild(args: UnknownRecord, run: CallingRun): Promise<Settled> {
  const work = await settleWork(args, run, { brief: briefOf(args) });
  return 'refusal' in work ? work : { fills: work.fills };
}
