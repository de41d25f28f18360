// memory.edit: looking at all that Dorvane remembers, and rewriting and reorganising it with a backup before each change.
import { basename } from 'node:path';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { KeptWords } from '../../../shared/agent/tool-facts.ts';
import { asList, asString, isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { counted } from '../../../shared/text/strings.ts';
import { clearTombstone, tombstoneFact } from '../../agent/memory/facts/agent-facts.ts';
import { memoryDir } from '../../agent/memory/folder.ts';
import { listBackups, restoreMemoryBackup } from '../../agent/memory/sections/backups.ts';
import { editMemory, type MemoryEditOp } from '../../agent/memory/sections/edit.ts';
import { memoryOverview } from '../../agent/memory/sections/overview.ts';
import { isMemoryCategory } from '../../agent/memory/sections/records.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { logChange } from './changes/change-log.ts';
import { recordChange } from './changes/undo-stack.ts';
import { whomOrHowToPay } from './lists/kept.ts';
import { badArguments } from './lists/list-tool.ts';

const MAX_EDITS = 300;
const SHOWN_CHANGES = 80;

const SHOWS: readonly string[] = ['show', 'view', 'read', 'list'];
const RESTORES: readonly string[] = ['undo', 'restore'];
const APPLIES: readonly string[] = ['apply', 'edit', 'change'];

export const CHANGES_EXAMPLE =
  '{ "op": "edit", "fact": "exact old text", "text": "new text" }, { "op": "remove", "fact": "…" }, { "op": "move", "fact": "…", "category": "tools", "section": "Figma" }, { "op": "rename", "section": "old title", "title": "new title" }';

function show(category: string): ToolResult {
  const { facts, sections, truncated, text } = memoryOverview(memoryDir(), {
    ...(isMemoryCategory(category) && { category }),
  });
  const size = `${counted(facts, 'fact')} in ${counted(sections, 'section')}${truncated ? ' (not all shown)' : ''}`;
  return succeeded(
    `${size}:\n${text}\n\nTo change it: memory.edit {"action":"apply","changes":[…]}. Every change is backed up first and can be undone.`,
  );
}

/** "Undo" brings this very backup back, whatever else has been changed since. */
function recordMemoryChange(summary: string, backup: string, removed: readonly string[] = []): void {
  recordChange(summary, () => {
    if (!restoreMemoryBackup(memoryDir(), backup)) throw new Error('its backup is no longer there');
    for (const fact of removed) clearTombstone(fact);
    return 'Undone: memory is back to how it was.';
  });
}

function restore(runId: string | undefined): ToolResult {
  const folder = restoreMemoryBackup(memoryDir());
  const backup = folder && basename(folder);
  const before = folder && listBackups(memoryDir()).at(-1);
  if (before) recordMemoryChange('Put an earlier state of memory back.', before);
  logChange(runId, { memory: 'undo', backup });
  return backup
    ? succeeded(
        `Undone: memory is back to how it was before the last change (backup ${backup}). The state it was in is backed up too.`,
      )
    : failed('there is no memory backup to go back to.');
}

function operationsIn(args: UnknownRecord): MemoryEditOp[] {
  const given = args.op === undefined ? asList(args.changes) : [args];
  return given.flatMap((change) => {
    if (!isRecord(change) || !asString(change.op)) return [];
    const texts = ['fact', 'text', 'category', 'section', 'title'].filter((key) => change[key] !== undefined);
    return [{ op: asString(change.op), ...Object.fromEntries(texts.map((key) => [key, str(change[key])])) }];
  });
}

/** Of the facts that say whom the user means, or how to pay. */
export function keptByEdit(args: UnknownRecord): KeptWords[] {
  return operationsIn(args).flatMap(({ fact = '', text = '' }) => whomOrHowToPay(fact, text) ?? []);
}

function apply(args: UnknownRecord, runId: string | undefined): ToolResult {
  const operations = operationsIn(args);
  if (operations.length === 0) {
    return badArguments(`no changes given. "changes" is a list of ${CHANGES_EXAMPLE} or { "op": "dedupe" }.`);
  }
  if (operations.length > MAX_EDITS)
    return badArguments(`${operations.length} changes in one call; send at most ${MAX_EDITS} at a time.`);

  const { changed, changes, refused, removed, backup } = editMemory(memoryDir(), operations, {
    source: runId ? `run:${runId}` : 'edit',
  });
  for (const fact of removed ?? []) tombstoneFact(fact);
  if (changed && backup) recordMemoryChange(`Changed memory: ${changes[0] ?? ''}`, basename(backup), removed);
  logChange(runId, {
    memory: 'edit',
    asked: operations.length,
    changed: changed ? changes.length : 0,
    refused: refused.length,
    backup: backup ? basename(backup) : null,
  });

  const listed = (lines: readonly string[]) => lines.map((line) => `- ${line}`);
  const leftOut = changes.length - SHOWN_CHANGES;
  const text = [
    changed
      ? `Changed memory (${counted(changes.length, 'change')}). The whole memory was backed up first; memory.edit {"action":"undo"} puts it back.`
      : 'Nothing in memory changed.',
    ...listed(changes.slice(0, SHOWN_CHANGES)),
    ...(leftOut > 0 ? [`- …and ${leftOut} more`] : []),
    ...(refused.length > 0 ? ['Not changed:', ...listed(refused)] : []),
  ].join('\n');
  return changed || refused.length === 0 ? succeeded(text) : failed(text);
}

export async function editMemoryTool(args: UnknownRecord, { runId }: ToolContext): Promise<ToolResult> {
  const hasChanges = args.changes !== undefined || args.op !== undefined;
  const action = str(args.action).trim().toLowerCase() || (hasChanges ? 'apply' : 'show');
  try {
    if (SHOWS.includes(action)) return show(str(args.category).trim().toLowerCase());
    if (RESTORES.includes(action)) return restore(runId);
    if (APPLIES.includes(action)) return apply(args, runId);
  } catch (error) {
    // Incognito refuses every change with a sentence of its own.
    return failed(errorMessage(error));
  }
  return badArguments('action is "show", "apply" (with "changes") or "undo".');
}
