// Parts a recording of which Whisper cannot hear all at once. Overlapping windows would give what is said where they meet
// twice, or not at all.
import { longestPause } from '../../../../../shared/audio/longest-pause.ts';
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../../shared/transcription/local-models.ts';

/** Whisper hears 30 s, with the moment of silence before them. */
const LONGEST_PART = 29.9 * LOCAL_SAMPLE_RATE;
/** In less, it has too little to go by. */
const LEAST_PART = 5 * LOCAL_SAMPLE_RATE;
/** The share of a part in which its end is looked for. */
const PAUSE_SEARCH = 1 / 3;

/** Each but the last ends in a pause. */
export function partsOf(pcm: Float32Array, longest = LONGEST_PART): Float32Array[] {
  const parts: Float32Array[] = [];
  let rest = pcm;
  while (rest.length > longest) {
    const most = Math.min(longest, rest.length - LEAST_PART);
    const searchMs = (PAUSE_SEARCH * most * SECOND_MS) / LOCAL_SAMPLE_RATE;
    const { middle } = longestPause(rest.subarray(0, most), searchMs);
    parts.push(rest.subarray(0, middle));
    rest = rest.subarray(middle);
  }
  return [...parts, rest];
}

/** As it is, when it is too short. */
export function halvesOf(pcm: Float32Array): Float32Array[] {
  return pcm.length < 2 * LEAST_PART ? [pcm] : partsOf(pcm, (pcm.length * 2) / 3);
}
