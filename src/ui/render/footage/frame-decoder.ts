// Decodes exactly the frame that is wanted, from the key frame before it, and holds as few pictures as it can.
import { sleep, withTimeout } from '../../../shared/basics/time.ts';
import type { ByteReader } from '../mp4/read-box.ts';
import { RangeCache } from '../mp4/sample-bytes.ts';
import type { FootageDecoder } from './decoder.ts';
import type { VideoTrackRecord } from './video-track.ts';

export const decodeLimits = {
  /** The decoder is silent. How long a frame may take is not limited: a busy computer is only slow. */
  stallMs: 60_000,
  flushMs: 60_000,
  /** For one range of the file. */
  readMs: 60_000,
  /** Chunks that wait in the decoder. */
  queue: 4,
};

/** A time may be rounded down by as much. */
const TOLERANCE_US = 500;
/** After so many samples the page gets a turn, in which pictures arrive. */
const SAMPLES_A_TURN = 4;

interface Timed {
  timestamp: number;
}

/** The held frame to show for a time: the exact one or, once later ones have come, the last before it. */
export function pickDecodedFrame<Frame extends Timed>(
  frames: readonly Frame[],
  target: number,
): Frame | undefined {
  const exact = frames.find(({ timestamp }) => timestamp === target);
  if (exact || !frames.some(({ timestamp }) => timestamp > target)) return exact;
  const inOrder = frames.toSorted((a, b) => a.timestamp - b.timestamp);
  return inOrder.findLast(({ timestamp }) => timestamp < target) ?? inOrder[0];
}

function newestBefore<Frame extends Timed>(frames: readonly Frame[], target: number): Frame | undefined {
  return frames
    .filter(({ timestamp }) => timestamp < target)
    .toSorted((a, b) => a.timestamp - b.timestamp)
    .at(-1);
}

export class FrameDecoder implements FootageDecoder {
  readonly kind = 'webcodecs';
  readonly width: number;
  readonly height: number;
  durationMs: number;
  rotation: VideoTrackRecord['rotation'];
  readonly #track: VideoTrackRecord;
  readonly #config: VideoDecoderConfig;
  readonly #bytes: RangeCache;
  /** Places in the decode order, by the time at which they are shown. */
  readonly #shownOrder: number[];
  #decoder: VideoDecoder | undefined;
  /** The next sample to feed. */
  #next = 0;
  #held: VideoFrame[] = [];
  /** Handed out last, and good until another is. */
  #current: VideoFrame | undefined;
  /** The time being sought: pictures before it are not kept. */
  #floor = 0;
  #wakers: (() => void)[] = [];
  #failure = '';
  #flushedAt: number | undefined;
  #hasFlushed = false;

  constructor(track: VideoTrackRecord, read: ByteReader, config: VideoDecoderConfig) {
    this.width = track.width;
    this.height = track.height;
    this.durationMs = track.durationUs / 1000;
    this.rotation = track.rotation;
    this.#track = track;
    this.#config = config;
    this.#bytes = new RangeCache(read);
    const { samples } = track;
    this.#shownOrder = samples
      .map((_, at) => at)
      .toSorted((a, b) => (samples[a]?.pts ?? 0) - (samples[b]?.pts ?? 0));
  }

