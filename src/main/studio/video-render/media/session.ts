// The session of the hidden pages that draw and measure media.
import { platform } from '../../../../platform/current.ts';
import type { Studio } from '../../../../platform/studio.ts';
import { answerMedia } from './answer.ts';

const served = new WeakSet<Studio>();

/** Whoever opens a window of the studio does it through this, so that the window can read what is granted to it. */
export function videoSession(): Studio {
  const { studio } = platform();
  if (!served.has(studio)) studio.serveMedia(answerMedia);
  served.add(studio);
  return studio;
}

/** Must run before the program is ready. */
export function registerVideoMediaScheme(): void {
  platform().studio.registerMediaScheme?.();
}
