// Small copies of the user's pictures, so that the model can see what it writes about.
import { readFile } from 'node:fs/promises';
import type { AgentImage } from '../../../../shared/agent/action.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { platform } from '../../../../platform/current.ts';
import { declaredPixels, MAX_PIXELS } from '../../../abilities/documents/pictures/picture-size.ts';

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

/** With the ids of those that could be read, in the same order. */
export async function picturesOf(
  assets: readonly VideoAsset[],
): Promise<{ ids: string[]; images: AgentImage[] }> {
  const found: { ids: string[]; images: AgentImage[] } = { ids: [], images: [] };
  for (const { id, path } of assets.filter(({ kind }) => kind === 'image').slice(0, MOST_PICTURES)) {
    const image = await smallCopy(path).catch(() => null);
    if (!image) continue;
    found.ids.push(id);
    found.images.push(image);
  }
  return found;
}
