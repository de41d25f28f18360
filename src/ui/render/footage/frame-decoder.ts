// The frames of a recording, each exactly when it is shown. It goes through them in order, and holds the one that is seen
// and the next.
import type { EncodedPacketSink, Input, InputVideoTrack, VideoSample, VideoSampleSink } from 'mediabunny';
import { withTimeout } from '../../../shared/basics/time.ts';
import { openMedia } from '../../../shared/media/open-media.ts';
import type { FootageDecoder, Rotation } from './decoder.ts';
import { grantedFile } from './granted-file.ts';

/** A time may be rounded by as much, in seconds. */
const TOLERANCE = 0.0005;
/** What lies nearer is reached soonest by going on, even where a key frame lies between. */
const NEAR_SECONDS = 1;
/** Long, because a busy computer is only slow, and a recording may have few key frames. */
const SILENT_MS = 300_000;

const placeOf = (frame: VideoSample | undefined) => frame?.timestamp ?? Infinity;

export class FrameDecoder implements FootageDecoder {
  readonly kind = 'webcodecs';
  readonly width: number;
  readonly height: number;
  durationMs: number;
  rotation: Rotation;
  readonly #input: Input;
  readonly #frames: VideoSampleSink;
  readonly #packets: EncodedPacketSink;
  #coming: AsyncGenerator<VideoSample, void> | undefined;
  #seen: VideoSample | undefined;
  /** From when on it is shown: earlier than its own time where it stands for the frame before a cut. */
  #seenFrom = 0;
  #next: VideoSample | undefined;
  /** What was handed out last. */
  #picture: VideoFrame | undefined;

  private constructor(
    input: Input,
    sinks: { frames: VideoSampleSink; packets: EncodedPacketSink },
    facts: Pick<FootageDecoder, 'width' | 'height' | 'durationMs' | 'rotation'>,
  ) {
    this.#input = input;
    this.#frames = sinks.frames;
    this.#packets = sinks.packets;
    this.width = facts.width;
    this.height = facts.height;
    this.durationMs = facts.durationMs;
    this.rotation = facts.rotation;
  }

  /** Undefined where its frames cannot be had one by one. */
  static async open(address: string, preferSoftware: boolean): Promise<FrameDecoder | undefined> {
    const { EncodedPacketSink, VideoSampleSink } = await import('mediabunny');
    const input = await openMedia(grantedFile(address));
    const track = await input.getPrimaryVideoTrack();
    if (!track || !(await track.canDecode())) {
      input.dispose();
      return undefined;
    }
    const isInSoftware = preferSoftware && (await canDecodeInSoftware(track));
    const frames = new VideoSampleSink(
      track,
      isInSoftware ? { hardwareAcceleration: 'prefer-software' } : {},
    );
    return new FrameDecoder(
      input,
      { frames, packets: new EncodedPacketSink(track) },
      {
        width: await track.getSquarePixelWidth(),
        height: await track.getSquarePixelHeight(),
        durationMs: 1000 * ((await track.getDurationFromMetadata()) ?? 0),
        rotation: await track.getRotation(),
      },
    );
  }

  async frameAt(ms: number, fromMs = 0): Promise<VideoFrame> {
    const time = ms / 1000 + TOLERANCE;
    try {
      if (await this.#isReachedAnew(time)) await this.#beginAt(time);
      while (placeOf(this.#next) <= time) await this.#step();
      if (placeOf(this.#seen) < fromMs / 1000 - TOLERANCE && this.#next) {
        await this.#step();
        this.#seenFrom = time;
      }
    } catch (error) {
      await this.#end();
      throw error;
    }
    if (!this.#seen) throw new Error('the video has no frame there');
    return (this.#picture ??= this.#seen.toVideoFrame());
  }

  close(): void {
    void this.#end();
    this.#input.dispose();
  }

  /** Whether it is best to leave out all frames up to the wanted one. */
  async #isReachedAnew(time: number): Promise<boolean> {
    if (!this.#seen || time < this.#seenFrom) return true;
    const next = placeOf(this.#next);
    if (next === Infinity || time - next < NEAR_SECONDS) return false;
    const key = await this.#packets.getKeyPacket(time, { metadataOnly: true });
    return key !== null && key.timestamp > next;
  }

  async #beginAt(time: number): Promise<void> {
    await this.#end();
    this.#coming = this.#frames.samples(time);
    this.#next = await this.#take();
    await this.#step();
    // The first frame stands in for what comes before it.
    this.#seenFrom = Math.min(this.#seenFrom, time);
  }

  async #take(): Promise<VideoSample | undefined> {
    if (!this.#coming) return undefined;
    const late = 'the video decoder stopped answering';
    return (await withTimeout(this.#coming.next(), SILENT_MS, late)).value ?? undefined;
  }

  async #step(): Promise<void> {
    const after = await this.#take();
    this.#dropSeen();
    this.#seen = this.#next;
    this.#seenFrom = placeOf(this.#seen);
    this.#next = after;
  }

  #dropSeen(): void {
    this.#picture?.close();
    this.#picture = undefined;
    this.#seen?.close();
    this.#seen = undefined;
  }

  async #end(): Promise<void> {
    const coming = this.#coming;
    this.#coming = undefined;
    this.#dropSeen();
    this.#next?.close();
    this.#next = undefined;
    await coming?.return();
  }
}

async function canDecodeInSoftware(track: InputVideoTrack): Promise<boolean> {
  const config = await track.getDecoderConfig();
  if (!config) return false;
  const { supported } = await VideoDecoder.isConfigSupported({
    ...config,
    hardwareAcceleration: 'prefer-software',
  });
  return supported === true;
}
