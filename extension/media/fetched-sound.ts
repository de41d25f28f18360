// Takes the sound out of a media file, with no more rights than the page itself has.
import { meanOf } from '../../src/shared/audio/mean.ts';
import { pcmToWav } from '../../src/shared/audio/wav.ts';
import { toBase64 } from '../../src/shared/basics/base64.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { within } from '../../src/shared/basics/time.ts';

const SPEECH_RATE = 16_000;
const CHUNK_SECONDS = 120;
/** The whole file is held while it is decoded. */
const MAX_BYTES = 400 * 1024 ** 2;
/** An answer waits for news, but not for ever: the program tells a fetch that has stopped by its answers. */
const HOLD_MS = 10_000;

class FetchedSound {
  total = 0;
  #received = 0;
  #error = '';
  #samples: Float32Array | undefined;
  #news = Promise.withResolvers<void>();
  readonly #cancel = new AbortController();

  /** Resolves when the file has begun to arrive. */
  async start(url: string): Promise<void> {
    const { signal } = this.#cancel;
    const response = await fetch(url, { signal });
    if (!response.ok || !response.body) throw new Error(`the site answered ${response.status}`);
    this.total = Number(response.headers.get('content-length')) || 0;
    if (this.total > MAX_BYTES)
      throw new Error(`the file is too large (${Math.round(this.total / 1024 ** 2)} MB)`);
    void this.#take(response.body).catch((error: unknown) => {
      this.#error = errorMessage(error) || 'the sound could not be decoded';
      this.#tell();
    });
  }

  async state() {
    await within(HOLD_MS, this.#news.promise, undefined);
    const { length = 0 } = this.#samples ?? {};
    return {
      error: this.#error,
      ready: this.#samples !== undefined,
      received: this.#received,
      total: this.total,
      durationSec: length / SPEECH_RATE,
      chunkSec: CHUNK_SECONDS,
    };
  }

  chunk(index: number) {
    const size = CHUNK_SECONDS * SPEECH_RATE;
    const samples = this.#samples?.subarray(index * size, (index + 1) * size);
    if (!samples?.length) return { error: `there is no chunk ${index}` };
    return { data: toBase64(pcmToWav(samples, SPEECH_RATE)), startSec: index * CHUNK_SECONDS };
  }

  stop(): void {
    this.#cancel.abort();
    this.#samples = undefined;
  }

  async #take(body: ReadableStream<Uint8Array<ArrayBuffer>>): Promise<void> {
    const parts: Uint8Array<ArrayBuffer>[] = [];
    const reader = body.getReader();
    for (;;) {
      const { done, value } = await reader.read();
      if (done) break;
      parts.push(value);
      this.#received += value.length;
      if (this.#received > MAX_BYTES) {
        this.stop();
        throw new Error('the file is too large');
      }
      this.#tell();
    }
    const decoder = new OfflineAudioContext(1, 1, SPEECH_RATE);
    const file = await new Blob(parts).arrayBuffer();
    this.#samples = meanOf(await decoder.decodeAudioData(file));
    this.#tell();
  }

  #tell(): void {
    this.#news.resolve();
    // Once it is over, every answer comes at once.
    if (!this.#samples && !this.#error) this.#news = Promise.withResolvers();
  }
}

const held = new Map<string, FetchedSound>();

function heldSound(key: string): FetchedSound {
  const sound = held.get(key);
  if (!sound) throw new Error('the page has changed, and the sound is gone');
  return sound;
}

export const isHolding = () => held.size > 0;

export async function startFetch({ url, key }: { url: string; key: string }) {
  const sound = new FetchedSound();
  held.set(key, sound);
  try {
    await sound.start(url);
    return { started: true, total: sound.total };
  } catch (error) {
    held.delete(key);
    return { started: false, error: errorMessage(error) };
  }
}

export const fetchState = ({ key }: { key: string }) => heldSound(key).state();
export const takeChunk = ({ key, index }: { key: string; index: number }) => heldSound(key).chunk(index);

export function stopFetch({ key }: { key: string }): void {
  held.get(key)?.stop();
  held.delete(key);
}
