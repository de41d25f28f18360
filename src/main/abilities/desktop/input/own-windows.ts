// The agent works on other programs, and never on the windows in which the user decides what it may do.
import { basename } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { containsPoint, type Point } from '../../../../shared/geometry/rect.ts';
import { getPointerTarget } from '../../../core/win32/controls.ts';
import { ownFloatingWindows } from '../../../shell/panels/floating/floating-window.ts';
import { bareProcess } from '../apps/names.ts';
import { physicalToDip } from '../pointer/coordinates.ts';

export const OWN_WINDOW =
  "this is one of Dorvane's own windows, which the agent never presses or types into. Use dorvane.open, dorvane.settings or dorvane.lists, or have the user do it.";

export function isOwnProcess(name: string): boolean {
  return bareProcess(name) === bareProcess(basename(process.execPath));
}

/** Clicks fall through the floating windows, so only the others count. */
export async function isOwnWindowAt(point: Point): Promise<boolean> {
  const floating = ownFloatingWindows();
  const at = physicalToDip(point);
  const there = platform()
    .windows.all()
    .filter((own) => own.isVisible() && !floating.includes(own) && containsPoint(own.bounds(), at));
  if (there.length === 0) return false;
  // Another window may lie above ours.
  const under = await getPointerTarget(point).catch(() => null);
  if (under?.process) return isOwnProcess(under.process);
  const covered = await Promise.all(there.map(async (own) => (await own.isCoveredAt?.(at)) ?? false));
  return covered.includes(false);
}
