// Phones store a photo as the lens saw it, with a note on how to turn it. Browsers read the note, and Word does not.
import type { Pictures } from './pictures.ts';

const QUALITY = 90;

/** The same pictures, with their pixels as they are seen. One that cannot be turned stays as it is. */
export async function uprightPictures(pictures: Pictures = {}): Promise<Pictures> {
  const turned = Object.entries(pictures).map(async ([address, picture]) => {
    if (!picture.isTurned) return [address, picture] as const;
    const { createCanvas, loadImage } = await import('@napi-rs/canvas');
    const image = await loadImage(picture.bytes);
    const canvas = createCanvas(image.width, image.height);
    canvas.getContext('2d').drawImage(image, 0, 0);
    return [address, { ...picture, bytes: await canvas.encode('jpeg', QUALITY), isTurned: false }] as const;
  });
  return Object.fromEntries(await Promise.all(turned));
}
