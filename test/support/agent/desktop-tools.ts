// Runs the desktop's tools as the run loop finds them.
import { afterAll, beforeAll } from 'vitest';
import { findTool, registerTools } from '../../../src/main/agent/tools/registry.ts';
import type { ToolContext, ToolResult } from '../../../src/main/agent/tools/tool.ts';
import { desktopTools } from '../../../src/main/abilities/desktop/register.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { toolContext } from './tools.ts';

export function useDesktopTools(): void {
  let unregister: () => void;
  beforeAll(() => void (unregister = registerTools(desktopTools())));
  afterAll(() => unregister());
}

export function runTool(
  name: string,
  args: UnknownRecord = {},
  context?: Partial<ToolContext>,
): Promise<ToolResult> {
  return findTool(name)!.run(args, toolContext(context));
}

export async function toolText(name: string, args?: UnknownRecord): Promise<string> {
  return (await runTool(name, args)).text;
}
