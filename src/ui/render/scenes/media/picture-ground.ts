// What a logo or a cut-out picture stands on: nothing, or one colour that reaches its corners. It is looked up before any
// scene is laid out.

/** Below this, of 255, the corners of a picture are clear. */
const CLEAR_ALPHA = 32;
/** By how much, of 255, corners of one colour differ at most. */
const SAME_COLOUR = 12;
/** To how many pixels a picture is shrunk to look at its corners. */
const SIDE = 64;
/** A photo's corners say nothing of it, and large files take long to read. */
const PHOTO = /\.jpe?g$/i;

type Ground = 'clear' | { colour: string } | null;

const grounds = new Map<string, Ground>();

/** A drawing can be shrunk only as an image of the page. */
async function drawingIn(file: Blob): Promise<HTMLImageElement> {
  const image = new Image(SIDE, SIDE);
  image.src = URL.createObjectURL(file);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  return image;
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
  if (corners.every(([, , , alpha = 255]) => alpha < CLEAR_ALPHA)) return 'clear';
  const [first = []] = corners;
  const isOne = corners.every((corner) =>
    corner.every((value, at) => Math.abs(value - (first[at] ?? 0)) <= SAME_COLOUR),
  );
  return isOne ? { colour: `rgb(${first.slice(0, 3).join(' ')})` } : null;
}

export async function findGround(url: string): Promise<void> {
  if (!grounds.has(url)) grounds.set(url, await lookAt(url).catch(() => null));
}

/** Looks at those of the user's pictures that may be cut out. */
export async function findGrounds(pictures: readonly { path: string; url: string | null }[]): Promise<void> {
  const mayBeCutOut = pictures.filter(({ path }) => !PHOTO.test(path));
  await Promise.all(mayBeCutOut.flatMap(({ url }) => (url ? [findGround(url)] : [])));
}

export const isCutOut = (url: string | null) => url !== null && grounds.get(url) === 'clear';

/** The colour around what an opaque logo shows. */
export function groundColour(url: string): string | undefined {
  const ground = grounds.get(url);
  return typeof ground === 'object' ? ground?.colour : undefined;
}
