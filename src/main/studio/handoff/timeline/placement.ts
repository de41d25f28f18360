// How a source's picture lies in the frame, as editors reckon it: a scale, and a move from the centre.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { Reframe } from '../../../../shared/video/footage/edl.ts';
import type { TimelineClip } from './neutral-timeline.ts';

export interface ClipPlacement {
  mode: Reframe['mode'];
  /** Of the source's picture. */
  scale: number;
  /** What is left of it once the editor has made the picture fill or fit the frame. */
  extraScale: number;
  /** In pixels of the frame, to the right and down. */
  dx: number;
  dy: number;
}

export function placement(
  clip: Pick<TimelineClip, 'width' | 'height' | 'crop'>,
  width: number,
  height: number,
  mode: Reframe['mode'],
): ClipPlacement {
  const [w, h] = [Math.max(1, clip.width), Math.max(1, clip.height)];
  const [across, down] = [width / w, height / h];
  if (mode === 'fit') return { mode, scale: Math.min(across, down), extraScale: 1, dx: 0, dy: 0 };

  const { crop } = clip;
  const covering = Math.max(across, down);
  const scale = Math.max(covering, width / (Math.max(crop.w, 1e-6) * w));
  const offset = (start: number, length: number, size: number) =>
    // Adding 0 turns -0 into 0, which scripts would write with its sign.
    roundTo((0.5 - (start + length / 2)) * size * scale, 2) + 0;
  return {
    mode,
    scale,
    extraScale: roundTo(scale / covering, 2) || 1,
    dx: offset(crop.x, crop.w, w),
    dy: offset(crop.y, crop.h, h),
  };
}
