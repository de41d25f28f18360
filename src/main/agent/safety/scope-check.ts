// Holds a named agent's steps to its limits: its folders, its connected apps, the browser.
import { isMcpTool, mcpParts } from '../../../shared/agent/safety/mcp-reach.ts';
import type { AgentScopes } from '../../../shared/agent/safety/scopes.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { placeOutside } from './places.ts';

/** Why the step is outside the limits, or null. `folderPaths` are where the agent's folders lie. */
export function scopeRefusal(
  scopes: AgentScopes,
  folderPaths: readonly string[],
  tool: string,
  args: UnknownRecord = {},
): string | null {
  const withheld = withheldFrom(scopes, tool);
  if (withheld) return `${tool}: this agent may not ${withheld}.`;

  const outside = scopes.files ? undefined : placeOutside(folderPaths, tool, args);
  if (outside === undefined) return null;
  const names = scopes.folders.length > 0 ? ` (${scopes.folders.join(', ')})` : '';
  return `${tool}: "${outside}" is outside this agent's folders${names}.`;
}

/** What the tool would do that the agent has no leave for, whatever the call. */
function withheldFrom({ apps, browser, files }: AgentScopes, tool: string): string | null {
  const using = (app: string) => (apps.includes(app) ? null : `use ${app}`);
  if (isMcpTool(tool)) return using(mcpParts(tool).server.toLowerCase());
  const { app = 'none', loosens, reachesAnyFile } = factsOf(tool) ?? {};
  if (loosens) return 'change settings';
  if (reachesAnyFile && !files) return 'run commands, which could open any file';
  if (app === 'none') return null;
  if (app === 'browser') return browser ? null : 'use the browser';
  return using(app);
}
