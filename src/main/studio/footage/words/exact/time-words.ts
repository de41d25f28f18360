// Finds where each word of a sentence begins and ends. Mostly nothing parts two words, so espeak-ng says the sentence
// once more. It knows when it says what, and both sounds are laid over each other.
import { resample } from '../../../../../shared/audio/resample.ts';
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import {
  FBANK_BINS,
  fbank,
  type FbankFeatures,
} from '../../../../personal/meetings/voices/analysis/fbank.ts';
import { utter, type Utterance } from '../../../../speech/synthesis/worker/espeak.ts';
import { matchSounds } from './match-sounds.ts';

export const SPEECH_RATE = 16_000;
const FRAME_MS = 10;
/** From the start of a frame to its middle. */
const MIDDLE_MS = 12.5;
/** The longest dip within a word. */
const DIP_FRAMES = 10;
/** How far from where it is expected two words may be parted by a pause. */
const REACH_FRAMES = 15;
/** How far a frame of espeak-ng's voice may lie under the loudest ones, in natural logarithms. */
const QUIETER = 9;
const LOUDEST_SHARE = 0.1;
const MARGIN_MS = 50;

export interface SpokenWords {
  /** At `SPEECH_RATE`. */
  samples: Float32Array;
  /** A 1 for each 10 ms in which someone speaks. */
  voiced: Uint8Array;
  words: readonly string[];
  /** Of espeak-ng. */
  voice: string;
}

/** In milliseconds of the samples. */
export interface WordTime {
  start: number;
  end: number;
}

/** When each word begins. Those that are said as one, such as "in the", share its time by their letters. */
function onsetsOf(words: readonly string[], { words: told, samples, rate }: Utterance): number[] {
  const wholeMs = (SECOND_MS * samples.length) / rate;
  let letters = 0;
  const onsets: number[] = [];
  const known: { letters: number; ms: number }[] = [];
  const starts = words.map((word) => {
    const start = letters;
    letters += word.length + 1;
    const ms = told.find(({ at }) => at >= start && at < letters)?.ms;
    if (ms !== undefined) known.push({ letters: start, ms });
    return start;
  });
  for (const start of starts) {
    const before = known.findLast((word) => word.letters <= start) ?? { letters: 0, ms: 0 };
    const next = known.find((word) => word.letters > start) ?? { letters, ms: wholeMs };
    const share = (start - before.letters) / (next.letters - before.letters);
    onsets.push(before.ms + share * (next.ms - before.ms));
  }
  return onsets;
}

/** Without the pauses, which everybody makes elsewhere. */
function spokenFrames(frames: number, isVoiced: (frame: number) => boolean): number[] {
  const spoken: number[] = [];
  for (let frame = 0; frame < frames; frame++) {
    if (!isVoiced(frame)) continue;
    const last = spoken.at(-1) ?? frame;
    if (frame - last <= DIP_FRAMES) for (let dip = last + 1; dip < frame; dip++) spoken.push(dip);
    spoken.push(frame);
  }
  return spoken;
}

function spokenByMachine({ data, frames }: FbankFeatures): number[] {
  const levels = Array.from(
    { length: frames },
    (_, frame) =>
      data.subarray(frame * FBANK_BINS, (frame + 1) * FBANK_BINS).reduce((sum, level) => sum + level, 0) /
      FBANK_BINS,
  );
  const loud = levels.toSorted((one, other) => other - one)[Math.floor(LOUDEST_SHARE * frames)] ?? 0;
  return spokenFrames(frames, (frame) => (levels[frame] ?? -Infinity) > loud - QUIETER);
}

/** A pause parts the two words that were to be parted nearest to it. `firsts` are places among the frames. */
function partAtPauses(firsts: number[], frames: readonly number[]): void {
  const free = new Set(firsts.keys().filter((word) => word > 0));
  for (let place = 1; place < frames.length; place++) {
    if ((frames[place] ?? 0) - (frames[place - 1] ?? 0) <= DIP_FRAMES) continue;
    const distance = (word: number) => Math.abs((firsts[word] ?? 0) - place);
    const [nearest] = [...free].toSorted((one, other) => distance(one) - distance(other));
    if (nearest === undefined || distance(nearest) > REACH_FRAMES) continue;
    if ((firsts[nearest - 1] ?? 0) >= place || (firsts[nearest + 1] ?? Infinity) <= place) continue;
    firsts[nearest] = place;
    free.delete(nearest);
  }
}

/** Null where nobody is heard. */
export async function timeWords({ samples, voiced, words, voice }: SpokenWords): Promise<WordTime[] | null> {
  const utterance = await utter(words.join(' '), voice);
  const sound = resample(utterance.samples, utterance.rate, SPEECH_RATE);
  const margin = (MARGIN_MS * SPEECH_RATE) / SECOND_MS;
  const said = new Float32Array(sound.length + 2 * margin);
  said.set(sound, margin);
  const [machine, person] = [fbank(said), fbank(samples)];
  const machineFrames = spokenByMachine(machine);
  const frames = spokenFrames(person.frames, (frame) => voiced[frame + 1] === 1);
  if (machineFrames.length === 0 || frames.length === 0) return null;

  const places = matchSounds(machine, machineFrames, person, frames);
  const firsts = onsetsOf(words, utterance).map((ms, word) => {
    if (word === 0) return 0;
    const frame = (MARGIN_MS + ms - MIDDLE_MS) / FRAME_MS;
    return places.at(machineFrames.findIndex((spoken) => spoken >= frame)) ?? 0;
  });
  partAtPauses(firsts, frames);
  const timeAt = (place: number) => (frames[place] ?? 0) * FRAME_MS + MIDDLE_MS;
  return firsts.map((first, word) => ({
    start: timeAt(first),
    end: timeAt(Math.max(first, (firsts[word + 1] ?? frames.length) - 1)) + FRAME_MS,
  }));
}
