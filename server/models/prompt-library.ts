// The prompt texts, read from a folder of Markdown files. `server/prompts/README.md` gives the convention.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { readReference, writeReference } from '../../src/main/core/routes/server-prompts.ts';

/** Text by reference, written key@version. */
export type PromptLibrary = ReadonlyMap<string, string>;

const ENDING = '.md';
const TOOL = 'tool.';
const TOOL_LINE = 'tool.line.';

export function loadPrompts(folder: string): PromptLibrary {
  const prompts = new Map<string, string>();
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile() || !entry.name.endsWith(ENDING) || entry.name === 'README.md') continue;
    const reference = entry.name.slice(0, -ENDING.length);
    if (!readReference(reference)) throw new Error(`${entry.name} is not named key@version.md`);
    if (prompts.has(reference)) throw new Error(`There are two prompts named ${entry.name}`);
    prompts.set(reference, readFileSync(join(entry.parentPath, entry.name), 'utf8').trim());
  }
  return new Map([...toolLines(prompts), ...prompts]);
}

/** A tool's one-line summary is the first line of the newest version of its description. */
function toolLines(prompts: PromptLibrary): [string, string][] {
  return [...prompts]
    .flatMap(([name, text]) => {
      const reference = readReference(name);
      return reference?.key.startsWith(TOOL) && !reference.key.startsWith(TOOL_LINE)
        ? [{ ...reference, text }]
        : [];
    })
    .toSorted((first, second) => first.version - second.version)
    .map(({ key, text }) => [
      writeReference({ key: TOOL_LINE + key.slice(TOOL.length), version: 1 }),
      text.split('\n', 1).join('').trim(),
    ]);
}
