// What each page of a planned video looks like. They are drawn for it, so nobody has to wait for the file to see them.
import { roundTo } from '../../../shared/basics/numbers.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';
import { platform } from '../../../platform/current.ts';
import { encodePng } from '../../abilities/documents/pictures/png.ts';
import { revokeMedia } from './media/grants.ts';
import { closeAll } from './pages/open-page.ts';
import { type Capture, openRenderWindow } from './pages/paint-page.ts';
import { storyboardRequest } from './render-video.ts';

const SHORT_SIDE = 360;
const JPEG_QUALITY = 75;
/** Of a longer video, as many that lie evenly apart. */
const MOST_PAGES = 16;
/** By then all of a page has come in, and what fades out at the end of a video is still there. */
const COMPLETE = 0.75;

export interface PagePicture {
  /** When it is seen, in seconds. */
  at: number;
  dataUrl: string;
}

const even = (length: number) => 2 * Math.round(length / 2);

function smaller(timeline: Timeline): Timeline {
  const { width, height } = timeline;
  const scale = SHORT_SIDE / Math.min(width, height);
  return { ...timeline, width: even(width * scale), height: even(height * scale) };
}

/** For each page the frame that shows it best. */
function completeFrames({ scenes }: Timeline): number[] {
  const frames = scenes.map(({ start, dur }, index) => {
    const end = scenes[index + 1]?.start ?? start + dur;
    return Math.floor(start + COMPLETE * (end - start));
  });
  const step = Math.max(1, frames.length / MOST_PAGES);
  return frames.filter((_, index) => Math.floor(index / step) !== Math.floor((index - 1) / step));
}

/** Blue, green, red and alpha become red, green and blue. */
function pngOf({ bytes, isPng, width, height }: Capture): Uint8Array {
  if (isPng) return bytes;
  const pixels = new Uint8Array(width * height * 3);
  for (let from = 0, to = 0; to < pixels.length; from += 4, to += 3)
    pixels.set([bytes[from + 2] ?? 0, bytes[from + 1] ?? 0, bytes[from] ?? 0], to);
  return encodePng(pixels, width, height, 3);
}

export async function picturesOfPages(project: VideoProject, planned: Timeline): Promise<PagePicture[]> {
  const timeline = smaller(planned);
  // Its subtitles take room.
  const audio = { sfx: false, voiceover: planned.scenes.some(({ vo }) => vo) };
  const { grants, ...spec } = storyboardRequest({ project, timeline, outPath: '', audio });
  const { width, height, fps } = spec;
  const page = await openRenderWindow(width, height);
  try {
    await page.load({ kind: spec.kind, payload: spec.payload, width, height, fps });
    const pictures: PagePicture[] = [];
    for (const frame of completeFrames(timeline)) {
      const drawn = await platform().images.decode(pngOf(await page.capture(frame)));
      // Below it stand the rows that carry the frame's number.
      const jpeg = await drawn?.crop({ x: 0, y: 0, width, height }).toJpeg(JPEG_QUALITY);
      if (!jpeg) continue;
      const dataUrl = `data:image/jpeg;base64,${jpeg.toString('base64')}`;
      pictures.push({ at: roundTo(frame / fps, 1), dataUrl });
    }
    return pictures;
  } finally {
    await closeAll([page.win]);
    revokeMedia(grants ?? []);
  }
}
