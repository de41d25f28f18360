// The paper that a document is made for, and the room that its margins leave.

/** In millimetres, upright. */
const SIZES = {
  A3: { width: 297, height: 420 },
  A4: { width: 210, height: 297 },
  A5: { width: 148, height: 210 },
  A6: { width: 105, height: 148 },
  Letter: { width: 215.9, height: 279.4 },
};

export type Paper = keyof typeof SIZES;

export const PAPERS = Object.keys(SIZES).join(', ');

export const paperNamed = (name: string): Paper | undefined =>
  Object.keys(SIZES).find((paper): paper is Paper => paper.toLowerCase() === name.trim().toLowerCase());

export interface Sheet {
  paper: Paper;
  landscape: boolean;
}

/** On A4, in millimetres. */
export const SIDE_MARGIN = 24;
const POINTS_OF_MILLIMETRE = 72 / 25.4;

/** Of A4, which margins and the largest letters follow. */
export const paperShare = (paper: Paper) => SIZES[paper].width / SIZES.A4.width;

/** In millimetres, as it lies. */
export function sheetSize({ paper, landscape }: Sheet): { width: number; height: number } {
  const { width, height } = SIZES[paper];
  return landscape ? { width: height, height: width } : { width, height };
}

/** Between the margins, in points. */
export function textRoom(sheet: Sheet): { width: number; height: number } {
  const { width, height } = sheetSize(sheet);
  const within = (side: number) =>
    Math.round((side - 2 * SIDE_MARGIN * paperShare(sheet.paper)) * POINTS_OF_MILLIMETRE);
  return { width: within(width), height: within(height) };
}
