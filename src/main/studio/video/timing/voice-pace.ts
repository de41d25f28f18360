// How fast a voice reads, so that a video comes to the length that was asked for.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { VoiceClip } from '../../../../shared/video/timeline.ts';
import { fitTimeline, timelineSeconds } from './fit-timeline.ts';

/** Within these, a voice sounds as it usually does. */
const [SLOWEST, FASTEST] = [0.9, 1.15];
/** No line is recorded anew for less. */
const NEAR_SEC = 0.7;
const SAME_PACE = 0.02;

/** The pace for its lines, which were recorded at `pace`: 1 is the voice's own. */
export function paceToFit(
  storyboard: Storyboard,
  voClips: ReadonlyMap<string, VoiceClip>,
  pace: number,
): number {
  const { meta } = storyboard;
  const spoken = sum([...voClips.values()].map(({ durSec }) => durSec));
  // Who says how fast it is to be read has said how long that takes.
  if (!meta.length_asked || meta.voice?.speed || spoken === 0) return pace;
  const unfitted = { ...storyboard, meta: { ...meta, length_asked: false } };
  const missing = meta.target_sec - timelineSeconds(fitTimeline(unfitted, { projectId: '', voClips }));
  if (Math.abs(missing) < NEAR_SEC) return pace;
  const wanted = clamp((pace * spoken) / Math.max(spoken + missing, Number.EPSILON), SLOWEST, FASTEST);
  return Math.abs(wanted - pace) < SAME_PACE ? pace : wanted;
}
