// The user's own pictures and clips on the stage. A missing or damaged one leaves its place empty, and holds up no frame.
import { makeEl } from '../../drawing/elements.ts';
import { MovingPicture } from './moving-picture.ts';

const moving = new WeakMap<HTMLImageElement, Promise<MovingPicture | null>>();

export function makeImage(url: string | null): HTMLImageElement {
  const image = makeEl('img', 'media');
  image.alt = '';
  image.decoding = 'sync';
  if (!url) {
    image.style.visibility = 'hidden';
    return image;
  }
  image.src = url;
  mayBeLost(image, url, async () => {
    await whenDecoded(image);
    return image.naturalWidth > 0;
  });
  moving.set(
    image,
    MovingPicture.open(url).catch(() => null),
  );
  return image;
}

/** Below this, of 255, the corners of a picture are clear. */
const CLEAR_ALPHA = 32;
/** To how many pixels a picture is shrunk to look at them. */
const CORNER_SIDE = 64;
const cutOut = new WeakMap<HTMLImageElement, Promise<boolean>>();

/** Read from the file's own bytes: what a page has drawn from another address may not be read back. */
async function hasClearCorners(url: string): Promise<boolean> {
  const file = await (await fetch(url)).blob();
  if (file.type === 'image/jpeg') return false;
  const picture = await createImageBitmap(file, { resizeWidth: CORNER_SIDE, resizeHeight: CORNER_SIDE });
  const brush = new OffscreenCanvas(CORNER_SIDE, CORNER_SIDE).getContext('2d');
  brush?.drawImage(picture, 0, 0);
  picture.close();
  const alphaAt = (x: number, y: number) => brush?.getImageData(x, y, 1, 1).data[3] ?? 255;
  const ends = [0, CORNER_SIDE - 1];
  return ends.every((x) => ends.every((y) => alphaAt(x, y) < CLEAR_ALPHA));
}

/** Whether a picture, such as a logo, has no ground of its own. */
export function isCutOut(image: HTMLImageElement): Promise<boolean> {
  const known = cutOut.get(image) ?? hasClearCorners(image.src).catch(() => false);
  cutOut.set(image, known);
  return known;
}

async function whenDecoded(image: HTMLImageElement): Promise<void> {
  if (!image.src) return;
  if (!image.complete) await firstOf(image, ['load', 'error']);
  await image.decode().catch(() => undefined);
}

/** Resolves when a moment of the scene, in seconds, can be seen. */
export async function showPicture(image: HTMLImageElement, t: number): Promise<void> {
  const picture = await moving.get(image);
  await picture?.show(image, t).catch(() => undefined);
  await whenDecoded(image);
}

export async function closePicture(image: HTMLImageElement): Promise<void> {
  (await moving.get(image))?.close();
}

/** Resolves at the first of these events. */
function firstOf(target: EventTarget, names: readonly string[]): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  const listening = new AbortController();
  for (const name of names) target.addEventListener(name, () => resolve(), { signal: listening.signal });
  return promise.finally(() => listening.abort());
}

/** Pictures and clips on a stage, with where they come from and whether they turned out to show anything. */
const awaited = new WeakMap<Element, { src: string; isShown: () => Promise<boolean> }>();

export function mayBeLost(media: Element, src: string, isShown: () => Promise<boolean>): void {
  awaited.set(media, { src, isShown });
}

/** The pictures and clips of a stage that cannot be shown, each with the id of its scene. */
export async function lostMedia(stage: Element): Promise<{ sceneId: string; src: string }[]> {
  const lost = await Promise.all(
    Array.from(stage.querySelectorAll('.media'), async (media) => {
      const known = awaited.get(media);
      if (!known || (await known.isShown())) return [];
      const sceneId = media.closest<HTMLElement>('[data-scene]')?.dataset.scene ?? '';
      return [{ sceneId, src: known.src }];
    }),
  );
  return lost.flat();
}
