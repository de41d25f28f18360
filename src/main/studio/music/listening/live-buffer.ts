// The growing sound of one capture, which can be read while it still grows.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { concatFloat32 } from '../../../../shared/basics/typed-arrays.ts';
import { SONG_SAMPLE_RATE, type SongHeard, type SongSource } from '../../../../shared/song/listening.ts';

/** In the order in which they are examined everywhere. */
export const EARS = ['loopback', 'microphone'] as const satisfies SongSource[];

interface Channel {
  /** Joined into one whenever somebody reads. */
  chunks: Float32Array[];
  length: number;
  error?: string;
}

export class LiveBuffer {
  readonly #channels: Record<SongSource, Channel> = {
    loopback: { chunks: [], length: 0 },
    microphone: { chunks: [], length: 0 },
  };
  #waiters: { samples: number; resume: () => void }[] = [];
  #isDone = false;

  push(ear: SongSource, chunk: unknown): void {
    if (this.#isDone || !(chunk instanceof Float32Array) || chunk.length === 0) return;
    const channel = this.#channels[ear];
    channel.chunks.push(chunk);
    channel.length += chunk.length;
    this.#resume((samples) => samples <= this.#longest());
  }

  /** Without a capture, what was streamed stays as it is. */
  end(capture?: SongHeard | null): void {
    for (const ear of EARS) {
      const final = capture?.[ear];
      if (!final) continue;
      const channel = this.#channels[ear];
      channel.error = final.error;
      if (final.pcm.length === 0 || final.pcm.length < channel.length) continue;
      channel.chunks = [final.pcm];
      channel.length = final.pcm.length;
    }
    this.#isDone = true;
    this.#resume(() => true);
  }

  read(ear: SongSource): Float32Array {
    const channel = this.#channels[ear];
    if (channel.chunks.length !== 1) channel.chunks = [concatFloat32(channel.chunks)];
    return channel.chunks[0] ?? new Float32Array();
  }

  error(ear: SongSource): string | undefined {
    return this.#channels[ear].error;
  }

  /** Resolves once either ear holds this much, or the capture has ended. */
  until(ms: number): Promise<void> {
    const samples = Math.round((ms / SECOND_MS) * SONG_SAMPLE_RATE);
    if (this.#isDone || this.#longest() >= samples) return Promise.resolve();
    return new Promise((resume) => this.#waiters.push({ samples, resume }));
  }

  ended(): boolean {
    return this.#isDone;
  }

  #longest(): number {
    return Math.max(this.#channels.loopback.length, this.#channels.microphone.length);
  }

  #resume(isDue: (samples: number) => boolean): void {
    const due = this.#waiters.filter(({ samples }) => isDue(samples));
    this.#waiters = this.#waiters.filter((waiter) => !due.includes(waiter));
    for (const { resume } of due) resume();
  }
}
