// Listens to the clips of a planned video, so that its plan and those who watch without sound know what is said.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { logger } from '../../../core/log/logger.ts';
import { clipWords } from '../slots.ts';

const log = logger('video');

/** A planned video shows seconds of a clip. A long recording would take longer to hear than all the rest. */
const LONGEST_SEC = 180;
/** More clips are put together to be watched. */
const MOST_HEARD = 4;

/** A clip that cannot be heard is shown without its words. */
export async function hearClips(assets: readonly VideoAsset[], signal?: AbortSignal): Promise<VideoAsset[]> {
  const { current: hear } = clipWords;
  if (assets.filter(({ kind }) => kind === 'video').length > MOST_HEARD) return [...assets];
  return Promise.all(
    assets.map(async (asset) => {
      const { kind, path, durationSec = Infinity } = asset;
      if (!hear || kind !== 'video' || durationSec > LONGEST_SEC) return asset;
      try {
        return { ...asset, words: await hear(path, signal) };
      } catch (error) {
        log.info(`a clip is shown without its words: ${errorMessage(error)}`);
        return asset;
      }
    }),
  );
}
