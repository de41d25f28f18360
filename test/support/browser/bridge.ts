// The browser feature inside a unit test, on a port of its own. Call these in the test, with a host in place.
import { onTestFinished } from 'vitest';
import { callTool } from '../../../src/main/agent/loop/steps/execute.ts';
import type { ToolContext, ToolResult } from '../../../src/main/agent/tools/tool.ts';
import { bridgePort, stopBrowserBridge } from '../../../src/main/abilities/browser/bridge/bridge.ts';
import { bridgeToken } from '../../../src/main/abilities/browser/pairing/stored.ts';
import { registerBrowser, startBrowser } from '../../../src/main/abilities/browser/register.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { toolContext } from '../agent/tools.ts';
import { ScriptedHelper } from './scripted-helper.ts';

/** Registers and starts it until the test ends, and gives its port. */
export async function runBridge(): Promise<number> {
  const unregister = registerBrowser();
  onTestFinished(() => {
    unregister();
    stopBrowserBridge();
  });
  await startBrowser();
  return bridgePort();
}

export async function withScriptedHelper(hello?: UnknownRecord): Promise<ScriptedHelper> {
  return ScriptedHelper.paired(await runBridge(), bridgeToken(), hello);
}

/** Runs a registered tool outside any run. */
export function runTool(
  name: string,
  args: UnknownRecord = {},
  context?: Partial<ToolContext>,
): Promise<ToolResult> {
  return callTool({ tool: name, args }, toolContext(context));
}
