// The encoding page: takes drawn frames and the sounds of a video over its port, and gives back an MP4 file piece by
// piece. Messages are handled strictly one after another.
import { errorMessage } from '../../../shared/basics/errors.ts';
import {
  type FromEncoder,
  type ToEncoder,
  VIDEO_PORT,
  type VideoFacts,
} from '../../../shared/video-render/port-messages.ts';
import { FootagePlayer } from '../footage/footage-player.ts';
import { isFootage } from '../sources/footage.ts';
import { mixSoundtrack } from '../sound/mixer.ts';
import { checkFile } from './check-file.ts';
import { probeEncoder } from './encoder-probe.ts';
import { type FrameMessage, pictureOf, timesOf } from './frame-picture.ts';
import { type Mp4File, startMp4 } from './mp4-file.ts';
import { RemoteRanges } from './remote-ranges.ts';
import { SentFiles } from './sent-files.ts';

type Message<T extends ToEncoder['t']> = Extract<ToEncoder, { t: T }>;

/** One export, from its "start" to its "end". */
interface Work {
  facts: VideoFacts;
  file: Mp4File;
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
    let began = performance.now();
    const found = await probeEncoder(width, height, fps, rates?.video);
    if (!found) throw new Error(`this computer cannot encode H.264 at ${width}×${height}`);
    console.log(`encoder chosen in ${Math.round(performance.now() - began)} ms`);

    began = performance.now();
    const sound = audio
      ? await mixSoundtrack(audio, { fps, totalFrames, files: this.#files, ranges: this.#ranges })
      : null;
    const file = await startMp4({
      fps,
      totalFrames,
      encoder: found.config,
      sound: sound?.buffer,
      soundBitrate: rates?.sound,
      write: (bytes, position) => this.#send({ t: 'data', bytes, position }),
    });
    const mixMs = Math.round(performance.now() - began);
    console.log(`soundtrack mixed and encoded in ${mixMs} ms`);
    this.#work = { facts, file };
    const { codec, bitrate = 0 } = found.config;
    const video = { codec, bitrate, hardware: found.hardware, profile: found.profile, tried: found.tried };
    this.#send({ t: 'started', video, audio: sound && { ...sound.stats, mixMs } });
  }

  async #takeFrame(message: FrameMessage): Promise<void> {
    if (!this.#work || this.#hasFailed) return;
    const { facts, file } = this.#work;
    await file.add(await pictureOf(message, facts));
    this.#send({ t: 'ack', f: message.f });
  }

  async #drawRecordings({ payload, totalFrames }: Message<'draw'>): Promise<void> {
    const work = this.#work;
    if (!work) return;
    const { facts, file } = work;
    const player = new FootagePlayer(document.body, facts.width, facts.height);
    player.preferSoftwareDecode = true;
    try {
      if (!isFootage(payload)) throw new Error('there is no footage to draw');
      await player.load(payload);
      for (let frame = 0; frame < totalFrames && this.#work === work && !this.#hasFailed; frame++) {
        await player.frame(frame);
        await file.add(player.picture(timesOf(frame, facts.fps)));
        this.#send({ t: 'ack', f: frame });
      }
    } finally {
      player.destroy();
    }
    this.#send({ t: 'drawn' });
  }

  async #end(): Promise<void> {
    const work = this.#work;
    if (!work) {
      if (this.#hasFailed) return;
      throw new Error('not started');
    }
    await work.file.finish();
    this.#work = undefined;
    this.#send({ t: 'finished' });
  }

  async #verify({ bytes, ...expected }: Message<'verify'>): Promise<void> {
    const onProgress = (frames: number) => this.#send({ t: 'checking', frames });
    this.#send({ t: 'verified', ...(await checkFile(this.#files.take(bytes), expected, onProgress)) });
  }

  #abort(): void {
    this.#abandon();
    this.#files.clear();
  }

  #abandon(): void {
    this.#work?.file.cancel().catch(() => {});
    this.#work = undefined;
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
