// What a logo or a cut-out picture stands on: nothing, or one colour that reaches its corners. It is looked up before any
// scene is laid out.

import { rgbToHex } from '../../../../shared/video/colour/oklch.ts';

/** Below this, of 255, the corners of a picture are clear. */
const CLEAR_ALPHA = 32;
/** By how much, of 255, corners of one colour differ at most. */
const SAME_COLOUR = 12;
/** To how many pixels a picture is shrunk to look at its corners and parts. */
const SIDE = 192;
/** A photo's corners say nothing of it, and large files take long to read. */
const PHOTO = /\.jpe?g$/i;

/** Of 255: what is darker cannot be seen on a dark stage, and what is lighter on a light one. */
const [DARK, LIGHT] = [90, 215];
/** A part of a logo is seen when as much of it stands out: a badge by the letters in it. */
const STANDS_OUT = 0.05;
/** Of all that a logo shows, how much may be lost. */
const MAY_BE_LOST = 0.05;

/** What lies behind a logo. */
export type Behind = 'dark' | 'light';

/** A clear one says where some of it could not be seen. */
type Ground = { isLostOn: Record<Behind, boolean> } | { colour: string } | null;

const grounds = new Map<string, Ground>();

/** A drawing can be shrunk only as an image of the page. */
async function drawingIn(file: Blob): Promise<HTMLImageElement> {
  const image = new Image(SIDE, SIDE);
  image.src = URL.createObjectURL(file);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  return image;
}

/** The parts of a drawing that do not touch each other, such as its letters, each as the light of its pixels. */
function partsOf({ data, width }: ImageData): number[][] {
  const lights = new Map<number, number>();
  for (let at = 0; at < data.length; at += 4) {
    const [red = 0, green = 0, blue = 0, alpha = 0] = data.subarray(at, at + 4);
    if (alpha > 127) lights.set(at / 4, 0.3 * red + 0.59 * green + 0.11 * blue);
  }
  const left = new Set(lights.keys());
  return [...lights.keys()].flatMap((first) => {
    if (!left.delete(first)) return [];
    const part = [first];
    // It grows while it is gone through.
    for (const at of part)
      part.push(...[at - width, at - 1, at + 1, at + width].filter((next) => left.delete(next)));
    return [part.map((at) => lights.get(at) ?? 0)];
  });
}

function isLost(parts: number[][], isHidden: (light: number) => boolean): boolean {
  const lost = parts.filter((part) => part.filter(isHidden).length > (1 - STANDS_OUT) * part.length);
  return lost.flat().length > MAY_BE_LOST * parts.flat().length;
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
  if (corners.every(([, , , alpha = 255]) => alpha < CLEAR_ALPHA)) {
    const parts = partsOf(brush.getImageData(0, 0, SIDE, SIDE));
    return {
      isLostOn: {
        dark: isLost(parts, (light) => light < DARK),
        light: isLost(parts, (light) => light > LIGHT),
      },
    };
  }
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
  return ground ? 'isLostOn' in ground : false;
}

/** The colour that a logo brings with it. */
export function ownGround(url: string): string | undefined {
  const ground = grounds.get(url);
  return ground && 'colour' in ground ? ground.colour : undefined;
}

/** Whether some of a logo could not be seen there. */
export function isLostOn(url: string, behind: Behind): boolean {
  const ground = grounds.get(url);
  return ground && 'isLostOn' in ground ? ground.isLostOn[behind] : false;
}
