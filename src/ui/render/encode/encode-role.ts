// The encoding page: takes drawn frames and the sounds of a video over its port, and gives back an MP4 file piece by
// piece. Messages are handled strictly one after another.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { sleep } from '../../../shared/basics/time.ts';
import {
  type FromEncoder,
  type ToEncoder,
  VIDEO_PORT,
  type VideoFacts,
} from '../../../shared/video-render/port-messages.ts';
import { FootagePlayer } from '../footage/footage-player.ts';
import { Mp4Muxer } from '../mp4/muxer.ts';
import { verify } from '../mp4/verify.ts';
import { isFootage } from '../sources/footage.ts';
import { copyOf, encodeSoundtrack, type SoundPacket } from '../sound/encode-soundtrack.ts';
import { SOUND_RATE } from '../sound/filters.ts';
import { SOUND_CHANNELS } from '../sound/mixer.ts';
import { probeEncoder } from './encoder-probe.ts';
import { type FrameMessage, pictureOf, timesOf } from './frame-picture.ts';
import { RemoteRanges } from './remote-ranges.ts';
import { SentFiles } from './sent-files.ts';

type Message<T extends ToEncoder['t']> = Extract<ToEncoder, { t: T }>;

const KEY_FRAME_SECONDS = 2;
/** How far the sound runs ahead of the picture in the file. */
const SOUND_LEAD_SECONDS = 0.5;
/** Pictures that wait for the encoder. */
const MOST_QUEUED = 4;
const SECOND_US = 1_000_000;

/** One export, from its "start" to its "end". */
interface Work {
  facts: VideoFacts;
  muxer: Mp4Muxer;
  encoder: VideoEncoder;
  packets: SoundPacket[];
  hasVideoTrack: boolean;
  framesIn: number;
  chunks: number;
}

class EncodeRole {
  readonly #port: MessagePort;
  readonly #files = new SentFiles();
  readonly #ranges = new RemoteRanges((message) => this.#send(message));
  #work: Work | undefined;
  #hasFailed = false;
  #turn: Promise<void> = Promise.resolve();

  constructor(port: MessagePort) {
    this.#port = port;
    port.addEventListener('message', ({ data }: MessageEvent<ToEncoder>) => {
      // The message being handled waits for it.
      if (data.t === 'range') return this.#ranges.settle(data);
      this.#turn = this.#turn.then(() => this.#handle(data)).catch((error: unknown) => this.#fail(error));
    });
    port.start();
    this.#send({ t: 'ready' });
  }

