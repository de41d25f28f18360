// Listens to the clips of a planned video, so that its plan knows what is said, and looks for the faces in them.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { Slot } from '../../../../shared/basics/slot.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { logger } from '../../../core/log/logger.ts';
import { clipFace, clipWords } from '../slots.ts';

const log = logger('video');

/** Of all clips together. Long recordings would take longer to hear than all the rest. */
const LONGEST_SEC = 180;

/** The shortest clips, as many as there is time for. */
function shortClips(assets: readonly VideoAsset[]): Set<VideoAsset> {
  const clips = assets.filter(({ kind }) => kind === 'video');
  const lengthOf = ({ durationSec = Infinity }: VideoAsset) => durationSec;
  let seconds = 0;
  return new Set(
    clips
      .toSorted((one, other) => lengthOf(one) - lengthOf(other))
      .filter((clip) => (seconds += lengthOf(clip)) <= LONGEST_SEC),
  );
}

/** A clip of which that cannot be found out is shown without it. */
async function withFound<Found>(
  assets: readonly VideoAsset[],
  { current: find }: Slot<(path: string, signal?: AbortSignal) => Promise<Found>>,
  add: (found: Found) => Partial<VideoAsset>,
  signal?: AbortSignal,
): Promise<VideoAsset[]> {
  const known = shortClips(assets);
  return Promise.all(
    assets.map(async (asset) => {
      if (!find || !known.has(asset)) return asset;
      try {
        return { ...asset, ...add(await find(asset.path, signal)) };
      } catch (error) {
        log.info(`a clip is not known better: ${errorMessage(error)}`);
        return asset;
      }
    }),
  );
}

export const hearClips = (assets: readonly VideoAsset[], signal?: AbortSignal) =>
  withFound(assets, clipWords, (words) => ({ words }), signal);

/** Captions keep off these faces, and no one is cut off. */
export const findFaces = (assets: readonly VideoAsset[], signal?: AbortSignal) =>
  withFound(assets, clipFace, (found) => found ?? {}, signal);
