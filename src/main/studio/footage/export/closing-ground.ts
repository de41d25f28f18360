// The colour that a closing page stands on: a light or a dark tone of the picture before it, on which letters read well.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { hexToOklch, oklchToHex } from '../../../../shared/video/colour/oklch.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { ResolvedEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import { logger } from '../../../core/log/logger.ts';
import { withReadingPage } from '../../media/recordings/reading-page.ts';

const log = logger('footage');

/** For a picture of at least that lightness, and for a darker one. */
const [LIGHT, DARK] = [
  { from: 0.55, l: 0.93, strongest: 0.04 },
  { l: 0.28, strongest: 0.06 },
];
const BEFORE_END_MS = 200;

/** Undefined without a closing page, and where the recording cannot be looked at. */
export async function closingGround(
  { sources }: EDL,
  { overlays, segments }: ResolvedEdl,
): Promise<string | undefined> {
  const last = segments.at(-1);
  const source = sources.find(({ id }) => id === last?.sourceId);
  if (!last || !source || !overlays.some(({ t, mode }) => t === 'end_card' && mode === 'card'))
    return undefined;
  try {
    const colour = await withReadingPage(async (page) => {
      await page.ask('openVideo', page.grant(source.path), source.turn);
      return page.ask('averageColour', Math.max(last.inMs, last.outMs - BEFORE_END_MS));
    });
    const seen = hexToOklch(colour);
    if (!seen) return undefined;
    const { l, strongest } = seen.l >= LIGHT.from ? LIGHT : DARK;
    return oklchToHex({ l, c: Math.min(strongest, seen.c), h: seen.h });
  } catch (error) {
    log.warn(`the closing page has no colour of the recording: ${errorMessage(error)}`);
    return undefined;
  }
}
