// Tools and tool contexts for tests of what stands on the registry.
import { onTestFinished } from 'vitest';
import { ONLY_READS } from '../../../src/main/agent/reasoning/goal/coverage.ts';
import { registerTools } from '../../../src/main/agent/tools/registry.ts';
import {
  contextOutsideRun,
  KEEPS_TO_ITSELF,
  type Tool,
  type ToolContext,
} from '../../../src/main/agent/tools/tool.ts';

/** A quiet read that answers with its own name, unless `traits` say otherwise. */
export function testTool(name: string, traits: Partial<Tool> = {}): Tool {
  return {
    name,
    summary: `About ${name}.`,
    args: '{}',
    step: 'do one more step',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'quiet',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: async () => ({ ok: true, text: name }),
    ...traits,
  };
}

/** Registers tools until the running test ends. */
export function withTools(...tools: Tool[]): void {
  onTestFinished(registerTools(tools));
}

export function toolContext(overrides: Partial<ToolContext> = {}): ToolContext {
  return { ...contextOutsideRun(), signal: new AbortController().signal, ...overrides };
}
