// Where captions may stand: clear of the edges, and of what players draw over a tall video.

export interface FrameSize {
  width: number;
  height: number;
}

interface Margins {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

/** By the widest aspect that each row is for; top and bottom are shares of the height, left and right of the width. */
const SAFE_MARGINS: readonly { below: number; share: Margins }[] = [
  { below: 0.7, share: { top: 0.11, bottom: 0.2, left: 0.07, right: 0.14 } },
  { below: 0.95, share: { top: 0.07, bottom: 0.13, left: 0.07, right: 0.07 } },
  { below: 1.1, share: { top: 0.07, bottom: 0.11, left: 0.07, right: 0.07 } },
  { below: Infinity, share: { top: 0.07, bottom: 0.09, left: 0.07, right: 0.07 } },
];

/** In pixels. */
export function captionSafeArea(width: number, height: number): Margins {
  const { top, bottom, left, right } = SAFE_MARGINS.find(({ below }) => width / height < below)?.share ?? {
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
  };
  return {
    top: Math.round(top * height),
    bottom: Math.round(bottom * height),
    left: Math.round(left * width),
    right: Math.round(right * width),
  };
}

/** The size of the type as a share of the frame's shorter side. */
export function captionTypeShare({ width, height }: FrameSize): number {
  const aspect = width / height;
  return aspect < 0.7 ? 0.062 : aspect < 1.1 ? 0.058 : 0.052;
}
