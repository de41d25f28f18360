// What a saved video looks like: each graphic over it, and the recording in its new shape. Whether a name stands under its
// person, or the frame still has what matters, can only be seen.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { stamp } from '../../media/transcript/clock.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import { grabStills } from '../../media/frames/look-at-video.ts';
import type { EditExport } from '../export/export-edit.ts';

const log = logger('footage');

/** A model is shown no more at a time. */
const MOST = 6;
/** Names first: they are wrong where they look right. */
const SHOWN: readonly TemplateId[] = [
  'lower_third',
  'title_overlay',
  'stat_callout',
  'logo',
  'image_focus',
  'end_card',
];
/** Of the footage. Of one that is cropped, what is left at either end is seen. */
const [MIDDLE, ENDS] = [[0.5], [0.15, 0.85]];

/** What is seen sooner after another picture looks the same. */
const APART_MS = 500;

export const LOOK =
  'Pictures of it are attached. See that no text lies on a face, on writing or on what is shown, that nobody and nothing that matters is cut off, and that each name stands under its person. Mend what does not.';

/** `among` so many videos that are saved together. */
export async function picturesOf(
  { ok, result: { resolved, outputPath, stats } }: EditExport,
  among = 1,
): Promise<NonNullable<ToolResult['images']>> {
  const { segments, overlays } = resolved;
  if (!ok || !outputPath) return [];
  const footageMs = segments.at(-1)?.recEndMs ?? 0;
  const isCropped = segments.some(({ crop }) => crop.w < 1 || crop.h < 1);
  const ofFootage = (isCropped ? ENDS : MIDDLE).map((share) => Math.round(share * footageMs));
  const ofGraphics = SHOWN.flatMap((kind) => overlays.filter(({ t }) => t === kind)).map(
    ({ id, startMs, endMs }) => Math.round(stats?.places?.get(id)?.ms ?? (startMs + endMs) / 2),
  );
  const most = Math.max(1, Math.floor(MOST / among));
  const moments = [...ofGraphics.slice(0, Math.max(1, most - ofFootage.length)), ...ofFootage].slice(0, most);
  try {
    const times = moments
      .toSorted((one, other) => one - other)
      .filter((ms, at, all) => ms - (all[at - 1] ?? -Infinity) >= APART_MS);
    const stills = await grabStills(outputPath, times);
    return stills.map(({ ms, dataUrl }) => ({
      dataUrl,
      detail: 'low',
      name: `${path.basename(outputPath)} at ${stamp(ms)}`,
    }));
  } catch (error) {
    log.warn(`no pictures of the saved video: ${errorMessage(error)}`);
    return [];
  }
}
