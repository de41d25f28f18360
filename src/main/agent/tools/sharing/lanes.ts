// Routes a step to its lane, which says what it needs of the person's screen, and names the lock that it must hold.
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { ownTool } from '../registry.ts';
import { backgroundLockFor, isBackgroundTool } from '../surfaces/tool-surfaces.ts';
import { FOREGROUND } from './leases.ts';
import { resourceLockFor } from './resource-locks.ts';

export type Lane = 'browser' | 'foreground' | 'present' | 'screen-read' | 'resource' | 'quiet';

export interface ToolRoute {
  lane: Lane;
  lock: string | null;
}

export interface RouteContext {
  background: boolean;
  /** The connected extension can work behind the person's tab. */
  extensionBackground: boolean;
  needsMachine: boolean;
  boundTab?: number | null;
}

const ON_THE_MACHINE: ToolRoute = { lane: 'foreground', lock: FOREGROUND };

export function laneIsBackground(lane: Lane): boolean {
  return lane !== 'foreground' && lane !== 'present';
}

export function extensionHonoursBackground(
  extension: { caps?: readonly string[] } | null | undefined,
): boolean {
  return extension?.caps?.includes('background') ?? false;
}

export function routeToolCall(tool: string, args: UnknownRecord, context: RouteContext): ToolRoute {
  if (isBackgroundTool(tool)) return { lane: 'browser', lock: backgroundLockFor(tool, args) };
  const needs = ownTool(tool)?.lane;

  if (context.background && (needs === 'browser' || needs === 'quiet-browser')) {
    if (needs === 'browser' && !context.extensionBackground) return ON_THE_MACHINE;
    const tab = toText(args.tabId ?? args.tab ?? context.boundTab);
    return { lane: 'browser', lock: tab ? `chrome:tab:${tab}` : null };
  }
  if (context.needsMachine) {
    if (!context.background) return ON_THE_MACHINE;
    if (needs === 'screen-read') return { lane: 'screen-read', lock: null };
    if (needs === 'present') return { lane: 'present', lock: FOREGROUND };
    if (needs !== 'no-screen-in-background') return ON_THE_MACHINE;
  }
  const lock = resourceLockFor(tool, args);
  return { lane: lock ? 'resource' : 'quiet', lock };
}
