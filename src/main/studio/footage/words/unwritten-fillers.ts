// Recognisers mostly leave an "um" out. What is left of it is a short voice between two pauses, in which no word was
// heard.
import { type Envelope, eachRun, voicedMask } from './envelope.ts';
import type { FootageWord } from './align-words.ts';
import type { FoundCut } from './find-cuts.ts';
import type { Span } from './noises.ts';

/** How long people take for one. A laugh lasts longer. */
const [SHORTEST_MS, LONGEST_MS] = [200, 1000];
/** What parts it from everything else. The bursts of a laugh follow each other sooner. */
const PAUSE_MS = 200;
/** A shorter sound is a click, and no neighbour. */
const LEAST_SOUND_MS = 50;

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

/**
 * Short voices that stand alone, belong to no word, and have one after them: a recogniser also leaves out a last "Thank
 * you" of which it isn't sure. The words are in the order in which they are said.
 */
export function loneVoices(
  envelope: Envelope,
  words: readonly FootageWord[],
  noises: readonly Readonly<Span>[] = [],
): FoundCut[] {
  const { hopMs } = envelope;
  const sounds: FoundCut[] = [];
  eachRun(voicedMask(envelope), (isVoiced, from, end) => {
    if (isVoiced && (end - from) * hopMs >= LEAST_SOUND_MS)
      sounds.push({ startMs: from * hopMs, endMs: end * hopMs });
  });
  let next = 0;
  return sounds.filter(({ startMs, endMs }, at) => {
    while ((words[next]?.e ?? Infinity) <= startMs) next++;
    const isBeforeWord = (words[next]?.s ?? -Infinity) >= endMs;
    const length = endMs - startMs;
    const isAlone =
      startMs - (sounds[at - 1]?.endMs ?? -Infinity) >= PAUSE_MS &&
      (sounds[at + 1]?.startMs ?? Infinity) - endMs >= PAUSE_MS;
    const isNoise = noises.some(([from, to]) => from < endMs && to > startMs);
    return length >= SHORTEST_MS && length <= LONGEST_MS && isAlone && isBeforeWord && !isNoise;
  });
}