  async frameAt(ms: number, fromMs = 0): Promise<VideoFrame> {
    const { samples } = this.#track;
    const place = this.#placeAt(ms * 1000 + TOLERANCE_US, fromMs * 1000 - TOLERANCE_US);
    const target = samples[place]?.pts ?? 0;
    if (this.#current?.timestamp === target) return this.#current;
    if (!this.#held.some(({ timestamp }) => timestamp === target)) this.#restartIfBetter(place, target);

    this.#floor = target;
    for (;;) {
      if (this.#failure) throw new Error(`the video would not decode: ${this.#failure}`);
      const hit = this.#takeHit(target);
      if (hit) return hit;
      if (this.#next < samples.length) await this.#feed();
      else if (this.#hasFlushed) return this.#last();
      else await this.#flush();
    }
  }

  close(): void {
    this.#stop();
    this.#current?.close();
    this.#current = undefined;
    this.#wake();
  }

  /** The sample shown last at or before a time. The first one stands in for what comes before it. */
  #placeAt(timeUs: number, fromUs: number): number {
    const { samples } = this.#track;
    let [low, high] = [0, this.#shownOrder.length - 1];
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if ((samples[this.#shownOrder[middle] ?? 0]?.pts ?? 0) <= timeUs) low = middle;
      else high = middle - 1;
    }
    const isEarlier = (samples[this.#shownOrder[low] ?? 0]?.pts ?? 0) < fromUs;
    return this.#shownOrder[isEarlier ? low + 1 : low] ?? this.#shownOrder[low] ?? 0;
  }

  /** Going on is best unless the target lies behind, or beyond a key frame that has not been fed. */
  #restartIfBetter(place: number, target: number): void {
    let from = place;
    while (from > 0 && !this.#track.samples[from]?.key) from--;
    const hasEndedEarly = this.#flushedAt !== undefined && this.#next < this.#track.samples.length;
    const isBehind = !this.#current || target < this.#current.timestamp;
    if (this.#decoder && !hasEndedEarly && !isBehind && from < this.#next) return;
    this.#reset();
    this.#current?.close();
    this.#current = undefined;
    this.#next = from;
  }

  #stop(): void {
    if (this.#decoder && this.#decoder.state !== 'closed') this.#decoder.close();
    this.#decoder = undefined;
    for (const frame of this.#held.splice(0)) frame.close();
  }

  #reset(): void {
    this.#stop();
    this.#failure = '';
    this.#flushedAt = undefined;
    this.#hasFlushed = false;
    const decoder = new VideoDecoder({
      output: (frame) => this.#take(frame, decoder),
      error: ({ message }) => {
        if (decoder === this.#decoder) this.#failure = message;
        this.#wake();
      },
    });
    this.#decoder = decoder;
    decoder.addEventListener('dequeue', () => this.#wake());
    decoder.configure(this.#config);
  }

  #take(frame: VideoFrame, from: VideoDecoder): void {
    if (from !== this.#decoder) return frame.close();
    if (frame.timestamp < this.#floor) this.#keepOnly(({ timestamp }) => timestamp >= this.#floor);
    this.#held.push(frame);
    this.#wake();
  }

  #keepOnly(isWanted: (frame: VideoFrame) => boolean): void {
    const [kept, others] = [this.#held.filter(isWanted), this.#held.filter((frame) => !isWanted(frame))];
    for (const frame of others) frame.close();
    this.#held = kept;
  }

  #takeHit(target: number): VideoFrame | undefined {
    const hit = pickDecodedFrame(this.#held, target);
    if (!hit) {
      const before = newestBefore(this.#held, target);
      this.#keepOnly((frame) => frame === before || frame.timestamp >= target);
      return undefined;
    }
    this.#held = this.#held.filter((frame) => frame !== hit);
    this.#keepOnly(({ timestamp }) => timestamp > hit.timestamp);
    return this.#handOut(hit);
  }

  #handOut(frame: VideoFrame): VideoFrame {
    if (this.#current !== frame) this.#current?.close();
    this.#current = frame;
    return frame;
  }

  /** What the video shows after its end. */
  #last(): VideoFrame {
    const last = this.#held.toSorted((a, b) => a.timestamp - b.timestamp).at(-1);
    if (last) {
      this.#held = this.#held.filter((frame) => frame !== last);
      return this.#handOut(last);
    }
    if (this.#current) return this.#current;
    throw new Error('the video ended before that frame');
  }

  async #feed(): Promise<void> {
    const decoder = this.#decoder;
    if (decoder && decoder.decodeQueueSize >= decodeLimits.queue) return this.#waitForDecoder();
    const { samples } = this.#track;
    const sample = samples[this.#next];
    const data = await this.#bytes.get(samples, this.#next);
    if (!sample || !decoder || decoder !== this.#decoder || decoder.state !== 'configured')
      throw new Error(`the video decoder closed (${this.#failure || (decoder?.state ?? 'none')})`);
    const { key, pts: timestamp, dur: duration } = sample;
    decoder.decode(new EncodedVideoChunk({ type: key ? 'key' : 'delta', timestamp, duration, data }));
    this.#next++;
    if (this.#next % SAMPLES_A_TURN === 0) await sleep(0);
  }

  async #flush(): Promise<void> {
    const decoder = this.#decoder;
    if (this.#flushedAt === undefined) {
      this.#flushedAt = performance.now();
      decoder?.flush().then(
        () => {
          if (decoder === this.#decoder) this.#hasFlushed = true;
          this.#wake();
        },
        (error: DOMException) => {
          if (decoder === this.#decoder) this.#failure ||= error.message;
          this.#wake();
        },
      );
    }
    if (performance.now() - this.#flushedAt > decodeLimits.flushMs)
      throw new Error('the video decoder would not finish');
    await this.#waitForDecoder();
  }

  #wake(): void {
    for (const wake of this.#wakers.splice(0)) wake();
  }

  #waitForDecoder(): Promise<void> {
    const queued = this.#decoder?.decodeQueueSize ?? 0;
    const facts = `${this.#held.length} frames held, ${queued} waiting, state ${this.#decoder?.state ?? 'none'}`;
    return withTimeout(
      new Promise((resolve) => this.#wakers.push(resolve)),
      decodeLimits.stallMs,
      `the video decoder stopped answering (${facts})`,
    );
  }
}
