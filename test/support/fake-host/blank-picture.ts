// What the fake host's windows and screens look like.
import { skiaImages } from '../../../src/platform/chromium/images.ts';
import type { Picture } from '../../../src/platform/images.ts';
import type { Size } from '../../../src/shared/geometry/rect.ts';

export async function blankPicture({ width, height }: Size): Promise<Picture> {
  const { createCanvas } = await import('@napi-rs/canvas');
  return (await skiaImages.decode(await createCanvas(width, height).encode('png')))!;
}
