// Where a graphic over a recording may be asked to stand. Left and right are those of the picture, in every language.
export const OVERLAY_POSITIONS = [
  'top',
  'bottom',
  'left',
  'right',
  'center',
  'top_left',
  'top_right',
  'bottom_left',
  'bottom_right',
] as const;

export type OverlayPosition = (typeof OVERLAY_POSITIONS)[number];

/** "Top right" is "top_right". */
export const positionNamed = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
