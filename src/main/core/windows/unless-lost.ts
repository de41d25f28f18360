// What is asked of a page is never answered once its window is gone.
import type { AppWindow } from '../../../platform/windows.ts';

/** What `work` gives. Rejects as soon as the window crashes, closes or fails to load. */
export function unlessLost<Result>(window: AppWindow, work: Promise<Result>): Promise<Result> {
  const lost = Promise.withResolvers<never>();
  const giveUp = (...[reason = 'its window closed']: (string | undefined)[]) =>
    lost.reject(new Error(reason));
  const watches = (['closed', 'crashed', 'load-failed'] as const).map((event) => window.on(event, giveUp));
  return Promise.race([work, lost.promise]).finally(() => watches.forEach((stopWatching) => stopWatching()));
}
