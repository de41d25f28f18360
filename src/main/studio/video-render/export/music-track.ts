// Music that was chosen for a video, as the export plays it.
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { ExportTrack } from './request.ts';

/**
 * The moment that the sound library suggests for the fade is left out: the music would be over seconds before the
 * picture. Without one it fades where the video ends.
 */
export function musicTrack(music: FootageMusic, span?: { startMs: number; endMs: number }): ExportTrack {
  const { path, gainDb, duck, startSec = 0, credit } = music;
  return {
    path,
    kind: 'music',
    at: (span?.startMs ?? 0) / 1000,
    ...(span && { until: span.endMs / 1000 }),
    gainDb,
    ...(!duck && { duck }),
    ...(startSec > 0 && { offsetSec: startSec }),
    ...(credit && { attribution: credit }),
  };
}
