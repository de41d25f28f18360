// Music that was chosen for a video, as the export plays it.
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { ExportTrack } from './request.ts';

export function musicTrack(music: FootageMusic): ExportTrack {
  const { path, gainDb, duck, startSec = 0, fadeOutAtSec = 0, credit } = music;
  return {
    path,
    kind: 'music',
    at: 0,
    gainDb,
    ...(!duck && { duck }),
    ...(startSec > 0 && { offsetSec: startSec }),
    ...(fadeOutAtSec > 0 && { fadeOutAtSec }),
    ...(credit && { attribution: credit }),
  };
}
