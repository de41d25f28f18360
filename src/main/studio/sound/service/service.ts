// What the sound tools ask of the library for an edit.
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { logger } from '../../../core/log/logger.ts';
import type { MusicLimits } from '../../video-projects/slots.ts';
import { entriesWithin } from '../library/library.ts';
import { MAX_ANALYSE_SEC } from '../measuring/measure-file.ts';
import { motionPeaks, probeMotion } from '../measuring/motion.ts';
import { rankMusic } from '../music/rank-music.ts';
import { contextFromTimeline, type MusicPick } from '../music/score-track.ts';
import type { MusicBrief } from '../music/words-brief.ts';
import { type Cue, spot } from '../spotting/spot.ts';
import { peaksInEdit, playedSeconds, type SoundTimeline } from '../spotting/timeline.ts';
import { tasteBoost } from '../taste/boost.ts';

const log = logger('sound');

/** Where the picture of an edit moves suddenly. Without it, only its movement goes unnoticed. */
async function withMotion(timeline: SoundTimeline, edl: EDL, signal?: AbortSignal): Promise<SoundTimeline> {
  const [source] = edl.sources;
  if (!source) return timeline;
  try {
    const seconds = Math.min(MAX_ANALYSE_SEC, playedSeconds(edl));
    const samples = await probeMotion(source.path, seconds, signal);
    return { ...timeline, motion: peaksInEdit(edl, motionPeaks(samples)) };
  } catch (error) {
    signal?.throwIfAborted();
    log.warn(`motion read failed: ${errorMessage(error)}`);
    return timeline;
  }
}

/** `lookAt` is the edit whose picture is examined too. */
export async function spotTimeline(
  timeline: SoundTimeline,
  { lookAt, signal, mayRead }: MusicLimits & { lookAt?: EDL } = {},
): Promise<Cue[]> {
  const seen = lookAt ? await withMotion(timeline, lookAt, signal) : timeline;
  return spot(seen, await entriesWithin(mayRead), { taste: tasteBoost });
}

export async function musicFor(
  timeline: SoundTimeline,
  brief: MusicBrief,
  { limit = 6, mayRead }: MusicLimits & { limit?: number } = {},
): Promise<MusicPick[]> {
  const entries = await entriesWithin(mayRead);
  return rankMusic(entries, contextFromTimeline(timeline, brief), { taste: tasteBoost, limit });
}
