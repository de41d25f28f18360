// What the pages of a PDF bear at their top and bottom, such as the title of a book and the page's number. Nobody who
// reads aloud says it, least of all in the middle of a sentence.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { medianHeight, type PdfTextItem } from './lines.ts';

/** Fewer may begin or end alike by chance. */
const LEAST_PAGES = 3;
const LONGEST = 200;
/** In larger letters than most of the page, it is a heading. */
const HEADING_HEIGHT = 1.1;

type Page = readonly PdfTextItem[];

/** The runs on the line of the first one. */
function firstLine([first, ...others]: Page, usualHeight: number): PdfTextItem[] {
  if (!first) return [];
  const line = [first, ...others.filter(({ y }) => Math.abs(y - first.y) < usualHeight / 2)];
  return line.some(({ h }) => h > HEADING_HEIGHT * usualHeight) ? [] : line;
}

function edgesOf(page: Page): PdfTextItem[][] {
  const fromTop = page.filter(({ str }) => str.trim()).toSorted((one, other) => other.y - one.y);
  const usualHeight = medianHeight(fromTop.map(({ h }) => h));
  return [fromTop, fromTop.toReversed()].map((runs) => firstLine(runs, usualHeight));
}

/** The line as it stands, and with each of its numbers as one that counts the pages; always with its place. */
function formsOf(line: Page, page: number): string[] {
  const inOrder = line.toSorted((one, other) => one.x - other.x).map(({ str }) => str);
  const text = westernDigits(inOrder.join('')).replace(/\s/g, '');
  if (text === '' || text.length > LONGEST) return [];
  const counting = [...text.matchAll(/\d+/g)].map(
    ({ 0: number, index }) =>
      `${text.slice(0, index)}#${Number(number) - page}#${text.slice(index + number.length)}`,
  );
  const place = Math.round(line[0]?.y ?? 0);
  return [text, ...counting].map((form) => `${place} ${form}`);
}

export function withoutRunningLines(pages: readonly Page[]): PdfTextItem[][] {
  const edges = pages.flatMap((page, at) =>
    edgesOf(page).map((line) => ({ at, line, forms: formsOf(line, at) })),
  );
  const bearers = new Map<string, Set<number>>();
  for (const { at, forms } of edges)
    for (const form of forms) bearers.set(form, (bearers.get(form) ?? new Set()).add(at));
  const isRunning = (form: string) => (bearers.get(form)?.size ?? 0) >= LEAST_PAGES;
  // The first page may begin with the title, or with what the columns of a table are called. That is said once.
  const [, ...later] = edges;
  const running = new Set(later.filter(({ forms }) => forms.some(isRunning)).flatMap(({ line }) => line));
  return pages.map((page) => page.filter((run) => !running.has(run)));
}
