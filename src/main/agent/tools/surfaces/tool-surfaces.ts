// Which tools drive the background browser, and which lease that takes.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { ownTool } from '../registry.ts';
import { resourceLockFor } from '../sharing/resource-locks.ts';

/** Whether it drives the app's own background browser. */
export function isBackgroundTool(name: string): boolean {
  return ownTool(name)?.lane === 'background-browser';
}

/** The lease of a background-browser tool: its page, or the opening of a new one. */
export function backgroundLockFor(name: string, args: UnknownRecord = {}): string | null {
  return isBackgroundTool(name) ? resourceLockFor(name, args) : null;
}
