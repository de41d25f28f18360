// One running media recorder, and what it has recorded so far.
import { sum } from '../../../shared/basics/numbers.ts';
import { within } from '../../../shared/basics/time.ts';

const RECORDING_TYPES = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4'];
const BITS_PER_SECOND = 24_000;
const SLICE_MS = 200;
const FLUSH_WAIT_MS = 150;

function preferredRecordingType(): string {
  return RECORDING_TYPES.find((type) => MediaRecorder.isTypeSupported(type)) ?? 'audio/webm';
}

export class Tape {
  readonly mimeType = preferredRecordingType();
  /** Resolves when the recorder has stopped, asked to or not, and has handed over its last slice. */
  readonly stopped: Promise<unknown>;
  readonly #recorder: MediaRecorder;
  /** Each is read as it arrives, so that at the end only the last is left to read. */
  readonly #slices: Promise<ArrayBuffer>[] = [];

  constructor(stream: MediaStream, sliceMs = SLICE_MS) {
    this.#recorder = new MediaRecorder(stream, {
      mimeType: this.mimeType,
      audioBitsPerSecond: BITS_PER_SECOND,
    });
    this.#recorder.addEventListener('dataavailable', ({ data }) => {
      if (data.size > 0) this.#slices.push(data.arrayBuffer());
    });
    this.stopped = this.#next('stop');
    this.#recorder.start(sliceMs);
  }

  get hasData(): boolean {
    return this.#slices.length > 0;
  }

  get isPaused(): boolean {
    return this.#recorder.state === 'paused';
  }

  pause(): void {
    if (this.#recorder.state === 'recording') this.#recorder.pause();
  }

  resume(): void {
    if (this.isPaused) this.#recorder.resume();
  }

  stop(): void {
    this.resume();
    if (this.#recorder.state !== 'inactive') this.#recorder.stop();
  }

  /** Has the recorder hand over what it still holds. */
  async flush(): Promise<void> {
    if (this.#recorder.state === 'inactive') return;
    const handedOver = this.#next('dataavailable');
    this.#recorder.requestData();
    await within(FLUSH_WAIT_MS, handedOver, undefined);
  }

  async bytes(): Promise<Uint8Array> {
    const slices = await Promise.all(this.#slices);
    const bytes = new Uint8Array(sum(slices.map(({ byteLength }) => byteLength)));
    let length = 0;
    for (const slice of slices) {
      bytes.set(new Uint8Array(slice), length);
      length += slice.byteLength;
    }
    return bytes;
  }

  #next(event: 'stop' | 'dataavailable'): Promise<unknown> {
    return new Promise((resolve) => this.#recorder.addEventListener(event, resolve, { once: true }));
  }
}
