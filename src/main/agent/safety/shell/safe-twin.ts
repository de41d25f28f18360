// Commands that only mean to read, but name places that are off limits or cannot be told from the line. A file tool
// does the same within the file guard, so nobody need be asked.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { toolInsteadOf } from '../../../../shared/agent/tool-facts.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { shellCallReadsOnly } from './command.ts';

/** One program, whose output goes nowhere else. */
const ONE_PROGRAM = /^([\w-]+)(?:\.exe)?(?![^]*(?:[|;&<>`\n]|\$\())/i;

/** What to tell the model in place of asking the person. Null where no tool would do. */
export function safeTwin({ tool, args }: ToolCall): string | null {
  if (tool !== 'shell.run' || shellCallReadsOnly(args)) return null;
  const [, program = ''] = ONE_PROGRAM.exec(toText(args.command).trim()) ?? [];
  const twin = toolInsteadOf(program.toLowerCase());
  return twin
    ? `It cannot be told from that command which files it shows, or they are off limits, so the person would have to be asked. ${twin} needs no yes: use that with the whole path. What it refuses is not to be read another way.`
    : null;
}
