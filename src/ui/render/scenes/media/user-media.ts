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