  #send(message: FromEncoder): void {
    this.#port.postMessage(message);
  }

  /** Only the first failure of an export is told. */
  #fail(error: unknown): void {
    if (this.#hasFailed) return;
    this.#hasFailed = true;
    this.#send({ t: 'error', message: errorMessage(error) });
  }

  async #handle(message: Exclude<ToEncoder, { t: 'range' }>): Promise<void> {
    switch (message.t) {
      case 'part':
        return this.#files.add(message.file, new Uint8Array(message.bytes));
      case 'start':
        return this.#start(message);
      case 'frame':
        return this.#takeFrame(message);
      case 'draw':
        return this.#drawRecordings(message);
      case 'end':
        return this.#end();
      case 'verify':
        return this.#verify(message);
      case 'abort':
        return this.#abort();
    }
  }

  async #start({ totalFrames, rates, audio, ...facts }: Message<'start'>): Promise<void> {
    this.#hasFailed = false;
    this.#abandon();
    const { width, height, fps } = facts;
    const began = performance.now();
    const found = await probeEncoder(width, height, fps, rates?.video);
    if (!found) throw new Error(`this computer cannot encode H.264 at ${width}×${height}`);
    console.log(`encoder chosen in ${Math.round(performance.now() - began)} ms`);

    const muxer = new Mp4Muxer({ fps, sink: (bytes) => this.#send({ t: 'data', bytes }) });
    const sound = audio
      ? await encodeSoundtrack(audio, {
          fps,
          totalFrames,
          files: this.#files,
          ranges: this.#ranges,
          bitrate: rates?.sound,
        })
      : undefined;
    if (sound) {
      const { description, stats } = sound;
      muxer.setAudio({ description, sampleRate: SOUND_RATE, channels: SOUND_CHANNELS });
      console.log(`soundtrack mixed and encoded in ${stats.mixMs} ms`);
    }

    const encoder = new VideoEncoder({
      output: (chunk, metadata) => this.#guard(() => this.#writeChunk(chunk, metadata)),
      error: ({ message }) => this.#fail(new Error(`the video encoder stopped: ${message}`)),
    });
    encoder.configure(found.config);
    const packets = sound?.packets ?? [];
    this.#work = { facts, muxer, encoder, packets, hasVideoTrack: false, framesIn: 0, chunks: 0 };
    const { codec, bitrate = 0 } = found.config;
    const video = { codec, bitrate, hardware: found.hardware, profile: found.profile, tried: found.tried };
    this.#send({ t: 'started', video, audio: sound?.stats ?? null });
  }

  async #takeFrame(message: FrameMessage): Promise<void> {
    if (!this.#work || this.#hasFailed) return;
    const { facts, encoder } = this.#work;
    this.#encode(this.#work, await pictureOf(message, facts), message.f);
    this.#send({ t: 'ack', f: message.f, queue: encoder.encodeQueueSize });
  }

  #encode(work: Work, picture: VideoFrame, frame: number): void {
    work.encoder.encode(picture, { keyFrame: frame % (KEY_FRAME_SECONDS * work.facts.fps) === 0 });
    picture.close();
    work.framesIn++;
  }

  async #drawRecordings({ payload, totalFrames }: Message<'draw'>): Promise<void> {
    const work = this.#work;
    if (!work) return;
    const { facts, encoder } = work;
    const player = new FootagePlayer(document.body, facts.width, facts.height);
    player.preferSoftwareDecode = true;
    try {
      if (!isFootage(payload)) throw new Error('there is no footage to draw');
      await player.load(payload);
      for (let frame = 0; frame < totalFrames && this.#work === work && !this.#hasFailed; frame++) {
        await player.frame(frame);
        this.#encode(work, player.picture(timesOf(frame, facts.fps)), frame);
        while (encoder.encodeQueueSize > MOST_QUEUED) await sleep(0);
      }
    } finally {
      player.destroy();
    }
    this.#send({ t: 'drawn' });
  }

  #writeChunk(chunk: EncodedVideoChunk, metadata?: EncodedVideoChunkMetadata): void {
    const work = this.#work;
    if (!work || this.#hasFailed) return;
    const { facts, muxer, encoder } = work;
    if (!work.hasVideoTrack) this.#describeVideo(work, metadata?.decoderConfig);
    const frame = Math.round((chunk.timestamp * facts.fps) / SECOND_US);
    this.#writeSoundUntil(work, frame / facts.fps + SOUND_LEAD_SECONDS);
    const bytes = new Uint8Array(chunk.byteLength);
    chunk.copyTo(bytes);
    muxer.addVideo(bytes, frame, chunk.type === 'key');
    this.#send({ t: 'encoded', n: ++work.chunks, queue: encoder.encodeQueueSize });
  }

  #describeVideo(work: Work, config: VideoDecoderConfig | undefined): void {
    const { description, codec, colorSpace } = config ?? {};
    if (!description) throw new Error('the encoder gave no decoder description');
    work.muxer.setVideo({
      ...work.facts,
      codec: codec ?? '',
      description: copyOf(description),
      color: colorSpace ?? null,
    });
    work.hasVideoTrack = true;
  }

  #writeSoundUntil({ packets, muxer }: Work, seconds: number): void {
    const later = packets.findIndex(({ pts }) => pts / SOUND_RATE > seconds);
    const due = packets.splice(0, later < 0 ? packets.length : later);
    for (const { data, pts, duration } of due) muxer.addAudio(data, pts, duration);
  }

  async #end(): Promise<void> {
    const work = this.#work;
    if (!work) {
      if (this.#hasFailed) return;
      throw new Error('not started');
    }
    const { encoder, muxer } = work;
    if (encoder.state !== 'closed') {
      await encoder.flush();
      encoder.close();
    }
    if (this.#hasFailed) return;
    this.#writeSoundUntil(work, Infinity);
    const { header, videoFrames, durationSec } = muxer.finish();
    this.#send({ t: 'finished', header, frames: videoFrames, durationSec, framesIn: work.framesIn });
    this.#work = undefined;
  }

  async #verify({ bytes, grab, ...expected }: Message<'verify'>): Promise<void> {
    const onProgress = (frames: number) => this.#send({ t: 'checking', frames });
    const verified = await verify(this.#files.take(bytes), expected, { grab, onProgress });
    this.#send({ t: 'verified', ...verified });
  }

  #abort(): void {
    this.#abandon();
    this.#files.clear();
  }

  #abandon(): void {
    const encoder = this.#work?.encoder;
    this.#work = undefined;
    if (encoder && encoder.state !== 'closed') encoder.close();
  }

  #guard(work: () => void): void {
    try {
      work();
    } catch (error) {
      this.#fail(error);
    }
  }
}

/** Waits for the port, which comes as a window message. */
export function startEncodeRole(): void {
  function take({ data, ports: [port] }: MessageEvent): void {
    if (data !== VIDEO_PORT || !port) return;
    removeEventListener('message', take);
    new EncodeRole(port);
  }
  addEventListener('message', take);
}
