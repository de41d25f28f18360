// The registry as the model reads it: the index, and the full entries on demand.
import { toolUnavailable } from '../../../core/machine/capabilities.ts';
import { backgroundToolSpecs, findTool, ownTool, toolSpecs } from '../registry.ts';
import type { Tool, ToolResult } from '../tool.ts';
import { RARE_FAMILIES } from './subjects.ts';
import { familyOf, fullEntry, renderIndex, toolLine } from './tool-index.ts';

function indexedTools(): Tool[] {
  return [...toolSpecs(), ...backgroundToolSpecs()].filter(
    (tool) => !tool.integration && !toolUnavailable(tool.name) && tool.listed?.() !== false,
  );
}

export function indexedNames(): string[] {
  return indexedTools().map(({ name }) => name);
}

export function toolIndex(): string {
  return renderIndex(indexedTools(), RARE_FAMILIES);
}

/** The lines of the tools that the index names by their family only. */
export function familyLines(asked: readonly string[]): string[] {
  return indexedTools()
    .filter(({ name }) => asked.includes(name) || asked.includes(familyOf(name)))
    .map(toolLine);
}

export function isIndexed(name: string): boolean {
  return indexedNames().includes(name);
}

/** The full entry of any tool, those of MCP servers included. */
export function toolEntry(name: string): string | null {
  const tool = findTool(name);
  return tool ? fullEntry(tool) : null;
}

/** The full entry of a built-in tool, for the block that introduces a connected account's tools. */
export function builtInToolEntry(name: string): string | null {
  return ownTool(name) ? toolEntry(name) : null;
}

/** The names, with a family's tools in place of its own name. */
export function toolsNamed(names: readonly string[]): string[] {
  return names.flatMap((name) => {
    if (findTool(name)) return name;
    const family = indexedTools().filter((tool) => familyOf(tool.name) === name);
    return family.length > 0 ? family.map((tool) => tool.name) : name;
  });
}

/** What the model has before it already is not said again. */
export function describeTools(
  asked: readonly string[],
  described: ReadonlySet<string> = new Set(),
): ToolResult {
  const names = toolsNamed(asked);
  if (names.length === 0) {
    return {
      ok: false,
      text: 'FAILED [BAD_ARGS]: say which tools, as "names": ["sheet.edit", "files.find"].',
    };
  }
  const lines = names.filter((name) => !described.has(name)).map(toolEntry);
  const known = names.filter((name) => described.has(name));
  if (known.length > 0) lines.push(`${known.join(', ')}: see above. You have all that there is to know.`);
  const unknown = names.filter((name) => !findTool(name));
  if (unknown.length > 0) {
    lines.push(
      `There is no tool called ${unknown.join(', ')}. Every tool is in the index; use a name from it.`,
    );
  }
  return { ok: unknown.length < names.length, text: lines.filter((line) => line !== null).join('\n') };
}
