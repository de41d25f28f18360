// What a saved video looks like where something was laid over it. Whether a name stands under its person can only be seen.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import { grabStills } from '../../media/frames/look-at-video.ts';
import type { EditExport } from '../export/export-edit.ts';

const log = logger('footage');

const MOST = 4;
/** Names first: they are wrong where they look right. */
const SHOWN: readonly TemplateId[] = [
  'lower_third',
  'logo',
  'title_overlay',
  'stat_callout',
  'image_focus',
  'end_card',
];

export const LOOK =
  'Pictures of it are attached: see that all stands where it should, and each name under its person.';

export async function picturesOf({
  ok,
  result: { resolved, outputPath, stats },
}: EditExport): Promise<NonNullable<ToolResult['images']>> {
  const drawn = SHOWN.flatMap((kind) => resolved.overlays.filter(({ t }) => t === kind));
  const moments = drawn
    .slice(0, MOST)
    .map(({ id, startMs, endMs }) => Math.round(stats?.places?.get(id)?.ms ?? (startMs + endMs) / 2));
  if (!ok || !outputPath || moments.length === 0) return [];
  try {
    const times = [...new Set(moments)].toSorted((one, other) => one - other);
    const stills = await grabStills(outputPath, times);
    return stills.map(({ ms, dataUrl }) => ({
      dataUrl,
      detail: 'low',
      name: `the saved video at ${Math.round(ms / 1000)}s`,
    }));
  } catch (error) {
    log.warn(`no pictures of the saved video: ${errorMessage(error)}`);
    return [];
  }
}
