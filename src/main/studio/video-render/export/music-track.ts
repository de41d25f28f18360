// Music that was chosen for a video, as the export plays it.
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { ExportTrack } from './request.ts';

/** Without a span, it lasts as long as the video. */
export function musicTrack(music: FootageMusic, span?: { startMs: number; endMs: number }): ExportTrack {
  const { path, gainDb, duck, startSec = 0, credit } = music;
  return {
    path,
    at: (span?.startMs ?? 0) / 1000,
    ...(span && { until: span.endMs / 1000 }),
    gainDb,
    ...(!duck && { duck }),
    ...(startSec > 0 && { offsetSec: startSec }),
    ...(credit && { attribution: credit }),
  };
}
