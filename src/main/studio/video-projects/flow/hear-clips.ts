// Listens to the clips of a planned video, so that its plan and those who watch without sound know what is said.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { logger } from '../../../core/log/logger.ts';
import { clipWords } from '../slots.ts';

const log = logger('video');

/** Of all clips together. Long recordings would take longer to hear than all the rest. */
const LONGEST_SEC = 180;

/** The shortest clips, as many as there is time for. */
function clipsToHear(assets: readonly VideoAsset[]): Set<VideoAsset> {
  const clips = assets.filter(({ kind }) => kind === 'video');
  const lengthOf = ({ durationSec = Infinity }: VideoAsset) => durationSec;
  let seconds = 0;
  return new Set(
    clips
      .toSorted((one, other) => lengthOf(one) - lengthOf(other))
      .filter((clip) => (seconds += lengthOf(clip)) <= LONGEST_SEC),
  );
}

/** A clip that cannot be heard is shown without its words. */
export async function hearClips(assets: readonly VideoAsset[], signal?: AbortSignal): Promise<VideoAsset[]> {
  const { current: hear } = clipWords;
  const heard = clipsToHear(assets);
  return Promise.all(
    assets.map(async (asset) => {
      if (!hear || !heard.has(asset)) return asset;
      try {
        return { ...asset, words: await hear(asset.path, signal) };
      } catch (error) {
        log.info(`a clip is shown without its words: ${errorMessage(error)}`);
        return asset;
      }
    }),
  );
}
