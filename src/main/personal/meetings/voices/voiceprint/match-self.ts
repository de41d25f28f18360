// Which of the voices on the microphone is the user's own.
import { cosine } from '../clustering/vectors.ts';
import type { ClusteredVoice } from '../records.ts';

/** From here on it is the user. */
const SELF_MATCH = 0.45;
/** From here on it is taken for the user. */
const SELF_MAYBE = 0.36;
const MAYBE_CONFIDENCE = 0.7;

export interface SelfMatch {
  /** The id of the user's voice. */
  voice: string | null;
  /** Of the most alike voice, whether it is the user's or not. */
  similarity: number;
  confidence: number;
  /** The most alike first. */
  scores: { voice: string; similarity: number }[];
}

export function matchSelf(voices: readonly ClusteredVoice[], voiceprint: Float32Array): SelfMatch {
  const scores = voices
    .map(({ id, centroid }) => ({ voice: id, similarity: cosine(centroid, voiceprint) }))
    .sort((one, other) => other.similarity - one.similarity);
  const { voice = null, similarity = 0 } = scores[0] ?? {};
  const maybe = similarity >= SELF_MAYBE ? MAYBE_CONFIDENCE : 0;
  const confidence = similarity >= SELF_MATCH ? 1 : maybe;
  return { voice: confidence > 0 ? voice : null, similarity, confidence, scores };
}
