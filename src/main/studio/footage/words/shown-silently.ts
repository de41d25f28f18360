// Finds the pauses in which something is shown: the camera turns to it, or goes near, while nobody speaks.
import { percentile } from '../../../../shared/audio/statistics.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { logger } from '../../../core/log/logger.ts';
import { skimMotion } from '../../media/frames/look-at-video.ts';
import { type FootageCache, pausesOf } from '../store/footage-cache.ts';
import { silentRuns } from './envelope.ts';
import type { Span } from './noises.ts';
import { LONG_PAUSE_MS } from './pause-at.ts';

const log = logger('footage');

const [LEAST_LOOKS, MOST_LOOKS] = [8, 120];
/** Of 255, on average over the picture, and how many times as much as at other moments. */
const [LEAST_CHANGE, TIMES_USUAL] = [10, 5];

interface Motion {
  times: readonly number[];
  /** How much each of them differs from the one before. */
  motion: readonly number[];
}

export function shownIn(pauses: readonly Readonly<Span>[], { times, motion }: Motion): Span[] {
  const usual = percentile(
    motion.toSorted((one, other) => one - other),
    0.5,
  );
  const changes = times.filter((_, at) => (motion[at] ?? 0) > Math.max(LEAST_CHANGE, TIMES_USUAL * usual));
  return pauses.flatMap(([start, end]): Span[] =>
    changes.some((ms) => ms > start && ms < end) ? [[start, end]] : [],
  );
}

/** None where the recording cannot be looked at. */
export async function shownSilently(cache: FootageCache): Promise<Span[]> {
  const pauses = silentRuns(pausesOf(cache), LONG_PAUSE_MS);
  if (pauses.length === 0) return [];
  try {
    const looks = clamp(Math.round(cache.durationMs / 1000), LEAST_LOOKS, MOST_LOOKS);
    return shownIn(pauses, await skimMotion(cache.path, looks));
  } catch (error) {
    log.warn(`pauses are cut without a look at them: ${errorMessage(error)}`);
    return [];
  }
}
