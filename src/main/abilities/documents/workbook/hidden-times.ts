// Times below zero, such as the hours that somebody still owes. Excel shows "####" for them, unless the whole workbook counts
// its days from 1904; dates that are copied out of such a one are then four years off.
import { readArchive } from '../../../core/archive/read-zip.ts';
import { bookOf } from './formulas/book.ts';
import { DateCells } from './dates.ts';
import { layoutOf, partsOf, partText } from './package.ts';
import { placedCells } from './placed-cells.ts';

/** What to do about them in a workbook that has just been made. Empty where there are none. */
export function hiddenTimesNote(bytes: Buffer): string {
  const parts = partsOf(bytes, readArchive);
  const layout = layoutOf(parts);
  const dates = new DateCells(partText(parts, layout.styles), partText(parts, layout.workbook));
  const { sheets, formulas } = bookOf(parts, layout);
  for (const [sheet, { path, name }] of layout.sheets.entries()) {
    const times = new Set(
      Array.from(placedCells(partText(parts, path))).flatMap((cell) => (dates.isTime(cell) ? cell.ref : [])),
    );
    const hidden = sheets[sheet]?.cells.filter(
      ({ ref, value }) => typeof value === 'number' && value < 0 && times.has(ref),
    );
    const refs = new Set(hidden?.map(({ ref }) => ref));
    const found = formulas.filter((each) => each.sheet === sheet && refs.has(each.ref));
    const first = found.find(({ formula }) => formula.kind === 'difference') ?? found[0];
    if (!first) continue;
    const place = layout.sheets.length > 1 ? `${name}!${first.ref}` : first.ref;
    return `Excel shows "####" for a time below zero, such as ${place}. Create the workbook again with such differences in hours, here =ROUND((${first.text})*24,2), and with all that is made of them.`;
  }
  return '';
}
