// Pictures on Skia. The library is loaded on first use, off the start-up path.
import type { Canvas, Image } from '@napi-rs/canvas';
import { lazy } from '../../shared/basics/lazy.ts';
import type { Rect, Size } from '../../shared/geometry/rect.ts';
import type { Images, Picture } from '../images.ts';

type Skia = typeof import('@napi-rs/canvas');

/** No text is drawn here, and reading the system's fonts would block the key hook for a third of a second. */
const loadSkia = lazy(async (): Promise<Skia> => {
  process.env.DISABLE_SYSTEM_FONTS_LOAD = '1';
  try {
    return await import('@napi-rs/canvas');
  } finally {
    delete process.env.DISABLE_SYSTEM_FONTS_LOAD;
  }
});

function draw(skia: Skia, source: Canvas | Image, area: Rect, size: Size): Picture {
  const canvas = skia.createCanvas(size.width, size.height);
  const context = canvas.getContext('2d');
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, area.x, area.y, area.width, area.height, 0, 0, size.width, size.height);
  return {
    size,
    crop: (part) => draw(skia, canvas, part, { width: part.width, height: part.height }),
    resize: (newSize) => draw(skia, canvas, { x: 0, y: 0, ...size }, newSize),
    toPng: () => canvas.encode('png'),
    toJpeg: (quality) => canvas.encode('jpeg', quality),
    toRgba: () => new Uint8Array(context.getImageData(0, 0, size.width, size.height).data.buffer),
  };
}

export const skiaImages: Images = {
  async decode(bytes) {
    const skia = await loadSkia();
    const image = await skia.loadImage(bytes).catch(() => null);
    if (!image?.width) return null;
    const size = { width: image.width, height: image.height };
    return draw(skia, image, { x: 0, y: 0, ...size }, size);
  },
};

/** `rgba` holds four bytes a pixel, row by row. */
export async function pictureOfPixels(rgba: Uint8ClampedArray, size: Size): Promise<Picture> {
  const skia = await loadSkia();
  const canvas = skia.createCanvas(size.width, size.height);
  canvas.getContext('2d').putImageData(new skia.ImageData(rgba, size.width, size.height), 0, 0);
  return draw(skia, canvas, { x: 0, y: 0, ...size }, size);
}
