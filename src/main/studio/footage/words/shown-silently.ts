// Finds the pauses in which something is shown: the camera turns to it, or goes near, while nobody speaks.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { frameDifference } from '../../../../shared/media/frame-difference.ts';
import { logger } from '../../../core/log/logger.ts';
import { thumbnailsOf } from '../../media/frames/look-at-video.ts';
import { type FootageCache, pausesOf } from '../store/footage-cache.ts';
import { silentRuns } from './envelope.ts';
import type { Span } from './noises.ts';
import { LONG_PAUSE_MS } from './pause-at.ts';

const log = logger('footage');

/** A look takes a moment, and a recording with more long pauses shows nothing in most of them. */
const MOST_PAUSES = 20;
/** Before a pause, while somebody still speaks. */
const BEFORE_MS = 1000;
const WITHIN = [0.25, 0.5, 0.75];
/** Of 255, on average over the picture, and how many times as much as while somebody speaks. */
const [LEAST_CHANGE, TIMES_USUAL] = [10, 3];

const momentsOf = ([start, end]: Readonly<Span>) => [
  Math.max(0, start - BEFORE_MS),
  start,
  end,
  ...WITHIN.map((share) => start + share * (end - start)),
];

/**
 * Whether it looks otherwise within a pause than at both of its ends. Where it only differs from one of them, a new picture
 * has begun, in which somebody goes on to speak. After the last words nobody does.
 */
export function isShown(pictures: readonly (readonly number[])[], isLast: boolean): boolean {
  const [before = [], start = [], end = [], ...within] = pictures;
  const least = Math.max(LEAST_CHANGE, TIMES_USUAL * frameDifference(before, start));
  return within.some(
    (picture) => frameDifference(picture, start) > least && (isLast || frameDifference(picture, end) > least),
  );
}

/** None where the recording cannot be looked at. */
export async function shownSilently(cache: FootageCache): Promise<Span[]> {
  const pauses = silentRuns(pausesOf(cache), LONG_PAUSE_MS).slice(0, MOST_PAUSES);
  if (pauses.length === 0) return [];
  try {
    const pictures = await thumbnailsOf(cache.path, pauses.flatMap(momentsOf));
    const lastWord = cache.words.at(-1)?.s ?? 0;
    const each = pictures.length / pauses.length;
    return pauses.filter(([start], at) =>
      isShown(pictures.slice(at * each, (at + 1) * each), start > lastWord),
    );
  } catch (error) {
    log.warn(`pauses are cut without a look at them: ${errorMessage(error)}`);
    return [];
  }
}
