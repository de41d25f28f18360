// Gathers a page's positioned runs of text into lines, and each line into cells. Distances are in line heights.
import { raised } from '../extracted-text.ts';
import { sum, upperMedian } from '../../../../shared/basics/numbers.ts';
import { collapseSpaces, countMatches } from '../../../../shared/text/strings.ts';

const DEFAULT_HEIGHT = 10;
const SAME_LINE = { share: 0.45, least: 1.5 };
/** Of a height, and of the narrower width. */
const BELOW = { down: 0.2, shared: 0.5 };
const CELL_GAP = 1.25;
/** Less than the narrowest blank. Some Arabic fonts leave nearly as much between two letters, as in «أكثر». */
const WORD_GAP = 0.16;
const GUESSED_CHAR_WIDTH = 0.5;
const RAISED_BY = 0.15;
const NUMBERS = /^[-−\d, ]+$/;
/** The last one lengthens an Arabic word, or joins it to a foreign one, and counts as no script's. */
const RIGHT_TO_LEFT = /[\p{Script=Arabic}\p{Script=Hebrew}\u0640]/gu;
const LEFT_TO_RIGHT = /[^\P{L}\p{Script=Arabic}\p{Script=Hebrew}\u0640]/gu;
/** The vowels of Arabic and Hebrew, over or under a letter. */
const SIGNS = /^[\u0591-\u05C7\u064B-\u0652\u0670]+$/;
const STOP = /^\s*[.!?]+\s*$/;
/** Such as a number whose last digits are bold, or one with that of a note. */
const INSIDE_NUMBER = /(?<=\p{N})\0(?=\p{N})/gu;
const LEFT_TO_RIGHT_OR_DIGIT = new RegExp(`${LEFT_TO_RIGHT.source}|[0-9]`, 'gu');
/** Browsers write Arabic brackets as they are drawn, so that a word begins with the closing one. */
const TURNED_BRACKETS = /(?<!\S)\)([^()]+)\((?![\p{L}\p{N}])/gu;

/** Behind a Latin word or a number in Arabic text, a full stop or a percent sign lies to its left and is one run with it. */
const ENDS_AT_LEFT = /^([%.,:;!?…،؛؟]+)(?=[\p{L}\p{N}])(.+)/u;

/** In PDF user space: `y` grows upwards. A width or height of 0 is unknown. */
export interface PdfTextItem {
  str: string;
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Where something begins and ends on its line. */
export interface Extent {
  x: number;
  end: number;
}

export interface Line {
  y: number;
  height: number;
  /** From left to right. */
  cells: (Extent & { text: string })[];
  rightToLeft: boolean;
}

/** The upper of the two middle values, or the default height. */
export function medianHeight(heights: readonly number[]): number {
  return upperMedian(heights) || DEFAULT_HEIGHT;
}

/**
 * Each run is in reading order already, but they lie from left to right. So the stretches that read from the right are
 * turned round: all of the cell when the line reads that way, with the other direction's stretches kept as they are.
 * Numbers alone are no such stretch: in Arabic, the 9 of "9 – 17" stands at the right.
 */
function inReadingOrder(runs: readonly string[], rightToLeft: boolean): string[] {
  const pieces = runs.join('\0').replace(INSIDE_NUMBER, '').split('\0');
  const ordered = rightToLeft
    ? pieces.toReversed().map((piece) => piece.replace(ENDS_AT_LEFT, '$2$1'))
    : [...pieces];
  const [own, other] = rightToLeft ? [RIGHT_TO_LEFT, LEFT_TO_RIGHT_OR_DIGIT] : [LEFT_TO_RIGHT, RIGHT_TO_LEFT];
  let stretch: { from: number; to: number } | undefined;
  function turnRound(): void {
    const turned = ordered.slice(stretch?.from, stretch?.to).reverse();
    if (stretch && /\p{L}/u.test(turned.join(''))) ordered.splice(stretch.from, turned.length, ...turned);
    stretch = undefined;
  }
  for (const [index, piece] of ordered.entries()) {
    if (countMatches(piece, own) > 0) turnRound();
    else if (countMatches(piece, other) > 0) stretch = { from: stretch?.from ?? index, to: index + 1 };
  }
  turnRound();
  return ordered;
}

/** Such as the number of a note. One in a cell of its own merely has smaller letters than what is beside it. */
function isRaised(run: PdfTextItem, { y, height }: Pick<Line, 'y' | 'height'>): boolean {
  return NUMBERS.test(run.str) && run.h > 0 && run.h < height && run.y - y > RAISED_BY * height;
}

function toCells(
  runs: readonly PdfTextItem[],
  { y, height }: Pick<Line, 'y' | 'height'>,
  readsFromRight: (runs: readonly PdfTextItem[]) => boolean,
): Line['cells'] {
  const cells: { x: number; end: number; runs: PdfTextItem[] }[] = [];
  for (const run of runs.toSorted((first, second) => first.x - second.x)) {
    const { str, x, w } = run;
    const end = x + (w > 0 ? w : str.length * height * GUESSED_CHAR_WIDTH);
    const open = cells.at(-1);
    if (!open || x - open.end > CELL_GAP * height) {
      cells.push({ x, end, runs: [run] });
      continue;
    }
    // Beside large letters, a blank between small ones is no narrower.
    const least = Math.min(run.h || height, open.runs.at(-1)?.h || height);
    if (x - open.end > WORD_GAP * least) open.runs.push({ ...run, str: ' ' });
    open.runs.push(run);
    open.end = Math.max(open.end, end);
  }
  return cells.map(({ x, end, runs: within }) => {
    const pieces = within.map((run) =>
      within.length > 1 && isRaised(run, { y, height }) ? raised(run.str) : run.str,
    );
    const text = collapseSpaces(inReadingOrder(pieces, readsFromRight(within)).join(''));
    return {
      x,
      end,
      text: text.replace(TURNED_BRACKETS, '($1)'),
    };
  });
}

/** Since they read from the right, a sign that is written by itself comes before its letter. */
function withSigns(items: readonly PdfTextItem[]): PdfTextItem[] {
  let signs = '';
  return items.flatMap((item) => {
    if (SIGNS.test(item.str.trim())) {
      signs = item.str.trim() + signs;
      return [];
    }
    const whole = { ...item, str: item.str + signs };
    signs = '';
    return whole;
  });
}

/**
 * pdf.js joins the Arabic words on both sides of a full stop, which then lies within their run. It goes behind the word
 * that ends nearest to it.
 */
function withStopsInside(runs: readonly PdfTextItem[]): PdfTextItem[] {
  const stops = runs.filter(({ str }) => STOP.test(str)).toSorted((one, other) => one.x - other.x);
  const placed = new Set<PdfTextItem>();
  const whole = runs.map((run) => {
    if (stops.length === 0 || countMatches(run.str, RIGHT_TO_LEFT) === 0) return run;
    const end = run.x + run.w;
    const wordEnds = [...run.str.matchAll(/(?<=\S)\s/g)].map(({ index }) => index);
    let { str } = run;
    // From the left, where the run ends, so that the places before it stay.
    for (const stop of stops.filter(({ x, w }) => x > run.x && x + w < end)) {
      const place = ((end - stop.x - stop.w) / run.w) * run.str.length;
      const [nearest] = wordEnds.toSorted((one, other) => Math.abs(one - place) - Math.abs(other - place));
      if (nearest === undefined) continue;
      str = str.slice(0, nearest) + stop.str.trim() + str.slice(nearest);
      placed.add(stop);
    }
    return { ...run, str };
  });
  return whole.filter((run) => !placed.has(run));
}

/** Whether a text stands right below another, and not behind it. Letters may overlap a little, and some are drawn twice. */
function isBelow(run: PdfTextItem, above: PdfTextItem): boolean {
  const shared = Math.min(run.x + run.w, above.x + above.w) - Math.max(run.x, above.x);
  return above.y - run.y > BELOW.down * run.h && shared > BELOW.shared * Math.min(run.w, above.w);
}

/** From the top of the page down. */
export function toLines(items: readonly PdfTextItem[]): Line[] {
  const runs = withSigns(items.filter(({ str }) => str.trim())).sort(
    (first, second) => second.y - first.y || first.x - second.x,
  );
  const usualHeight = medianHeight(runs.map(({ h }) => h).filter((height) => height > 0));
  const lines: { y: number; height: number; runs: PdfTextItem[] }[] = [];
  for (const run of runs) {
    const height = run.h || usualHeight;
    const near = lines.filter(
      (each) =>
        Math.abs(each.y - run.y) <= Math.max(SAME_LINE.least, SAME_LINE.share * height) &&
        !each.runs.some((other) => isBelow(run, other)),
    );
    const [line] = near.toSorted((one, other) => Math.abs(one.y - run.y) - Math.abs(other.y - run.y));
    if (line) {
      line.runs.push(run);
      // Small letters may stand above the line, and others below it.
      if (height > line.height) Object.assign(line, { y: run.y, height });
    } else lines.push({ y: run.y, height, runs: [run] });
  }
  const lettersIn = (written: readonly PdfTextItem[], letters: RegExp) =>
    sum(written.map(({ str }) => countMatches(str, letters)));
  const isMostlyFromRight = lettersIn(runs, RIGHT_TO_LEFT) > lettersIn(runs, LEFT_TO_RIGHT);
  /** Names in another script may be longer than the rest of their line, and numbers read as the page does. */
  function readsFromRight(written: readonly PdfTextItem[]): boolean {
    const [fromRight, fromLeft] = [lettersIn(written, RIGHT_TO_LEFT), lettersIn(written, LEFT_TO_RIGHT)];
    return isMostlyFromRight ? fromRight > 0 || fromLeft === 0 : fromRight > fromLeft;
  }
  return lines.map(({ y, height, runs: onLine }) => ({
    y,
    height,
    rightToLeft: readsFromRight(onLine),
    cells: toCells(withStopsInside(onLine), { y, height }, readsFromRight),
  }));
}
