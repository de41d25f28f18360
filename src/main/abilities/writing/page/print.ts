// How a document is printed: on no more pages than it needs, and with a footer only where there are pages to count.

/** Prints the page once, in closer lines if asked, and with a footer if given. */
type Print = (isTight: boolean, footer?: string) => Promise<Uint8Array>;

/** In a longer document, nobody minds the last page. */
const MOST_TO_TIGHTEN = 4;

const pagesIn = (pdf: Uint8Array) =>
  Buffer.from(pdf)
    .toString('latin1')
    .match(/\/Type\s*\/Page\b/g)?.length ?? 0;

/** A last page with a line or two is spared by setting the text a little closer. */
export async function printFitting(print: Print, footer?: string): Promise<Uint8Array> {
  const usual = await print(false, footer);
  const pages = pagesIn(usual);
  if (pages > MOST_TO_TIGHTEN) return usual;
  const tight = pages > 1 ? await print(true, footer) : usual;
  const isTight = pagesIn(tight) < pages;
  const chosen = isTight ? tight : usual;
  return footer !== undefined && pagesIn(chosen) === 1 ? print(isTight) : chosen;
}
