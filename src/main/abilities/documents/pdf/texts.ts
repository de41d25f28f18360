// The texts that stand beside each other on a page, such as the columns of a newspaper. Each is read to its end before the next.
import type { PdfTextItem } from './lines.ts';

/** Fewer lines are one cell of a table, or a caption. */
const MIN_LINES = 4;
const PROSE_LINE_CHARS = 20;

/** Runs that were written one below the other. */
class Stretch {
  readonly runs: PdfTextItem[] = [];
  #top = -Infinity;
  #bottom = Infinity;

  add(runs: readonly PdfTextItem[]): void {
    for (const run of runs) {
      this.runs.push(run);
      this.#top = Math.max(this.#top, run.y);
      this.#bottom = Math.min(this.#bottom, run.y);
    }
  }

  /** What of both is equally high on the page, if one lies to the left of the other there. */
  beside(other: Stretch): [PdfTextItem[], PdfTextItem[]] | null {
    const top = Math.min(this.#top, other.#top);
    const bottom = Math.max(this.#bottom, other.#bottom);
    const isShared = ({ y }: PdfTextItem) => y >= bottom && y <= top;
    const two = other.runs.filter(isShared);
    const start = two.reduce((least, { x }) => Math.min(least, x), Infinity);
    const end = two.reduce((most, { x, w }) => Math.max(most, x + w), -Infinity);
    // A page may have thousands of both, and most often one of the first runs tells.
    const isAside =
      this.runs.every((run) => !isShared(run) || run.x + run.w <= start) ||
      this.runs.every((run) => !isShared(run) || run.x >= end);
    const one = isAside ? this.runs.filter(isShared) : [];
    return one.length > 0 && two.length > 0 ? [one, two] : null;
  }
}

const linesOf = (runs: readonly PdfTextItem[]) => new Set(runs.map(({ y }) => Math.round(y)));

const isProse = (runs: readonly PdfTextItem[]) =>
  runs.map(({ str }) => str).join('').length >= PROSE_LINE_CHARS * linesOf(runs).size;

/** Short texts are a table or a form, and so are those that share their lines, unless both are prose. */
function areSeparate([one, other]: [PdfTextItem[], PdfTextItem[]]): boolean {
  const [lines, others] = [linesOf(one), linesOf(other)];
  const fewest = Math.min(lines.size, others.size);
  const shared = [...lines].filter((y) => [y - 1, y, y + 1].some((near) => others.has(near)));
  const prose = [one, other].filter(isProse).length;
  return fewest >= MIN_LINES && prose > (shared.length >= fewest / 2 ? 1 : 0);
}

/** A file holds its runs in the order in which they were written. One that lies higher on the page may begin another text. */
export function textsOn(items: readonly PdfTextItem[]): PdfTextItem[][] {
  const stretches: Stretch[] = [];
  let above: PdfTextItem | undefined;
  for (const item of items) {
    if (!item.str.trim()) continue;
    if (!above || item.y - above.y > 2 * item.h) stretches.push(new Stretch());
    stretches.at(-1)?.add([item]);
    above = item;
  }
  const texts: Stretch[] = [];
  for (const stretch of stretches) {
    const last = texts.at(-1);
    const beside = last?.beside(stretch);
    if (!last || (beside && areSeparate(beside))) texts.push(stretch);
    else (texts.findLast((text) => !text.beside(stretch)) ?? last).add(stretch.runs);
  }
  return texts.map(({ runs }) => runs);
}
