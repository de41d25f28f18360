// Small copies of the user's pictures, so that the model can see what it writes about.
import { readFile } from 'node:fs/promises';
import type { AgentImage } from '../../../../shared/agent/action.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { platform } from '../../../../platform/current.ts';
import { declaredPixels, MAX_PIXELS } from '../../../abilities/documents/pictures/picture-size.ts';

/** A moment of one of the user's clips as a data address, at most so large. */
export const clipStill = new Slot<
  (path: string, ms: number, longestSide: number) => Promise<string | undefined>
>('clipStill');

const MOST_PICTURES = 12;
const LONGEST_SIDE = 512;
const JPEG_QUALITY = 70;

/** A clip is known by the picture in its middle. */
async function smallCopy({ kind, path, durationSec = 0 }: VideoAsset): Promise<AgentImage | null> {
  if (kind === 'video') {
    const dataUrl = await clipStill.current?.(path, 500 * durationSec, LONGEST_SIDE);
    return dataUrl ? { dataUrl, detail: 'low' } : null;
  }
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

/** With the ids of those that could be read, in the same order. */
export async function picturesOf(
  assets: readonly VideoAsset[],
): Promise<{ ids: string[]; images: AgentImage[] }> {
  const found: { ids: string[]; images: AgentImage[] } = { ids: [], images: [] };
  for (const asset of assets.slice(0, MOST_PICTURES)) {
    const image = await smallCopy(asset).catch(() => null);
    if (!image) continue;
    found.ids.push(asset.id);
    found.images.push(image);
  }
  return found;
}
