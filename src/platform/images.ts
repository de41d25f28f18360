// Decoding, cutting, scaling and encoding pictures.
import type { Rect, Size } from '../shared/geometry/rect.ts';

export interface Picture {
  readonly size: Size;
  crop(area: Rect): Picture;
  resize(size: Size): Picture;
  toPng(): Promise<Buffer>;
  /** `quality` runs from 0 to 100. */
  toJpeg(quality: number): Promise<Buffer>;
  /** Four bytes a pixel, in the order red, green, blue, alpha. */
  toRgba(): Uint8Array;
}

export interface Images {
  /** Null when the bytes are no picture that the runtime reads. */
  decode(bytes: Uint8Array): Promise<Picture | null>;
}
