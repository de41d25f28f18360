// memory.import: bringing in what other assistants know about the user.
import type { AssistantImportResult } from '../../../shared/memory/assistant-import.ts';
import { type ChatSite } from '../../../shared/browser/chat.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { fillPlaceholders, type Said } from '../../../shared/language/said.ts';
import { counted } from '../../../shared/text/strings.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { importMemoryFor } from '../../personal/style/assistants/import-memory.ts';
import { ALL_SOURCES, IMPORT_SOURCES } from '../../personal/style/assistants/sources.ts';
import { badArguments } from './lists/list-tool.ts';

const ALSO_CALLED = new Map<string, ChatSite>([
  ...ALL_SOURCES.map((source) => [source, source] as const),
  ['gpt', 'chatgpt'],
  ['openai', 'chatgpt'],
  ['chatgbt', 'chatgpt'],
  ['bard', 'gemini'],
]);

/** Null when one of the names is unknown. */
export function importSourcesFrom(value: unknown): ChatSite[] | null {
  const items = Array.isArray(value) ? value.map((item) => str(item)) : str(value).split(/[,\s]+/);
  const names = items.map((item) => item.toLowerCase().replace(/[^a-z]/g, '')).filter(Boolean);
  if (names.length === 0 || names.includes('all')) return [...ALL_SOURCES];
  const sources = names.map((name) => ALSO_CALLED.get(name));
  return sources.includes(undefined) ? null : [...new Set(sources.filter((source) => source !== undefined))];
}

function report({ ok, sources, summary }: AssistantImportResult): ToolResult {
  const lines = sources.map(
    ({ source, status, message }) =>
      `- ${IMPORT_SOURCES[source].label}: ${status} — ${fillPlaceholders(message)}`,
  );
  if (!ok)
    return failed(
      `the memory import did not bring anything in.\n${lines.join('\n') || fillPlaceholders(summary)}`,
    );
  const saved = counted(sum(sources.map((source) => source.saved)), 'new or updated fact');
  return succeeded(`Imported with Dorvane's memory import: ${saved} saved to memory.\n${lines.join('\n')}`);
}

export async function importFromAssistants(
  { from, source, sources }: UnknownRecord,
  { signal, progress }: ToolContext,
): Promise<ToolResult> {
  const wanted = importSourcesFrom(from ?? source ?? sources);
  if (!wanted) return badArguments('"from" is "chatgpt", "claude", "gemini", a list of them, or "all".');
  const step = (words: Said) => {
    progress(words);
    return () => {};
  };
  return report(await importMemoryFor(wanted, { signal, step }));
}
