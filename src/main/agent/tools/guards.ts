// The two questions that the run loop asks before a step: does it need the machine, and must it be confirmed?
import { isMcpTool, mcpReach } from '../../../shared/agent/safety/mcp-reach.ts';
import { OUTWARD_NAMES } from '../../../shared/agent/safety/outward-names.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { wholeWords } from '../../../shared/text/phrases.ts';
import { str } from './arguments.ts';
import { mcpSource } from './mcp-source.ts';
import { ownTool } from './registry.ts';

const RISKY_NAMES = wholeWords(OUTWARD_NAMES);

/** Whether the call needs the person's mouse, keyboard and screen. A tool that says nothing of itself does. */
export function needsMachine(name: string, args: UnknownRecord = {}): boolean {
  const tool = ownTool(name);
  if (tool?.lane === 'quiet') return tool.takesMachine?.(args) ?? false;
  return !(tool?.tabScoped && args.tabId != null);
}

/** Whether the person must confirm the call. */
export function risky(name: string, args: UnknownRecord = {}): boolean {
  if (isMcpTool(name)) {
    const tool = mcpSource.current?.findMcpTool(name);
    return tool?.asks ?? mcpReach(name, tool?.description).outward;
  }
  const { asks, sensitive = false } = ownTool(name) ?? {};
  if (asks !== undefined) return typeof asks === 'function' ? asks(args) : asks;
  return (
    sensitive &&
    RISKY_NAMES.test([args.text, args.role, args.selector, args.label].map((arg) => str(arg)).join(' '))
  );
}
