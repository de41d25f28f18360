// The one place where tools are gathered and found. Families register at start-up, in any order; the first use
// sorts and freezes the list, so that the index in the system prompt is the same for every run.
import { isMcpTool } from '../../../shared/agent/safety/mcp-reach.ts';
import { registerToolFacts } from '../../../shared/agent/tool-facts.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { toolMissing, toolUnavailable } from '../../core/machine/capabilities.ts';
import { registerActionClass } from '../safety/action-class.ts';
import { offLimits } from '../safety/places.ts';
import { unknownArgument } from './arguments.ts';
import { fail, failed, renderError } from './failure.ts';
import { findMcpSpec, isRemoteMcpTool, mcpToolNames } from './mcp-source.ts';
import type { Tool, ToolResult, ToolSpec } from './tool.ts';

const DEFAULT_TOOL_TIMEOUT_MS = MINUTE_MS;

/** Lets a feature wrap another family's tool as it is looked up. */
export const toolWrapper = new Slot<(tool: Tool) => Tool>('toolWrapper');

const byName = new Map<string, Tool>();
let frozen: readonly Tool[] | null = null;

/** Adds a family. Throws on a name that is taken, and once the registry has been used. */
export function registerTools(family: readonly Tool[]): Unsubscribe {
  const names = family.map((tool) => tool.name);
  if (frozen)
    throw new Error(`The tool registry is already in use; register ${names.join(', ')} at start-up.`);
  const taken = names.find((name, at) => byName.has(name) || names.indexOf(name) !== at);
  if (taken) throw new Error(`Two tools are called ${taken}.`);

  const undos = family.flatMap((tool) => {
    const known = heldToItsArguments(tool);
    byName.set(tool.name, tool.launches ? known : heldToFileGuard(known));
    return [() => void byName.delete(tool.name), ...introduce(known)];
  });
  return () => {
    for (const undo of undos.splice(0)) undo();
    frozen = null;
  };
}

/** Tells each table of the rules what the tool says of itself. */
function introduce(tool: Tool): Unsubscribe[] {
  return [registerToolFacts(tool.name, tool), registerActionClass(tool.name, tool.actionClass)];
}

/** The same tool, which refuses a call that names a place off limits before any of its own code runs. */
function heldToFileGuard(tool: Tool): Tool {
  return {
    ...tool,
    async run(args, context) {
      const reason = offLimits(tool.name, args);
      return reason ? failed(reason) : tool.run(args, context);
    },
  };
}

/** The same tool, which refuses a call with an argument that it does not know, also before anybody is asked about it. */
function heldToItsArguments(tool: Tool): Tool {
  const { takes } = tool;
  if (!takes) return tool;
  return {
    ...tool,
    async refuses(args) {
      const problem = unknownArgument(args, takes, tool.name);
      return problem ? renderError(problem) : ((await tool.refuses?.(args)) ?? null);
    },
    async run(args, context) {
      const problem = unknownArgument(args, takes, tool.name);
      return problem ? failed(problem) : tool.run(args, context);
    },
  };
}

/** Every tool, by name, also those that are not there at the moment. From now on none can be added. */
export function registeredTools(): readonly Tool[] {
  frozen ??= Object.freeze(
    [...byName.values()].sort((one, other) => one.name.localeCompare(other.name, 'en')),
  );
  return frozen;
}

/** The built-in tools, which are always there. */
export function toolSpecs(): readonly Tool[] {
  return registeredTools().filter((tool) => !tool.available);
}

/** The tools that come and go, those of the app's own background browser, while they are there. */
export function backgroundToolSpecs(): readonly Tool[] {
  return registeredTools().filter((tool) => tool.available?.());
}

/** The whole record of a tool, unless that belongs to an MCP server. */
export function ownTool(name: string): Tool | undefined {
  registeredTools();
  const tool = byName.get(name);
  return tool?.available?.() === false ? undefined : tool;
}

function refusalOf(name: string, reason: string): ToolResult {
  return { ok: false, text: toolUnavailable(name) ?? reason, error: fail('NOT_ON_THIS_SYSTEM', reason) };
}

/** The tool to run. One that this system cannot run is still found, and answers with the refusal. */
export function findTool(name: string): ToolSpec | undefined {
  const tool = ownTool(name);
  if (!tool) return findMcpSpec(name);
  const reason = toolMissing(name);
  if (reason) return { ...tool, run: async () => refusalOf(name, reason) };
  return toolWrapper.current?.(tool) ?? tool;
}

export function allToolNames(): string[] {
  return [...[...toolSpecs(), ...backgroundToolSpecs()].map((tool) => tool.name), ...mcpToolNames()];
}

/** How long the run loop waits for a call; null for no limit. */
export function toolTimeout(name: string): number | null {
  const limit = ownTool(name)?.timeoutMs;
  if (isMcpTool(name) && isRemoteMcpTool(name)) return null;
  return limit === undefined ? DEFAULT_TOOL_TIMEOUT_MS : limit;
}

export function isIntegrationTool(name: string): boolean {
  return ownTool(name)?.integration === true;
}
