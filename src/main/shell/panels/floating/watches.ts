// The two standing watches over the floating windows: keeping them on top, and fading them for a full-screen program.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { raiseOwnChrome } from './floating-window.ts';
import { endCinema, setCinemaActive } from './opacity.ts';

const log = logger('chrome');

const TOPMOST_INTERVAL_MS = 5000;
const CINEMA_INTERVAL_MS = 2000;

let topMostTimer: Timer | undefined;
let cinemaTimer: Timer | undefined;
let isBusy = () => false;

export function startTopMostWatch(): void {
  if (topMostTimer) return;
  topMostTimer = setInterval(raiseOwnChrome, TOPMOST_INTERVAL_MS).unref();
  log.info(`holding the floating windows on top, re-stated every ${TOPMOST_INTERVAL_MS / SECOND_MS}s`);
}

export function setCinemaBusyCheck(check: () => boolean): void {
  isBusy = check;
}

async function wantsCinema(isFullScreen: () => Promise<boolean>): Promise<boolean> {
  try {
    // Asked again afterwards, because a dictation may have begun while the desktop was being read.
    return !isBusy() && (await isFullScreen()) && !isBusy();
  } catch {
    return false;
  }
}

export function startCinemaWatch(isFullScreen: () => Promise<boolean>): void {
  async function check(): Promise<void> {
    const wanted = await wantsCinema(isFullScreen);
    if (!cinemaTimer || !setCinemaActive(wanted)) return;
    log.info(wanted ? 'something is full screen — fading out of the way' : 'back to full strength');
  }
  cinemaTimer ??= setInterval(() => void check(), CINEMA_INTERVAL_MS).unref();
}

export function stopChromeWatches(): void {
  clearInterval(topMostTimer);
  clearInterval(cinemaTimer);
  topMostTimer = undefined;
  cinemaTimer = undefined;
  endCinema();
}
