// The agent's work on single facts that Dorvane remembers. Rewriting them is the work of memory.edit.
import { tombstoneFact, tombstones, clearTombstone } from '../../../agent/memory/facts/agent-facts.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { INCOGNITO_REFUSAL, refuseInIncognito } from '../../../agent/memory/read-only.ts';
import { listAllFacts } from '../../../agent/memory/sections/overview.ts';
import { sameText } from '../../../agent/memory/sections/records.ts';
import { removeFact, undoUpdate, type MemorySaveResult } from '../../../agent/memory/sections/save.ts';
import { forgetMemoryFact, restoreMemoryFact } from '../../../agent/memory/service/page-facts.ts';
import { searchMemory } from '../../../agent/memory/service/recall.ts';
import { saveMemory } from '../../../agent/memory/service/save.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { editMemoryTool } from '../memory-edit.ts';
import { checkFact } from './checks.ts';
import { badArguments, type ListRequest, remember, REMOVES } from './list-tool.ts';

const SEARCH_TOKENS = 1500;
const EDITS: readonly string[] = ['edit', 'update', 'rewrite'];

function show({ args, context }: ListRequest): Promise<ToolResult> | ToolResult {
  const query = str(args.query ?? args.text).trim();
  if (!query) return editMemoryTool({ action: 'show', category: args.category }, context);
  return succeeded(searchMemory(query, SEARCH_TOKENS) || `Nothing in memory about "${query}".`);
}

export function takeBack(saved: MemorySaveResult): void {
  refuseInIncognito();
  if (!saved.before) removeFact(memoryDir(), saved.text);
  else if (!undoUpdate(memoryDir(), saved)) throw new Error('that fact has been changed since');
}

function addFact(text: string, { args, context }: ListRequest): ToolResult {
  const forgotten = tombstones();
  const about = str(args.about).trim();
  const [saved] = saveMemory([
    {
      text,
      source: context.runId ? `run:${context.runId}` : 'dictation',
      ...(about && { about }),
      sensitiveOk: true,
    },
  ]);
  if (!saved || saved.action === 'refused')
    return failed(`not remembered — ${saved?.reason ?? 'no reason given'}`);
  if (saved.action === 'unchanged') return succeeded('That is already remembered.');
  clearTombstone(saved.text);
  const left = new Set(tombstones().map(({ id }) => id));
  return remember(
    { list: 'memory', op: 'added', item: saved.text },
    `Remembered: ${saved.text}.`,
    context,
    () => {
      takeBack(saved);
      // What had been forgotten before must still not be learned again.
      for (const { id, text: earlier, tags } of forgotten)
        if (!left.has(id)) tombstoneFact(earlier, id, tags);
      return `Undone: forgot "${saved.text}".`;
    },
  );
}

function forget(text: string, { context }: ListRequest): ToolResult {
  if (isIncognito()) return failed(INCOGNITO_REFUSAL);
  const stored = listAllFacts(memoryDir()).find((fact) => sameText(fact.text, text));
  if (!stored) {
    return failed(
      `no remembered fact reads exactly "${text}". Find it with dorvane.lists {"list":"memory","action":"show","query":…} and pass its exact text.`,
    );
  }
  forgetMemoryFact(stored.id);
  return remember({ list: 'memory', op: 'removed', item: text }, `Forgot: ${text}.`, context, () => {
    refuseInIncognito();
    restoreMemoryFact(stored.id);
    return `Undone: remembered again "${stored.text}".`;
  });
}

export function facts(request: ListRequest): ToolResult | null | Promise<ToolResult | null> {
  const { args, action, context } = request;
  if (action === 'show') return show(request);
  if (EDITS.includes(action)) {
    const change = {
      op: 'edit',
      fact: str(args.text ?? args.fact),
      text: str(args.to ?? args.newText ?? args.value ?? args.new),
    };
    return editMemoryTool({ action: 'apply', changes: [change] }, context);
  }
  const fact = checkFact(str(args.text));
  if (!fact.ok) return badArguments(fact.error);
  if (action === 'add') return addFact(fact.value, request);
  return [...REMOVES, 'forget'].includes(action) ? forget(fact.value, request) : null;
}
