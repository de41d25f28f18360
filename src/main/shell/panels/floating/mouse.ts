// Whether a floating window takes the mouse, and letting the agent's clicks through those that do.
import type { AppWindow } from '../../../../platform/windows.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { containsPoint, type Point } from '../../../../shared/geometry/rect.ts';
import { logger } from '../../../core/log/logger.ts';
import { forEachWindow, ownFloatingWindows } from './floating-window.ts';

const PASS_THROUGH_MAX_MS = 4000;
const TAKES_THE_MOUSE = { ignore: false, forward: false };

const desired = new WeakMap<AppWindow, typeof TAKES_THE_MOUSE>();
const passedThrough = new Set<AppWindow>();
let watchdog: Timer | undefined;

function applyDesired(target: AppWindow): void {
  const { ignore, forward } = desired.get(target) ?? TAKES_THE_MOUSE;
  target.setClickThrough(ignore, forward);
}

/** With `ignore` clicks fall through; with `forward` as well, the page still sees the pointer move. */
export function setChromeMouse(target: AppWindow | undefined, ignore: boolean, forward = false): void {
  if (!target) return;
  desired.set(target, { ignore, forward });
  if (!passedThrough.has(target)) applyDesired(target);
}

function restore(targets: AppWindow[]): void {
  for (const target of targets) passedThrough.delete(target);
  forEachWindow(targets, applyDesired);
  if (passedThrough.size === 0) clearTimeout(watchdog);
}

export function restoreAllChrome(): void {
  restore([...passedThrough]);
}

/** Lets clicks through the windows at `point`, or through all. The answer undoes it, and acts once. */
export function passThroughOwnChrome(point?: Point): () => void {
  const changed: AppWindow[] = [];
  forEachWindow(ownFloatingWindows(), (target) => {
    if (desired.get(target)?.ignore || (point && !containsPoint(target.bounds(), point))) return;
    target.setClickThrough(true, true);
    passedThrough.add(target);
    changed.push(target);
  });
  if (changed.length > 0) {
    clearTimeout(watchdog);
    watchdog = setTimeout(() => {
      logger('selfwindows').warn('a pass-through was never restored — putting the mouse back');
      restoreAllChrome();
    }, PASS_THROUGH_MAX_MS).unref();
  }
  return () => restore(changed.splice(0));
}

/** Sends one of the agent's inputs, which must never land on a window of ours that lies at one of its points. */
export async function throughOwnChrome<T>(
  points: readonly (Point | undefined)[],
  send: () => Promise<T>,
): Promise<T> {
  const restores = points.map(passThroughOwnChrome);
  try {
    return await send();
  } finally {
    for (const undo of restores) undo();
  }
}
