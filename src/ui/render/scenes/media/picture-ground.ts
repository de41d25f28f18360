// What a logo or a cut-out picture stands on: nothing, or one colour that reaches its corners. It is looked up before any
// scene is laid out.

import { rgbToHex } from '../../../../shared/video/colour/oklch.ts';

/** Below this, of 255, the corners of a picture are clear. */
const CLEAR_ALPHA = 32;
/** By how much, of 255, corners of one colour differ at most. */
const SAME_COLOUR = 12;
/** To how many pixels a picture is shrunk to look at its corners. */
const SIDE = 64;
/** A photo's corners say nothing of it, and large files take long to read. */
const PHOTO = /\.jpe?g$/i;

/** Of 255: what is darker cannot be read on a dark stage, and what is lighter on a light one. */
const [DARK, LIGHT] = [90, 215];
/** Of what a logo shows. Its letters may be a small part of it, but one that is light all over has no other. */
const SHARES = { dark: 0.15, light: 0.75 };

/** A clear one says how much of what it shows is dark, and how much light. */
type Ground = { dark: number; light: number } | { colour: string } | null;

const grounds = new Map<string, Ground>();

/** A drawing can be shrunk only as an image of the page. */
async function drawingIn(file: Blob): Promise<HTMLImageElement> {
  const image = new Image(SIDE, SIDE);
  image.src = URL.createObjectURL(file);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  return image;
}

function sharesOf(pixels: Uint8ClampedArray): { dark: number; light: number } {
  const lights: number[] = [];
  for (let at = 0; at < pixels.length; at += 4) {
    const [red = 0, green = 0, blue = 0, alpha = 0] = pixels.subarray(at, at + 4);
    if (alpha > 255 - CLEAR_ALPHA) lights.push(0.3 * red + 0.59 * green + 0.11 * blue);
  }
  const share = (isOne: (light: number) => boolean) =>
    lights.filter(isOne).length / Math.max(1, lights.length);
  return { dark: share((light) => light < DARK), light: share((light) => light > LIGHT) };
}

/** Read from the file's own bytes: what a page has drawn from another address may not be read back. */
async function lookAt(url: string): Promise<Ground> {
  const file = await (await fetch(url)).blob();
  const picture = await (file.type === 'image/svg+xml'
    ? drawingIn(file)
    : createImageBitmap(file, { resizeWidth: SIDE, resizeHeight: SIDE }));
  const brush = new OffscreenCanvas(SIDE, SIDE).getContext('2d', { willReadFrequently: true });
  if (!brush) return null;
  brush.drawImage(picture, 0, 0, SIDE, SIDE);
  const ends = [0, SIDE - 1];
  const corners = ends.flatMap((x) => ends.map((y) => [...brush.getImageData(x, y, 1, 1).data]));
  if (corners.every(([, , , alpha = 255]) => alpha < CLEAR_ALPHA))
    return sharesOf(brush.getImageData(0, 0, SIDE, SIDE).data);
  const [first = []] = corners;
  const isOne = corners.every((corner) =>
    corner.every((value, at) => Math.abs(value - (first[at] ?? 0)) <= SAME_COLOUR),
  );
  const [red = 0, green = 0, blue = 0] = first.map((value) => value / 255);
  return isOne ? { colour: rgbToHex([red, green, blue]) } : null;
}

export async function findGround(url: string): Promise<void> {
  if (!grounds.has(url)) grounds.set(url, await lookAt(url).catch(() => null));
}

/** Looks at those of the user's pictures that may be cut out. */
export async function findGrounds(pictures: readonly { path: string; url: string | null }[]): Promise<void> {
  const mayBeCutOut = pictures.filter(({ path }) => !PHOTO.test(path));
  await Promise.all(mayBeCutOut.flatMap(({ url }) => (url ? [findGround(url)] : [])));
}

export function isCutOut(url: string | null): boolean {
  const ground = url === null ? null : grounds.get(url);
  return ground ? 'dark' in ground : false;
}

/** What a logo needs behind it: its own colour, or one on which it can be read. */
export function plateFor(url: string, isOnDark: boolean): string | undefined {
  const ground = grounds.get(url);
  if (!ground) return undefined;
  if ('colour' in ground) return ground.colour;
  if (isOnDark) return ground.dark >= SHARES.dark ? '#ffffff' : undefined;
  return ground.light >= SHARES.light ? '#1d2023' : undefined;
}
