// The user's own pictures and clips, as the scenes may show them.
import { extname, parse, resolve } from 'node:path';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { VideoAsset } from '../../../../shared/video/project.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { clipFacts } from '../../../abilities/files/browsing/clip-facts.ts';
import { photoDate } from '../../../abilities/files/browsing/photo-date.ts';

const IMAGES: readonly string[] = ['.png', '.jpg', '.jpeg', '.webp', '.gif', '.bmp', '.svg'];
const CLIPS: readonly string[] = ['.mp4', '.m4v', '.mov', '.webm', '.mkv'];
const MAX_ASSETS = 24;
const LABEL_MAX = 60;

export function assetKind(path: string): VideoAsset['kind'] | null {
  const extension = extname(path).toLowerCase();
  if (IMAGES.includes(extension)) return 'image';
  return CLIPS.includes(extension) ? 'video' : null;
}

/** Null when the picture does not say. */
async function imageSize(path: string): Promise<{ width: number; height: number } | null> {
  const { imageSizeFromFile } = await import('image-size/fromFile');
  const {
    width,
    height,
    orientation = 1,
  } = await imageSizeFromFile(path).catch(() => ({
    width: 0,
    height: 0,
    orientation: 1,
  }));
  if (!width || !height) return null;
  // A camera held upright stores its picture lying down.
  return orientation > 4 ? { width: height, height: width } : { width, height };
}

export async function measure({
  path,
  kind,
}: Pick<VideoAsset, 'path' | 'kind'>): Promise<Partial<VideoAsset>> {
  if (kind === 'image') {
    const [size, taken] = await Promise.all([imageSize(path), photoDate(path)]);
    return { ...size, ...(taken && { taken }) };
  }
  const { seconds, size, taken } = await clipFacts(path);
  return { ...(seconds !== null && { durationSec: roundTo(seconds, 1) }), ...size, ...(taken && { taken }) };
}

/** Files that are missing, or neither a picture nor a clip, are left out. */
export async function assetsFrom(paths: readonly string[] = []): Promise<VideoAsset[]> {
  const assets: VideoAsset[] = [];
  for (const given of paths) {
    const path = resolve(given);
    const kind = assetKind(path);
    if (assets.length === MAX_ASSETS) break;
    if (!kind || !statOrNull(path)?.isFile()) continue;
    const label = cutText(parse(path).name.replace(/[_-]+/g, ' ').trim(), LABEL_MAX) || 'picture';
    assets.push({ id: `a${assets.length + 1}`, kind, path, label, ...(await measure({ path, kind })) });
  }
  return assets;
}
