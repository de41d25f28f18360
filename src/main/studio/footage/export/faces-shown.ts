// Who is seen in the frames of an edit. A logo that stays for long keeps off them all.
import type { Box, EDL } from '../../../../shared/video/footage/edl.ts';
import { cropAt } from '../../../../shared/video/footage/follow-face.ts';
import type { ResolvedEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import { inFrame } from '../edits/picture.ts';
import { facesOver } from '../opening/find-focus.ts';

/** In time order. Times are in the edited video, and boxes in shares of its frame. */
export type FacesShown = readonly { ms: number; faces: readonly Box[] }[];

/** Without a logo nobody is looked for. */
export async function facesShown(
  edl: EDL,
  { overlays, segments }: ResolvedEdl,
  signal?: AbortSignal,
): Promise<FacesShown> {
  if (!overlays.some(({ t }) => t === 'logo')) return [];
  const looks = await facesOver(edl, signal);
  const own = segments.filter(({ sourceId }) => sourceId === edl.sources[0]?.id);
  return own.flatMap(({ inMs, outMs, recStartMs, crop, dest, follow = [] }) =>
    looks
      .filter(({ ms }) => inMs <= ms && ms < outMs)
      .map(({ ms, faces }) => ({
        ms: recStartMs + ms - inMs,
        faces: faces.map((face) => inFrame(face, { crop: cropAt(crop, follow, ms), dest })),
      })),
  );
}
