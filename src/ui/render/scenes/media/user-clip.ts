// One of the user's clips on the stage, which shows exactly the picture of any of its moments.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { makeEl } from '../../drawing/elements.ts';
import { type FootageDecoder, uprightSize } from '../../footage/decoder.ts';
import { drawSegmentFrame } from '../../footage/draw-segment.ts';
import { openDecoder } from '../../footage/open-decoder.ts';
import { mayBeLost } from './user-media.ts';

const WHOLE = { x: 0, y: 0, w: 1, h: 1 };

export class UserClip {
  readonly el: HTMLCanvasElement;
  readonly #decoder: Promise<FootageDecoder | null>;
  /** What is on the canvas, in seconds. */
  #shown: number | undefined;

  /** `longest` is how many pixels a side of the picture needs at most. */
  constructor(url: string | null, longest: number) {
    this.el = makeEl('canvas', 'media');
    this.#decoder = url ? this.#open(url, longest) : Promise.resolve(null);
    if (url) mayBeLost(this.el, url, async () => (await this.#decoder) !== null);
  }

  async #open(url: string, longest: number): Promise<FootageDecoder | null> {
    try {
      const decoder = await openDecoder(url);
      const [width, height] = uprightSize(decoder);
      // A file with nothing but sound opens as well.
      if (width === 0 || height === 0) {
        decoder.close();
        return null;
      }
      // Some that open cannot be decoded.
      await decoder.frameAt(0);
      const scale = Math.min(1, longest / Math.max(width, height));
      Object.assign(this.el, { width: Math.round(width * scale), height: Math.round(height * scale) });
      return decoder;
    } catch (error) {
      console.warn(`[clip] ${errorMessage(error)}`);
      return null;
    }
  }

  /** Resolves when the picture of that moment can be seen. One that cannot be decoded leaves the picture before it. */
  async show(seconds: number): Promise<void> {
    const decoder = await this.#decoder;
    const brush = decoder && this.el.getContext('2d', { alpha: false });
    if (!brush || this.#shown === seconds) return;
    this.#shown = seconds;
    try {
      const picture = await decoder.frameAt(seconds * 1000);
      const { width, height } = this.el;
      drawSegmentFrame(brush, picture, decoder.rotation, WHOLE, { x: 0, y: 0, w: width, h: height });
    } catch (error) {
      console.warn(`[clip] ${errorMessage(error)}`);
    }
  }

  async close(): Promise<void> {
    (await this.#decoder)?.close();
  }
}
