// Small copies of the user's pictures, so that the model can see what it writes about.
import { readFile } from 'node:fs/promises';
import type { AgentImage } from '../../../../shared/agent/action.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { platform } from '../../../../platform/current.ts';
import { declaredPixels, MAX_PIXELS } from '../../../abilities/documents/pictures/picture-size.ts';

/** Moments of one of the user's clips as data addresses, at most so large. */
export const clipStills = new Slot<
  (path: string, times: readonly number[], longestSide: number) => Promise<string[]>
>('clipStills');

const MOST_PICTURES = 12;
const LONGEST_SIDE = 512;
const JPEG_QUALITY = 70;

async function smallCopy(path: string): Promise<AgentImage | null> {
  const bytes = await readFile(path);
  if (declaredPixels(bytes) > MAX_PIXELS) return null;
  const picture = await platform().images.decode(bytes);
  if (!picture) return null;
  const { width, height } = picture.size;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height));
  const small = picture.resize({
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  });
  const dataUrl = `data:image/jpeg;base64,${(await small.toJpeg(JPEG_QUALITY)).toString('base64')}`;
  return { dataUrl, detail: 'low' };
}

/** As shares of a clip, in which the camera may move on. */
const MOMENTS = [0.15, 0.5, 0.85];

interface Seen {
  /** "a1", or "a1 at 4.0s" for a moment of a clip. */
  name: string;
  image: AgentImage;
}

async function seenOf({ id, kind, path, durationSec = 0 }: VideoAsset): Promise<Seen[]> {
  if (kind === 'image') {
    const image = await smallCopy(path);
    return image ? [{ name: id, image }] : [];
  }
  const seconds = MOMENTS.map((share) => share * durationSec);
  const times = seconds.map((second) => 1000 * second);
  const stills = (await clipStills.current?.(path, times, LONGEST_SIDE)) ?? [];
  return stills.map((dataUrl, at) => ({
    name: `${id} at ${seconds[at]?.toFixed(1)}s`,
    image: { dataUrl, detail: 'low' },
  }));
}

/** Those that could be read, in the same order. */
export async function picturesOf(
  assets: readonly VideoAsset[],
): Promise<{ ids: string[]; images: AgentImage[] }> {
  const seen: Seen[] = [];
  for (const asset of assets) {
    if (seen.length >= MOST_PICTURES) break;
    seen.push(...(await seenOf(asset).catch(() => [])));
  }
  return { ids: seen.map(({ name }) => name), images: seen.map(({ image }) => image) };
}
