// What the drawing and the encoding pages have in common: loading, losing and closing them.
import type { AppWindow, VideoRole } from '../../../../platform/windows.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sleep, within } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';

const ATTEMPTS = 3;
const PAUSE_MS = 250;
const CLOSE_LIMIT_MS = 3000;

const log = logger('video');

export function isDebugging(): boolean {
  return process.env.DORVANE_VIDEO_DEBUG === '1';
}

/** Copies the page's console into the log while the developer asks for it. */
export function followConsole(window: AppWindow, label: 'paint' | 'encoder'): void {
  if (isDebugging()) window.on('console', (_level, message) => logger(`video ${label}`).info(message));
}

/** Rejects when the page crashes, or its window goes. */
export function lossOf(window: AppWindow, message: string): Promise<never> {
  const { promise, reject } = Promise.withResolvers<never>();
  const lose = () => reject(new Error(message));
  window.on('crashed', lose);
  window.on('closed', lose);
  promise.catch(() => {});
  return promise;
}

function loadOnce(window: AppWindow, role: VideoRole): Promise<void> {
  return new Promise((resolve, reject) => {
    const stops = [
      window.on('loaded', () => settle(resolve)),
      window.on('load-failed', (reason) => settle(() => reject(new Error(reason)))),
      window.on('crashed', (reason) => settle(() => reject(new Error(`the page ${reason}`)))),
      window.on('closed', () => settle(() => reject(new Error('the window was closed')))),
    ];
    function settle(outcome: () => void): void {
      for (const stop of stops) stop();
      outcome();
    }
    window.load({ video: role });
  });
}

export async function loadVideoPage(window: AppWindow, role: VideoRole): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await loadOnce(window, role);
    } catch (error) {
      if (attempt === ATTEMPTS || window.isClosed()) throw error;
      log.warn(`the ${role} page did not load: ${errorMessage(error)}`);
      await sleep(PAUSE_MS);
    }
  }
}

/** Resolves when all have gone. */
export async function closeAll(windows: readonly AppWindow[]): Promise<void> {
  const closeOne = async (window: AppWindow) => {
    if (window.isClosed()) return;
    const closed = new Promise<void>((resolve) => window.on('closed', resolve));
    window.close();
    await within(CLOSE_LIMIT_MS, closed, undefined);
  };
  await Promise.all(windows.map(closeOne));
}
