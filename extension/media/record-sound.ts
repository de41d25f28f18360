// Plays a stretch of the page's video muted, and records its sound in slices. Each slice is a whole file of its own.
import { toBase64 } from '../../src/shared/basics/base64.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { within } from '../../src/shared/basics/time.ts';
import { findVideo } from './find-video.ts';
import { YOUTUBE_PAGE } from './site-pages.ts';

const FORMAT = { mimeType: 'audio/webm;codecs=opus', audioBitsPerSecond: 48_000 };
const READY_MS = 40_000;
const ADVERTISEMENTS_MS = 100_000;
/** The events by which a video tells how it gets on. A timer would be slowed down behind the user's tab. */
const EVENTS = [
  'timeupdate',
  'waiting',
  'playing',
  'pause',
  'seeking',
  'seeked',
  'ratechange',
  'ended',
  'error',
];

export interface Range {
  rate: number;
  fromSec: number;
  toSec?: number;
  sliceSec: number;
}

interface Slice {
  index: number;
  startSec: number;
  endSec: number;
  sound: Blob;
}

const whyBroken = ({ message }: MediaError) => message || 'the video broke off';

/** Leaves an advertisement as soon as the page offers that. */
function showsAdvertisement(): boolean {
  if (!document.querySelector(YOUTUBE_PAGE.advertisement)) return false;
  document.querySelector<HTMLElement>(YOUTUBE_PAGE.skipAdvertisement)?.click();
  return true;
}

/** Resolves with whether the video got there in time. */
function reaches(video: HTMLVideoElement, limitMs: number, isThere: () => boolean): Promise<boolean> {
  if (isThere()) return Promise.resolve(true);
  const stop = new AbortController();
  const there = new Promise<boolean>((resolve) => {
    for (const event of ['loadedmetadata', 'canplay', ...EVENTS])
      video.addEventListener(event, () => isThere() && resolve(true), { signal: stop.signal });
  });
  return within(limitMs, there, false).finally(() => stop.abort());
}

/** A browser never answers `play` for a video whose file turns out to be broken, so its error is waited for too. */
async function makeReady(video: HTMLVideoElement, range: Range): Promise<void> {
  const stop = new AbortController();
  const breaksOff = new Promise<never>((_, reject) => {
    const check = () => video.error && reject(new Error(whyBroken(video.error)));
    video.addEventListener('error', check, { signal: stop.signal });
    check();
  });
  await Promise.race([startToPlay(video, range), breaksOff]).finally(() => stop.abort());
}

/** The browser lets a page play by itself only what is muted. The recording has the sound all the same. */
async function startToPlay(video: HTMLVideoElement, { rate, fromSec }: Range): Promise<void> {
  video.muted = true;
  await video.play();
  if (!(await reaches(video, ADVERTISEMENTS_MS, () => !showsAdvertisement())))
    throw new Error('the advertisements before the video did not end');
  if (!(await reaches(video, READY_MS, () => video.readyState >= video.HAVE_METADATA)))
    throw new Error('the video did not load');
  video.currentTime = fromSec;
  video.playbackRate = rate;
  if (video.paused) await video.play();
  if (!(await reaches(video, READY_MS, () => !video.seeking && video.readyState >= video.HAVE_FUTURE_DATA)))
    throw new Error('the video did not start to play');
}

function soundOf(video: HTMLVideoElement): MediaStream {
  // Not in the browser's own types.
  const capture: unknown = Reflect.get(video, 'captureStream');
  if (typeof capture !== 'function') throw new Error('this browser cannot record a video');
  try {
    const stream: unknown = Reflect.apply(capture, video, []);
    if (stream instanceof MediaStream) return stream;
  } catch (error) {
    throw new Error(
      `the browser does not let the page record this video, whose file is on another site (${errorMessage(error)})`,
      { cause: error },
    );
  }
  throw new Error('the video has nothing to record');
}

