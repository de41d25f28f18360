// Files in the fake host's home folder, and the file tools as a run calls them.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import type { ToolContext, ToolResult } from '../../../src/main/agent/tools/tool.ts';
import { homeFolder } from '../../../src/main/core/files/known-folders.ts';
import { fileTools } from '../../../src/main/abilities/files/tools/file-tools.ts';
import { readingTools } from '../../../src/main/abilities/files/tools/reading-tools.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { toolContext } from './tools.ts';

export function inHome(name: string): string {
  return resolve(homeFolder(), name);
}

/** Gives the file's whole path. */
export function putFile(name: string, content: string | Uint8Array = 'content'): string {
  const path = inHome(name);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, content);
  return path;
}

/** Every change is allowed, unless `context` says otherwise. */
export function callFileTool(
  name: string,
  args: UnknownRecord,
  context: Partial<ToolContext> = {},
): Promise<ToolResult> {
  const tool = [...fileTools, ...readingTools].find((each) => each.name === name)!;
  return tool.run(args, toolContext({ confirmFile: async () => true, ...context }));
}
