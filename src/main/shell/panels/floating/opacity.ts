// How strongly the floating windows show: fading in, stepping back from a full-screen program (cinema mode), and
// vanishing for a screenshot. A window at opacity 0 is out of a screenshot's way, and is left alone.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { forEachWindow, ownFloatingWindows } from './floating-window.ts';

const FADE_IN_MS = 140;
const FADE_STEP_MS = 16;
const CINEMA_OPACITY = 0.55;
/** The wait between `hideOwnChrome` and capturing the screen. */
export const SETTLE_MS = 70;

const opacities = new WeakMap<AppWindow, number>();
const fades = new WeakMap<AppWindow, Timer>();
const hovered = new WeakSet<AppWindow>();
let cinemaActive = false;

export function opacityOf(target: AppWindow): number {
  return opacities.get(target) ?? 1;
}

export function setOpacity(target: AppWindow, opacity: number): void {
  target.setOpacity(opacity);
  opacities.set(target, opacity);
}

function endFade(target: AppWindow): void {
  clearInterval(fades.get(target));
  fades.delete(target);
}

/** A window at full strength stays so; one that was left fainter fades in from nothing. */
export function fadeInWindow(target: AppWindow | undefined): void {
  if (!target?.isVisible() || opacityOf(target) === 1 || fades.has(target)) return;
  if (platform().screen.prefersReducedMotion?.()) return setOpacity(target, 1);
  const startedAt = Date.now();
  const step = () => {
    const opacity = Math.min(1, (Date.now() - startedAt) / FADE_IN_MS);
    try {
      setOpacity(target, opacity);
      if (opacity === 1 || target.isClosed()) endFade(target);
    } catch {
      endFade(target);
    }
  };
  fades.set(target, setInterval(step, FADE_STEP_MS));
  step();
}

/** Shows a hidden window without taking the focus. */
export function revealInactive(target: AppWindow): void {
  if (target.isVisible()) return;
  target.show();
  fadeInWindow(target);
}

function followCinema(target: AppWindow): void {
  if (opacityOf(target) > 0) setOpacity(target, cinemaActive && !hovered.has(target) ? CINEMA_OPACITY : 1);
}

/** False when it was so already. */
export function setCinemaActive(active: boolean): boolean {
  if (active === cinemaActive) return false;
  cinemaActive = active;
  forEachWindow(ownFloatingWindows(), followCinema);
  return true;
}

/** For whatever must be seen now. The watch steps back again once nothing is busy. */
export function endCinema(): void {
  setCinemaActive(false);
}

export function setChromeHovered(target: AppWindow | undefined, isHovered: boolean): void {
  if (!target) return;
  if (isHovered) hovered.add(target);
  else hovered.delete(target);
  if (cinemaActive) followCinema(target);
}

/** Makes the floating windows invisible. The answer brings them back, and acts once. */
export function hideOwnChrome(): () => void {
  const remembered = new Map<AppWindow, number>();
  forEachWindow(ownFloatingWindows(), (target) => {
    // A fade left running would bring the window back into the picture.
    const opacity = fades.has(target) ? 1 : opacityOf(target);
    if (opacity === 0) return;
    endFade(target);
    remembered.set(target, opacity);
    setOpacity(target, 0);
  });
  return () => {
    forEachWindow(remembered.keys(), (target) => setOpacity(target, remembered.get(target) ?? 1));
    remembered.clear();
  };
}
