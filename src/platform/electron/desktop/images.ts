// Pictures as Electron's native images.
import { nativeImage, type NativeImage } from 'electron';
import type { Images, Picture } from '../../images.ts';

/** Chromium keeps pixels as blue, green, red, alpha. */
function rgbaOf(image: NativeImage): Uint8Array {
  const pixels = image.toBitmap();
  for (let at = 0; at < pixels.length; at += 4) {
    const blue = pixels[at] ?? 0;
    pixels[at] = pixels[at + 2] ?? 0;
    pixels[at + 2] = blue;
  }
  return pixels;
}

export function pictureOf(image: NativeImage): Picture {
  const { round } = Math;
  return {
    size: image.getSize(),
    crop: ({ x, y, width, height }) =>
      pictureOf(image.crop({ x: round(x), y: round(y), width: round(width), height: round(height) })),
    resize: ({ width, height }) => pictureOf(image.resize({ width: round(width), height: round(height) })),
    toPng: async () => image.toPNG(),
    toJpeg: async (quality) => image.toJPEG(round(quality)),
    toRgba: () => rgbaOf(image),
  };
}

export function pictureOrNull(image: NativeImage): Picture | null {
  return image.isEmpty() ? null : pictureOf(image);
}

export const electronImages: Images = {
  decode: async (bytes) => pictureOrNull(nativeImage.createFromBuffer(Buffer.from(bytes))),
};
