// Recognisers mostly leave an "um" out. What is left of it is a short voice between two pauses, in which no word was
// heard: it hums, while a knock, a breath or a bird does not.
import { type Envelope, eachRun, voicedMask } from './envelope.ts';
import type { FootageWord } from './align-words.ts';
import type { FoundCut } from './find-cuts.ts';

/** How long people take for one. A laugh lasts longer. */
const [SHORTEST_MS, LONGEST_MS] = [200, 1000];
/** What parts it from everything else. The bursts of a laugh follow each other sooner. */
const PAUSE_MS = 200;
/** A shorter sound is a click, and no neighbour. */
const LEAST_SOUND_MS = 50;
/** In samples a second, and the pitch of a voice in hertz. */
const RATE = 16_000;
const [DEEPEST_HZ, HIGHEST_HZ] = [70, 300];
const FRAME = 640;
const STEP = 320;
/** How much alike two waves of a voice are. */
const ALIKE = 0.8;
const HUMMED_SHARE = 0.5;
/** An open or a hummed vowel changes its sign no more often, which a whistle does. */
const MOST_CROSSINGS_HZ = 1400;

/** In place of a word's number in the transcript. */
const UNWRITTEN = -1;
export const isUnwritten = ({ i }: Pick<FootageWord, 'i'>) => i === UNWRITTEN;

export const unwrittenFiller = ({ startMs: s, endMs: e }: FoundCut): FootageWord => ({
  i: UNWRITTEN,
  w: 'um',
  s,
  e,
  seg: UNWRITTEN,
  filler: true,
});

/** Short sounds that stand alone, and belong to no word. The words are in the order in which they are said. */
export function loneSounds(envelope: Envelope, words: readonly FootageWord[]): FoundCut[] {
  const { hopMs } = envelope;
  const sounds: FoundCut[] = [];
  eachRun(voicedMask(envelope), (isVoiced, from, end) => {
    if (isVoiced && (end - from) * hopMs >= LEAST_SOUND_MS)
      sounds.push({ startMs: from * hopMs, endMs: end * hopMs });
  });
  let next = 0;
  return sounds.filter(({ startMs, endMs }, at) => {
    while ((words[next]?.e ?? Infinity) <= startMs) next++;
    const isWord = (words[next]?.s ?? Infinity) < endMs;
    const length = endMs - startMs;
    const isAlone =
      startMs - (sounds[at - 1]?.endMs ?? -Infinity) >= PAUSE_MS &&
      (sounds[at + 1]?.startMs ?? Infinity) - endMs >= PAUSE_MS;
    return length >= SHORTEST_MS && length <= LONGEST_MS && isAlone && !isWord;
  });
}

/** Whether a frame repeats itself as often as a voice does. */
function isVoice(frame: Float32Array, following: Float32Array): boolean {
  for (let lag = Math.floor(RATE / HIGHEST_HZ); lag <= RATE / DEEPEST_HZ; lag++) {
    let [both, own, later] = [0, 0, 0];
    for (const [at, sample] of frame.entries()) {
      const next = following[at + lag] ?? 0;
      both += sample * next;
      own += sample * sample;
      later += next * next;
    }
    if (both > ALIKE * Math.sqrt(own * later)) return true;
  }
  return false;
}

function crossingsHz(frame: Float32Array): number {
  const changes = frame.filter((sample, at) => at > 0 && sample > 0 !== (frame[at - 1] ?? 0) > 0);
  return ((changes.length / 2) * RATE) / frame.length;
}

/** `samples` are at 16,000 a second. */
export function isHummed(samples: Float32Array): boolean {
  let [frames, hummed] = [0, 0];
  for (let from = 0; from + 2 * FRAME <= samples.length; from += STEP) {
    const frame = samples.subarray(from, from + FRAME);
    frames++;
    if (crossingsHz(frame) <= MOST_CROSSINGS_HZ && isVoice(frame, samples.subarray(from))) hummed++;
  }
  return frames > 0 && hummed >= HUMMED_SHARE * frames;
}
