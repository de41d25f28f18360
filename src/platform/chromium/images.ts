// Pictures on Skia. The library is loaded on first use, off the start-up path.
import type { Canvas, Image } from '@napi-rs/canvas';
import type { Rect, Size } from '../../shared/geometry/rect.ts';
import type { Images, Picture } from '../images.ts';

type Skia = typeof import('@napi-rs/canvas');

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
    const skia = await import('@napi-rs/canvas');
    const image = await skia.loadImage(bytes).catch(() => null);
    if (!image?.width) return null;
    const size = { width: image.width, height: image.height };
    return draw(skia, image, { x: 0, y: 0, ...size }, size);
  },
};

/** `rgba` holds four bytes a pixel, row by row. */
export async function pictureOfPixels(rgba: Uint8ClampedArray, size: Size): Promise<Picture> {
  const skia = await import('@napi-rs/canvas');
  const canvas = skia.createCanvas(size.width, size.height);
  canvas.getContext('2d').putImageData(new skia.ImageData(rgba, size.width, size.height), 0, 0);
  return draw(skia, canvas, { x: 0, y: 0, ...size }, size);
}