export class SoundRecording {
  readonly #video: HTMLVideoElement;
  readonly #stream: MediaStream;
  readonly #range: Range;
  readonly #end: number;
  readonly #stop = new AbortController();
  #slices: Slice[] = [];
  #open: { recorder: MediaRecorder; startSec: number; lastSec: number } | undefined;
  #closing = 0;
  #count = 0;
  #isOver = false;
  #error = '';

  private constructor(video: HTMLVideoElement, stream: MediaStream, range: Range) {
    this.#video = video;
    this.#stream = stream;
    this.#range = range;
    this.#end = Math.min(range.toSec ?? Infinity, video.duration);
    for (const event of EVENTS)
      video.addEventListener(event, () => this.#follow(), { signal: this.#stop.signal });
    this.#follow();
  }

  static async start(range: Range): Promise<SoundRecording> {
    const video = findVideo();
    if (!video) throw new Error('there is no video on the page');
    await makeReady(video, range);
    const stream = soundOf(video);
    if (!(await reaches(video, READY_MS, () => stream.getAudioTracks().length > 0)))
      throw new Error('the video has no sound');
    return new SoundRecording(video, stream, range);
  }

  get facts() {
    const { duration, playbackRate } = this.#video;
    const known = (seconds: number) => (Number.isFinite(seconds) ? seconds : undefined);
    return { rate: playbackRate, duration: known(duration), to: known(this.#end) };
  }

  async take() {
    const slices = await Promise.all(
      this.#slices.splice(0).map(async ({ sound, ...slice }) => ({
        ...slice,
        data: toBase64(new Uint8Array(await sound.arrayBuffer())),
      })),
    );
    const isDone = this.#isOver && this.#closing === 0 && this.#slices.length === 0;
    return { slices, position: this.#video.currentTime, done: isDone, error: isDone ? this.#error : '' };
  }

  stop(error = 'stopped'): void {
    if (this.#isOver) return;
    this.#isOver = true;
    this.#error = error;
    this.#stop.abort();
    this.#closeSlice();
    this.#video.pause();
  }

  /** Whatever holds the video up ends a slice, so that each slice is one unbroken stretch of it. */
  #follow(): void {
    const video = this.#video;
    if (this.#isOver) return;
    if (video.error) return this.stop(whyBroken(video.error));
    if (showsAdvertisement()) return this.#closeSlice();
    if (video.ended || video.currentTime >= this.#end) return this.stop('');
    if (video.playbackRate !== this.#range.rate) {
      this.#closeSlice();
      video.playbackRate = this.#range.rate;
      return;
    }
    const plays = !video.paused && !video.seeking && video.readyState >= video.HAVE_FUTURE_DATA;
    if (!plays) {
      this.#closeSlice();
      if (video.paused) {
        // The page may have turned the sound on, and then the browser stops the video.
        video.muted = true;
        void video.play().catch(() => {});
      }
      return;
    }
    const { currentTime } = video;
    if (this.#open && currentTime - this.#open.startSec >= this.#range.sliceSec) this.#closeSlice();
    if (this.#open) this.#open.lastSec = currentTime;
    else this.#openSlice();
  }

  #openSlice(): void {
    const tracks = this.#stream.getAudioTracks();
    if (tracks.length === 0) return;
    const recorder = new MediaRecorder(new MediaStream(tracks), FORMAT);
    const { currentTime } = this.#video;
    const open = { recorder, startSec: currentTime, lastSec: currentTime };
    const index = this.#count++;
    const parts: Blob[] = [];
    recorder.ondataavailable = ({ data }) => void parts.push(data);
    recorder.onstop = () => {
      this.#closing--;
      const sound = new Blob(parts);
      if (sound.size > 0) this.#slices.push({ index, startSec: open.startSec, endSec: open.lastSec, sound });
    };
    recorder.start();
    this.#open = open;
  }

  #closeSlice(): void {
    if (!this.#open) return;
    this.#closing++;
    this.#open.recorder.stop();
    this.#open = undefined;
  }
}
