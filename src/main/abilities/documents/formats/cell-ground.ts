// The colour behind a cell of a Word table.

const GROUND = /<w:shd\b[^<>]*\/>/;
/** What may follow it in the list of a cell's traits, which has a fixed order. */
const BEHIND_GROUND = /(?=<w:(?:noWrap|tcMar|textDirection|tcFitText|vAlign|hideMark)\b|<\/w:tcPr>)/;

/** Both take the cell's `w:tcPr` as it is written. */
export const groundOf = (look: string) => GROUND.exec(look)?.[0] ?? '';
export const withGround = (look: string, ground: string) =>
  look.replace(GROUND, '').replace(BEHIND_GROUND, ground);
