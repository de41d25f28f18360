// dorvane.lists: the lists that the user keeps in Dorvane.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { commands } from './commands.ts';
import { dictionary } from './dictionary.ts';
import { facts } from './facts.ts';
import { badArguments, type ListHandler } from './list-tool.ts';
import { routines } from './routines.ts';
import { snippets } from './snippets.ts';

/** By what a list may be called, in the singular. "memorie" is what is left of "memories". */
const LISTS: readonly [names: readonly string[], handler: ListHandler][] = [
  [['dictionary', 'word'], dictionary],
  [['snippet'], snippets],
  [['command', 'voice command', 'shortcut', 'voice shortcut', 'voiceshortcut'], commands],
  [['routine', 'agent routine'], routines],
  [['memory', 'memorie', 'fact'], facts],
];

function listNameOf({ list }: UnknownRecord): string {
  return str(list).trim().toLowerCase().replace(/s$/, '');
}

function listActionOf({ action }: UnknownRecord): string {
  return str(action).trim().toLowerCase() || 'show';
}

/** Whether the call runs a voice command, whose steps type, press keys and open programs. */
export function runsCommand(args: UnknownRecord): boolean {
  const handler = LISTS.find(([names]) => names.includes(listNameOf(args)))?.[1];
  return handler === commands && listActionOf(args) === 'run';
}

export async function lists(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const handler = LISTS.find(([names]) => names.includes(listNameOf(args)))?.[1];
  const result = await handler?.({ args, action: listActionOf(args), context });
  return (
    result ??
    badArguments(
      'list is dictionary, snippets, commands, routines or memory; action is show, add, edit, remove, or run (commands and routines).',
    )
  );
}
