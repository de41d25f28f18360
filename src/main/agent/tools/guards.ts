// What the run loop asks before a step: does it need the machine, must it be confirmed, does it only look?
import { isMcpTool } from '../../../shared/agent/safety/mcp-reach.ts';
import { factsOf, type FileChange } from '../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { isObservation } from '../reasoning/goal/coverage.ts';
import { reachOfFormulas } from '../safety/formulas.ts';
import { namesOtherComputer } from '../safety/places.ts';
import { actOfStep } from '../safety/pressed-step.ts';
import { putsBack } from '../safety/put-back.ts';
import { hasWayBack } from '../safety/way-back.ts';
import { mcpSource } from './mcp-source.ts';
import { isIntegrationTool, ownTool } from './registry.ts';

/** Whether the call needs the person's mouse, keyboard and screen. A tool that says nothing of itself does. */
export function needsMachine(name: string, args: UnknownRecord = {}): boolean {
  if (isMcpTool(name)) return mcpSource.current?.findMcpTool(name)?.usesDesktop ?? true;
  const tool = ownTool(name);
  if (tool?.lane === 'quiet') return tool.takesMachine?.(args) ?? false;
  return !(tool?.tabScoped && args.tabId != null);
}

/** `wrote` tells which files the run may write without asking. */
export const asksForChange = (change: FileChange, wrote?: (path: string) => boolean): boolean =>
  !hasWayBack(change, wrote) && !putsBack(change);

/** Whether the person must confirm the call. `wrote` tells which files its run has written itself. */
export function risky(name: string, args: UnknownRecord = {}, wrote?: (path: string) => boolean): boolean {
  if (isMcpTool(name)) {
    return mcpSource.current?.findMcpTool(name)?.asks ?? true;
  }
  if (namesOtherComputer(name, args)) return true;
  const { asks, pressed, changes, actionClass } = ownTool(name) ?? {};
  if (actionClass !== 'read' && reachOfFormulas(args).length > 0) return true;
  if (pressed && args.grants) return true;
  if (asks === 'changes') return changes?.(args).some((change) => asksForChange(change, wrote)) ?? true;
  if (asks !== undefined) return typeof asks === 'function' ? asks(args, wrote) : asks;
  return actOfStep(name, args) !== null;
}

/** Whether a call of a connected service's tool only looks. The run loop starts several of those at once. */
export function readsConnector(name: string, args: UnknownRecord): boolean {
  return isIntegrationTool(name) && (factsOf(name)?.looks?.(args) ?? isObservation(name));
}
