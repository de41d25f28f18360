// The sound of one of the user's recordings, read by ranges: only the parts that are heard are ever decoded.
import type { AudioSample, AudioSampleSink, Input, Source } from 'mediabunny';
import { openMedia } from '../../../shared/media/open-media.ts';

/** In seconds: as its last packet has it, and as the file's header does. */
interface Length {
  real: number | null;
  noted: number | null;
}

export class RecordingSound {
  readonly duration: number;
  readonly #input: Input;
  readonly #sink: AudioSampleSink;
  /** The file ends before its sound does, as after a copy that was broken off. */
  readonly breaksOff: boolean;

  private constructor(input: Input, sink: AudioSampleSink, length: Length) {
    this.#input = input;
    this.#sink = sink;
    this.duration = length.real ?? length.noted ?? 0;
    this.breaksOff = length.real === null && this.duration > 0;
  }

  /** Null for a recording without sound. Throws when there is some that cannot be decoded. */
  static async open(
    makeSource: (library: typeof import('mediabunny')) => Source,
  ): Promise<RecordingSound | null> {
    const input = await openMedia(makeSource);
    const track = await input.getPrimaryAudioTrack();
    if (!track) {
      input.dispose();
      return null;
    }
    if (!(await track.canDecode())) throw new Error('its sound has an unknown format');
    const real = await track.computeDurationOrNull();
    const noted = real === null ? await track.getDurationFromMetadata() : null;
    const { AudioSampleSink } = await import('mediabunny');
    return new RecordingSound(input, new AudioSampleSink(track), { real, noted });
  }

  /** Undefined where the recording is silent, as after the end of its sound. Throws for what a damaged file has lost. */
  async cut(from: number, to: number): Promise<AudioBuffer | undefined> {
    let cut: AudioBuffer | undefined;
    for await (const piece of this.#sink.samples(from, to)) {
      const { numberOfChannels, sampleRate, timestamp, duration } = piece;
      // Where the file breaks off, the last sound before that is handed over in place of what was asked for.
      if (timestamp + duration > from) {
        const length = Math.max(1, Math.round((to - from) * sampleRate));
        cut ??= new AudioBuffer({ length, numberOfChannels, sampleRate });
        copyInto(cut, piece, Math.round((timestamp - from) * sampleRate));
      }
      piece.close();
    }
    if (!cut && this.breaksOff) throw new Error('the file breaks off before that');
    return cut;
  }

  close(): void {
    this.#input.dispose();
  }
}

/** `at` may lie before the start, and the piece may reach beyond the end. */
function copyInto(whole: AudioBuffer, piece: AudioSample, at: number): void {
  const frameOffset = Math.max(0, -at);
  const start = at + frameOffset;
  const frameCount = Math.min(piece.numberOfFrames - frameOffset, whole.length - start);
  if (frameCount <= 0) return;
  for (let channel = 0; channel < Math.min(whole.numberOfChannels, piece.numberOfChannels); channel++) {
    const samples = whole.getChannelData(channel).subarray(start, start + frameCount);
    piece.copyTo(samples, { planeIndex: channel, format: 'f32-planar', frameOffset, frameCount });
  }
}
