// Finds the "um"s that a recogniser leaves out: short voices between two words, with a pause beside them.
import { type Envelope, eachRun, voicedMask } from './envelope.ts';

const PAUSE_MS = 120;
/** A shorter one is a click, and in a longer one something is said. */
const [SHORTEST_MS, LONGEST_MS] = [150, 1000];

/** From the middle of the pause before each to the middle of the one after it. The words are in their order. */
export function unwrittenBetween(
  words: readonly { s: number; e: number }[],
  envelope: Envelope,
): { startMs: number; endMs: number }[] {
  const { hopMs } = envelope;
  const mask = voicedMask(envelope);
  return words.slice(1).flatMap(({ s }, at) => {
    const [from, end] = [Math.ceil((words[at]?.e ?? s) / hopMs), Math.floor(s / hopMs)];
    if (end <= from) return [];
    const voices: { from: number; end: number }[] = [];
    eachRun(mask.subarray(from, end), (isVoiced, first, after) => {
      if (isVoiced) voices.push({ from: from + first, end: from + after });
    });
    return voices.flatMap((voice, index) => {
      const [before, after] = [voices[index - 1]?.end ?? from, voices[index + 1]?.from ?? end];
      const length = (voice.end - voice.from) * hopMs;
      const pause = Math.max(voice.from - before, after - voice.end) * hopMs;
      if (length < SHORTEST_MS || length > LONGEST_MS || pause < PAUSE_MS) return [];
      return [{ startMs: ((before + voice.from) / 2) * hopMs, endMs: ((voice.end + after) / 2) * hopMs }];
    });
  });
}
