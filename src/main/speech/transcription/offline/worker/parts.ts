// Parts a long recording, of which Whisper hears 30 s at once. Overlapping windows would give what is said where they meet
// twice, or not at all.
import { longestPause } from '../../../../../shared/audio/longest-pause.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../../shared/transcription/local-models.ts';

/** With the moment of silence before it. */
const LONGEST_PART = 29.9 * LOCAL_SAMPLE_RATE;
/** In less, it has too little to go by. */
const LEAST_PART = 5 * LOCAL_SAMPLE_RATE;
const PAUSE_SEARCH_MS = 10_000;

/** Each but the last ends in a pause. */
export function partsOf(pcm: Float32Array): Float32Array[] {
  const parts: Float32Array[] = [];
  let rest = pcm;
  while (rest.length > LONGEST_PART) {
    const most = Math.min(LONGEST_PART, rest.length - LEAST_PART);
    const { middle } = longestPause(rest.subarray(0, most), PAUSE_SEARCH_MS);
    parts.push(rest.subarray(0, middle));
    rest = rest.subarray(middle);
  }
  return [...parts, rest];
}
