// dorvane.lists: the lists that the user keeps in Dorvane.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { KeptWords } from '../../../../shared/agent/tool-facts.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { commands } from './commands.ts';
import { dictionary } from './dictionary.ts';
import { facts } from './facts.ts';
import { keptCommand, keptFact, keptRoutine, keptSnippet, keptWord, type KeptByChange } from './kept.ts';
import { badArguments, type ListHandler } from './list-tool.ts';
import { routines } from './routines.ts';
import { snippets } from './snippets.ts';

/** By what a list may be called, in the singular. "memorie" is what is left of "memories". */
const LISTS: readonly [names: readonly string[], handler: ListHandler, kept: KeptByChange][] = [
  [['dictionary', 'word'], dictionary, keptWord],
  [['snippet'], snippets, keptSnippet],
  [['command', 'voice command', 'shortcut', 'voice shortcut', 'voiceshortcut'], commands, keptCommand],
  [['routine', 'agent routine'], routines, keptRoutine],
  [['memory', 'memorie', 'fact'], facts, keptFact],
];

const CHANGES_NOTHING: readonly string[] = ['show', 'run'];

/** What a call makes the user's later words stand for. */
export function keptByList(args: UnknownRecord): KeptWords[] {
  const action = listActionOf(args);
  const kept = LISTS.find(([names]) => names.includes(listNameOf(args)))?.[2];
  const change = CHANGES_NOTHING.includes(action) ? null : kept?.(args, action);
  return change ? [change] : [];
}

function listNameOf({ list }: UnknownRecord): string {
  return str(list).trim().toLowerCase().replace(/s$/, '');
}

function listActionOf({ action }: UnknownRecord): string {
  const named = str(action).trim().toLowerCase();
  return named === '' || named === 'list' ? 'show' : named;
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
