// How a coding agent is started on Windows, and how it gets its brief there.
import { windowsArgument } from '../../../core/process/cmd-quote.ts';
import type { WindowsCommand } from '../../../core/process/windows-command.ts';
import { PROMPT, PROMPT_FILE } from '../catalogue/coding-tools.ts';
import { isCmdShim, toolCommand } from './quoting.ts';
import type { AgentScript } from './script-facts.ts';

/** A command line of cmd.exe ends at 8,191 characters. */
const MAX_BRIEF_CHARS = 6000;

/** cmd.exe ends an argument at a quote or a line's end, and expands what stands between percent signs. */
function forShim(text: string): string {
  return text
    .replace(/[\r\n]+/g, ' ')
    .replaceAll('"', "'")
    .replaceAll('%', ' percent');
}

export function windowsAgentCommand(
  { exe, mode, promptFile }: Pick<AgentScript, 'exe' | 'mode' | 'promptFile'>,
  prompt: string,
): WindowsCommand {
  const brief =
    prompt.length > MAX_BRIEF_CHARS
      ? `Your task is in the file ${promptFile} — read all of it, and do what it says.`
      : prompt;
  const isShim = isCmdShim(exe);
  const args = mode.args.map((argument) => {
    if (argument === PROMPT) return isShim ? forShim(brief) : brief;
    return argument === PROMPT_FILE ? promptFile : argument;
  });
  const shim = isShim && toolCommand(exe, args, true);
  if (shim) return { program: shim.program, line: shim.args.join(' ') };
  return { program: exe, line: args.map(windowsArgument).join(' ') };
}
