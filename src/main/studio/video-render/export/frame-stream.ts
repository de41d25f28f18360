// Draws the frames on several pages at once and hands them to the encoder in order, with bounded memory.
import { sleep } from '../../../../shared/basics/time.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { ToEncoder } from '../../../../shared/video-render/port-messages.ts';
import type { Capture, RenderPage } from '../pages/paint-page.ts';

const MEBIBYTE = 1024 * 1024;
/** Drawn pictures that wait for their turn. */
const WAITING_BUDGET = 256 * MEBIBYTE;
/** Pictures that are on their way to the encoder. */
const SENT_BUDGET = 128 * MEBIBYTE;
const POLL_MS = 2;

export interface FrameStreamOptions {
  pages: readonly Pick<RenderPage, 'capture'>[];
  count: number;
  /** Of one picture, uncompressed. */
  pictureBytes: number;
  /** Throws when the export is to stop. */
  check(): void;
  send(message: ToEncoder): Promise<void>;
  onSent(frames: number): void;
}

export class FrameStream {
  /** All captures together. */
  captureMs = 0;
  readonly #options: FrameStreamOptions;
  readonly #held = new Map<number, Capture>();
  #nextToDraw = 0;
  #nextToSend = 0;
  #acknowledged = -1;
  #flushes: Promise<void> = Promise.resolve();

  constructor(options: FrameStreamOptions) {
    this.#options = options;
  }

  /** The encoder has taken a frame. */
  hear(frame: number): void {
    this.#acknowledged = Math.max(this.#acknowledged, frame);
  }

  async run(): Promise<void> {
    await Promise.all(this.#options.pages.map((page) => this.#drawOn(page)));
    await this.#flushes;
  }

  async #drawOn(page: Pick<RenderPage, 'capture'>): Promise<void> {
    const { count, pictureBytes, check } = this.#options;
    const lead = clamp(Math.floor(WAITING_BUDGET / pictureBytes), 2, 16);
    for (;;) {
      check();
      const frame = this.#nextToDraw++;
      if (frame >= count) return;
      while (frame > this.#nextToSend + lead) {
        check();
        await sleep(POLL_MS);
      }
      const picture = await page.capture(frame);
      this.captureMs += picture.ms;
      this.#held.set(frame, picture);
      this.#flushes = this.#flushes.then(() => this.#flush());
      await this.#flushes;
    }
  }

  async #flush(): Promise<void> {
    const { pictureBytes, check, send, onSent } = this.#options;
    const mostUnacknowledged = clamp(Math.floor(SENT_BUDGET / pictureBytes), 2, 8);
    for (let picture; (picture = this.#held.get(this.#nextToSend));) {
      while (this.#nextToSend - this.#acknowledged > mostUnacknowledged) {
        check();
        await sleep(POLL_MS);
      }
      const { bytes: buf, isPng: png, width: w, height: h } = picture;
      this.#held.delete(this.#nextToSend);
      await send({ t: 'frame', f: this.#nextToSend, buf, png, w, h });
      onSent(++this.#nextToSend);
    }
  }
}

/** How many pages draw a video. */
export function windowCount(
  width: number,
  height: number,
  frames: number,
  wished: number | undefined,
  processors: number,
): number {
  if (wished !== undefined) return clamp(Math.round(wished), 1, 4);
  const isLarge = width * height > 2 * 1920 * 1080;
  const byMachine = clamp(Math.floor(processors / 2), 1, isLarge ? 2 : 4);
  return Math.min(byMachine, Math.max(1, Math.floor(frames / 30)));
}
