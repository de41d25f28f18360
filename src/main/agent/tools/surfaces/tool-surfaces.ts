// Which surface a tool works on, and which lease that takes.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { ownTool } from '../registry.ts';
import { FOREGROUND } from '../sharing/leases.ts';
import { resourceLockFor } from '../sharing/resource-locks.ts';
import type { Surface } from './surface-choice.ts';

const NO_SCREEN_TOOLS = wordSet(`
  app.list files.list files.read files.search files.wait files.write history.search media.status memory.save
  memory.search memory.context note.write notes.save time.now wait`);

/** Whether it drives the app's own background browser. */
export function isBackgroundTool(name: string): boolean {
  return ownTool(name)?.lane === 'background-browser';
}

/** The lease of a background-browser tool: its page, or the opening of a new one. */
export function backgroundLockFor(name: string, args: UnknownRecord = {}): string | null {
  return isBackgroundTool(name) ? resourceLockFor(name, args) : null;
}

function surfaceOfTool(name: string, args: UnknownRecord = {}): { surface: Surface; lock: string | null } {
  if (isBackgroundTool(name)) return { surface: 'background-browser', lock: backgroundLockFor(name, args) };
  if (NO_SCREEN_TOOLS.has(name) || /^(?:api|integration)\./.test(name)) return { surface: 'api', lock: null };
  return { surface: 'foreground', lock: FOREGROUND };
}

/**
 * The fraction of the tools that works on each surface.
 * @public Nothing calls it yet
 */
export function surfaceShare(names: readonly string[]): Record<Surface, number> {
  const share = (surface: Surface) =>
    names.filter((name) => surfaceOfTool(name).surface === surface).length / (names.length || 1);
  return {
    api: share('api'),
    'background-browser': share('background-browser'),
    'focus-free': share('focus-free'),
    foreground: share('foreground'),
  };
}

export interface ForegroundChoice {
  /** The run's standing choice about the screen. */
  foreground?: 'approved' | 'ask';
  unattended?: boolean;
  /** Set for a run of a saved task. */
  taskId?: string | null;
}

/** Someone who has just asked for something expects the screen to be used; a saved task may start at any moment. */
export function foregroundPreApproved({ foreground, unattended = false, taskId }: ForegroundChoice): boolean {
  return foreground ? foreground === 'approved' : unattended || !taskId;
}
