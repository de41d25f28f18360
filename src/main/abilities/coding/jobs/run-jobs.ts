// Starts a terminal job: a coding agent with a written brief, or a command.
import fs from 'node:fs';
import { join } from 'node:path';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { powerShellFileText } from '../../../core/process/powershell.ts';
import { windowsCommand } from '../../../core/process/windows-command.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { type LaunchMode, PROMPT, PROMPT_FILE, toolSpec } from '../catalogue/coding-tools.ts';
import { detectCodingTools } from '../catalogue/detect.ts';
import { windowsAgentCommand } from '../launch/agent-command.ts';
import { powershellAgentScript, powershellCommandScript } from '../launch/powershell-script.ts';
import { jobTitle } from '../launch/quoting.ts';
import type { AgentScript } from '../launch/script-facts.ts';
import { scriptFiles } from '../launch/script-facts.ts';
import { shAgentScript, shCommandScript } from '../launch/sh-script.ts';
import { COMMAND_LABEL, trackProcess } from '../records/processes.ts';
import { newJobFolder } from './job-folder.ts';
import { type JobOptions, type JobResult, runScript } from './run-script.ts';

const SHOWN_COMMAND_CHARS = 200;

export interface AgentJobOptions extends JobOptions {
  /** Its id in the catalogue. */
  kind: string;
  prompt: string;
  /** Its program; by default the one that is found. */
  exe?: string;
  /** In place of its usual way to take a job. */
  mode?: LaunchMode;
}

export interface CommandJobOptions extends JobOptions {
  command: string;
  /** On Windows; otherwise it is a batch command. */
  powershell?: boolean;
  env?: Readonly<Record<string, string>>;
  /** What the command is for; by default itself. */
  goal?: string;
}

/** What a job is asked to do is the person's, and nobody else's to read. */
async function writeOwn(file: string, text: string, mode = 0o600): Promise<string> {
  await fs.promises.writeFile(file, text, { mode });
  return file;
}

function writePowerShell(folder: string, script: string): Promise<string> {
  return writeOwn(join(folder, 'run.ps1'), powerShellFileText(script));
}

function writeSh(folder: string, script: string): Promise<string> {
  return writeOwn(join(folder, runningOs() === 'darwin' ? 'run.command' : 'run.sh'), script, 0o755);
}

function shownCommand(program: string, { args, stdin }: LaunchMode): string {
  const shown = args.map((argument) => {
    if (argument === PROMPT) return '<prompt>';
    return argument === PROMPT_FILE ? '<prompt file>' : argument;
  });
  return `${[program, ...shown].join(' ')}${stdin ? ' < prompt' : ''}`;
}

const OWN_SCRIPTS = String.raw`Programs are found on the search path only, not in the current folder: start a script of this folder as ".\build.bat", not "build.bat".`;

/** For a tool that cannot take a job. */
function refused(label: string, { kind, cwd, runId }: AgentJobOptions): JobResult {
  const process = trackProcess({
    label,
    command: kind,
    cwd,
    via: 'none',
    visible: false,
    title: '',
    logPath: '',
    status: 'failed',
    exitCode: null,
    endedAt: Date.now(),
    ...(runId && { runId }),
  });
  return { ok: false, output: `${label} has no way to take a job from Dorvane`, code: null, process };
}

export async function runAgentJob(options: AgentJobOptions): Promise<JobResult> {
  const { kind, cwd } = options;
  // A reply into its conversation has no need to say it again.
  const prompt = isWindows() && !options.mode ? `${options.prompt}\n\n${OWN_SCRIPTS}` : options.prompt;
  const tool = toolSpec(kind);
  const label = tool?.label ?? kind;
  const mode = options.mode ?? tool?.headless;
  if (!tool || !mode) return refused(label, options);

  const [program] = tool.commands;
  const found = options.exe || (await detectCodingTools()).find(({ id }) => id === kind)?.path;
  const folder = await newJobFolder();
  const title = jobTitle(label, cwd);
  const facts: AgentScript = {
    ...scriptFiles(folder),
    title,
    cwd,
    label,
    mode,
    exe: found || program,
    promptFile: await writeOwn(join(folder, 'prompt.txt'), prompt),
  };
  const script = await (isWindows()
    ? writePowerShell(folder, powershellAgentScript({ ...facts, run: windowsAgentCommand(facts, prompt) }))
    : writeSh(folder, shAgentScript(facts)));
  const command = shownCommand(program, mode);
  return runScript({ folder, script, label, title, command, goal: options.prompt }, options);
}

async function writeCommandScript(
  folder: string,
  { command, cwd, powershell = false, env = {} }: CommandJobOptions,
  title: string,
): Promise<string> {
  const facts = { ...scriptFiles(folder), title, cwd, command, env };
  const commandPath = join(folder, 'command');
  if (isWindows()) {
    const run = await windowsCommand({ command, cwd, powershell }, commandPath);
    return writePowerShell(folder, powershellCommandScript({ ...facts, run }));
  }
  const commandFile = await writeOwn(`${commandPath}.sh`, command);
  return writeSh(folder, shCommandScript({ ...facts, commandFile }));
}

export async function runCommandJob(options: CommandJobOptions): Promise<JobResult> {
  const { command, cwd, goal = command } = options;
  const folder = await newJobFolder();
  const title = jobTitle(COMMAND_LABEL, cwd);
  const script = await writeCommandScript(folder, options, title);
  const shown = cutText(command, SHOWN_COMMAND_CHARS);
  return runScript({ folder, script, label: COMMAND_LABEL, title, command: shown, goal }, options);
}
