// Takes the pieces of a dictation out of its one recording. Each begins where the last one ended, so that every moment goes
// up once, whatever the recorder did meanwhile.
import { loudestOf, SPEECH_LEVEL } from '../../../../shared/audio/levels.ts';
import { longestPause } from '../../../../shared/audio/longest-pause.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../shared/transcription/local-models.ts';
import type { Tape } from '../../../kit/sound/tape.ts';
import { recordingOf, stretchAfter } from './cut-recording.ts';
import { decodeToPcm16k, needsSamples, samplesFor } from './local-decoding.ts';
import { MIN_PIECE_BYTES } from './piece.ts';
import type { RecorderSettings } from './recording.ts';

/** In less, a recogniser makes up what it hears: "Room two" becomes "Thank you". */
const LEAST_PIECE = 2 * LOCAL_SAMPLE_RATE;

export interface PieceSound {
  audio: Uint8Array;
  /** For the offline recogniser, where that may be used. */
  samples: Float32Array | undefined;
}

/** What cannot be decoded may hold some. */
export async function holdsSpeech({ audio, samples }: PieceSound): Promise<boolean> {
  const heard = samples ?? (await decodeToPcm16k(audio, 'the final piece'));
  return !heard || loudestOf(heard) >= SPEECH_LEVEL;
}

export class PieceParter {
  readonly #tape: Tape;
  readonly #settings: () => RecorderSettings;
  /** The time of the last packet that belongs to an earlier piece. */
  #partedAt: number | undefined;

  constructor(tape: Tape, settings: () => RecorderSettings) {
    this.#tape = tape;
    this.#settings = settings;
  }

  /** The piece as far as it has been recorded. `label` names it in the log. */
  async soFar(label: string): Promise<PieceSound> {
    const audio = await this.#recordedSoFar();
    return { audio, samples: await samplesFor(this.#settings().transcription, audio, label) };
  }

  /**
   * Ends the piece in the longest pause of its last `searchMs`, and tells whether something was said after it. Undefined
   * when there is too little to part, or nothing that can be parted: then the piece goes on.
   */
  async part(searchMs: number, label: string): Promise<(PieceSound & { goesOn: boolean }) | undefined> {
    const stretch = await stretchAfter(await this.#tape.bytes(), this.#partedAt);
    const samples = await decodeToPcm16k(await recordingOf(stretch), label);
    if (!samples) return undefined;
    const { middle, isOver } = longestPause(samples, searchMs);
    const share = middle / samples.length;
    const packets = stretch.packets.slice(0, Math.round(share * stretch.packets.length));
    const end = Math.round((packets.length / stretch.packets.length) * samples.length);
    const audio = await recordingOf({ ...stretch, packets });
    if (end < LEAST_PIECE || audio.length < MIN_PIECE_BYTES) return undefined;
    this.#partedAt = packets.at(-1)?.timestamp;
    const isForRecogniser = await needsSamples(this.#settings().transcription);
    return { audio, samples: isForRecogniser ? samples.slice(0, end) : undefined, goesOn: isOver };
  }

  async #recordedSoFar(): Promise<Uint8Array> {
    const recorded = await this.#tape.bytes();
    if (this.#partedAt === undefined) return recorded;
    try {
      return await recordingOf(await stretchAfter(recorded, this.#partedAt));
    } catch (error) {
      console.warn('[dictation] the piece keeps what went up before it:', error);
      return recorded;
    }
  }
}
