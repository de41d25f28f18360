// Pictures that move, such as a GIF. Left to itself one would run on while the frames of a video are drawn, and on each
// window that draws them at its own pace.
import { sum } from '../../../../shared/basics/numbers.ts';

/** JPEG and the rest have one picture. */
const MAY_MOVE = ['image/gif', 'image/webp', 'image/png'];
const SECOND_US = 1_000_000;
/** What players make of a picture that is to show for no time at all. */
const USUAL_SECONDS = 0.1;

export class MovingPicture {
  readonly #decoder: ImageDecoder;
  /** How long each picture shows, in seconds. */
  readonly #lengths: readonly number[];
  #shown = -1;

  private constructor(decoder: ImageDecoder, lengths: readonly number[]) {
    this.#decoder = decoder;
    this.#lengths = lengths;
  }

  /** Null for a still one, and for what cannot be read. */
  static async open(url: string): Promise<MovingPicture | null> {
    const answer = await fetch(url);
    const type = answer.headers.get('Content-Type') ?? '';
    if (!answer.ok || !MAY_MOVE.includes(type)) {
      await answer.body?.cancel();
      return null;
    }
    const decoder = new ImageDecoder({ data: await answer.arrayBuffer(), type });
    await decoder.tracks.ready;
    const count = decoder.tracks.selectedTrack?.frameCount ?? 1;
    if (count < 2) {
      decoder.close();
      return null;
    }
    const lengths: number[] = [];
    for (let frameIndex = 0; frameIndex < count; frameIndex++) {
      const { image } = await decoder.decode({ frameIndex });
      lengths.push((image.duration ?? 0) / SECOND_US || USUAL_SECONDS);
      image.close();
    }
    return new MovingPicture(decoder, lengths);
  }

  /** Has the element show what the picture shows at a moment, in seconds. It begins again at its end. */
  async show(element: HTMLImageElement, t: number): Promise<void> {
    let left = Math.max(0, t) % sum(this.#lengths);
    const found = this.#lengths.findIndex((length) => (left -= length) < 0);
    const frameIndex = found < 0 ? this.#lengths.length - 1 : found;
    if (frameIndex === this.#shown) return;
    this.#shown = frameIndex;
    const { image } = await this.#decoder.decode({ frameIndex });
    const canvas = Object.assign(document.createElement('canvas'), {
      width: image.displayWidth,
      height: image.displayHeight,
    });
    canvas.getContext('2d')?.drawImage(image, 0, 0);
    image.close();
    element.src = canvas.toDataURL();
  }

  close(): void {
    this.#decoder.close();
  }
}
