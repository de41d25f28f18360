// How much there is to see where graphics over a recording may stand, as long as they stand there.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asNumber } from '../../../../shared/basics/records.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { cropAt } from '../../../../shared/video/footage/follow-face.ts';
import type { FrameFit } from '../../../../shared/video/footage/pieces.ts';
import { recordFrameToSource, type ResolvedEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import { logger } from '../../../core/log/logger.ts';
import { withReadingPage } from '../../media/recordings/reading-page.ts';

const log = logger('footage');

const LOOKS = 5;

/**
 * Parts of the frame, row by row, from 0 for an even one to 1 for a full one. Those of a kind stand in one place, so they
 * have theirs together.
 */
export type DetailShown = Partial<Record<TemplateId, number[][]>>;

const asRows = (value: unknown) => asList(value).map((row) => asList(row).map((part) => asNumber(part)));

/** What is seen in each part at any of the moments, so that a text lies on nothing that comes by. */
const fullestOf = (moments: readonly number[][][]): number[][] =>
  (moments[0] ?? []).map((row, y) =>
    row.map((_, x) => Math.max(...moments.map((moment) => moment[y]?.[x] ?? 0))),
  );

/** What cannot be looked at is left out. */
export async function detailShown(
  { sources }: EDL,
  { overlays, segments, fps, width, height }: ResolvedEdl,
  signal = new AbortController().signal,
): Promise<DetailShown> {
  const graphics = overlays.filter(({ t, mode }) => mode === 'overlay' && t !== 'progress_bar');
  const shots = graphics.flatMap(({ t, startFrame, frames }) =>
    Array.from({ length: LOOKS }, (_, look) => {
      const frame = startFrame + Math.floor(((look + 0.5) * frames) / LOOKS);
      return { t, playing: recordFrameToSource(segments, frame, fps) };
    }),
  );
  const found = new Map<TemplateId, number[][][]>();
  for (const { id: sourceId, path, turn = 0 } of sources) {
    const own = shots.flatMap(({ t, playing }) => {
      if (playing?.segment.sourceId !== sourceId) return [];
      const { segment, sourceMs: ms } = playing;
      const fit: FrameFit = { crop: cropAt(segment.crop, segment.follow ?? [], ms), dest: segment.dest };
      return [{ t, shot: { ms, ...fit } }];
    });
    if (own.length === 0 || signal.aborted) continue;
    try {
      const details = await withReadingPage(async (page) => {
        await page.ask('openVideo', page.grant(path), turn);
        return page.ask(
          'measureDetail',
          own.map(({ shot }) => shot),
          width / height,
        );
      });
      for (const [at, detail] of asList(details).entries()) {
        const t = own[at]?.t;
        if (t) found.set(t, [...(found.get(t) ?? []), asRows(detail)]);
      }
    } catch (error) {
      log.warn(`nothing was looked for under the graphics: ${errorMessage(error)}`);
    }
  }
  return Object.fromEntries(Array.from(found, ([t, moments]) => [t, fullestOf(moments)]));
}
