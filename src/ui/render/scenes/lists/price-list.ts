// Points such as "Half day: £30" or "Saturday: 9 am to 1 pm". What they cost, or when they are, stands at the end of the line;
// where one has no room for that, all have it below.
import { sum } from '../../../../shared/basics/numbers.ts';
import { makeEl, setStyles } from '../../drawing/elements.ts';
import type { TemplateContext } from '../template.ts';
import { matchTexts, ONE_GO_SHARE } from '../text.ts';

const PAIR = /^(.*\S:)\s+(.+)$/su;
/** One may be a sentence: "The rule: no more than 2". */
const LEAST_FIGURES = 2;
/** Two lines each could be as large as that, as a share of the content's height for each point. */
const ON_TWO_LINES = 0.28;
/** How much smaller than that the points may be on one. */
const ON_ONE_LINE = 0.6;
/** How far apart both may stand, in widths of an "m". On a wide stage nobody could tell what belongs together. */
const WIDEST_GAP = 4;

const parted = (text: string) => PAIR.exec(text)?.slice(1) ?? [];

export const isPriceList = (points: readonly string[]) =>
  points.filter((text) => /\p{Nd}/u.test(parted(text)[1] ?? '')).length >= LEAST_FIGURES;

function splitPoints(texts: readonly HTMLElement[]) {
  if (!isPriceList(texts.map(({ textContent }) => textContent))) return [];
  return texts.flatMap((el) => {
    const [name, price] = parted(el.textContent);
    return name && price ? [{ el, name, price }] : [];
  });
}

/** Gives the points of a list, which may stand in columns, one size. */
export function matchPoints(
  context: TemplateContext,
  texts: readonly HTMLElement[],
  max: number,
  columns = 1,
): void {
  const rows = splitPoints(texts).map(({ el, name, price }) => {
    el.replaceChildren();
    setStyles(el, { display: 'flex', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: '0.4em' });
    return { el, name: makeEl('span', '', el, name), price: makeEl('span', '', el, price) };
  });
  const least = (ON_ONE_LINE * ON_TWO_LINES * context.g.h * columns) / texts.length;
  const share = columns > 1 ? ONE_GO_SHARE : undefined;
  matchTexts(context, texts, max, rows.length > 0 ? { least } : { share });
  if (rows.some(({ name, price }) => price.offsetTop > name.offsetTop))
    for (const { price } of rows) price.style.flexBasis = '100%';
  const widths = rows.map(({ name, price }) => sum([name, price].map(({ offsetWidth }) => offsetWidth)));
  for (const { el } of rows) el.style.maxWidth = `calc(${Math.max(...widths)}px + ${WIDEST_GAP}em)`;
}
