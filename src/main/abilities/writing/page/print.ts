// How a document is printed: on no more pages than it needs, and with a footer only where there are pages to count.
import { CLOSENESS, TIGHT } from '../design/closeness.ts';

/** Prints the page once, as close as asked, and with a footer if given. */
type Print = (closeness: number, footer?: string) => Promise<Uint8Array>;

/** In a longer document, nobody minds the last page. */
const MOST_TO_TIGHTEN = 4;

const pagesIn = (pdf: Uint8Array) =>
  Buffer.from(pdf)
    .toString('latin1')
    .match(/\/Type\s*\/Page\b/g)?.length ?? 0;

/** `most` is how many pages there may be. Where nobody said so, a last page with a line or two is spared by setting the text a little closer. */
export async function printFitting(print: Print, footer?: string, most?: number): Promise<Uint8Array> {
  const usual = await print(0, footer);
  const pages = pagesIn(usual);
  const wanted = most ?? (pages > MOST_TO_TIGHTEN ? pages : Math.max(1, pages - 1));
  const closest = most === undefined ? TIGHT : CLOSENESS.length - 1;
  let closeness = 0;
  let chosen = usual;
  while (pagesIn(chosen) > wanted && closeness < closest) chosen = await print(++closeness, footer);
  if (pagesIn(chosen) > wanted) [closeness, chosen] = [0, usual];
  return footer !== undefined && pagesIn(chosen) === 1 ? print(closeness) : chosen;
}
