// Finds the largest type in which a text stays inside its box. It measures the laid-out page, so a scene fits its texts
// once, before its first frame.
import { toPx } from './elements.ts';

export interface FitSpec {
  /** Its width is fixed by the caller; its font size is found. */
  el: HTMLElement;
  /** The slot that the text comes from, with dots: "items.0.label". */
  slot: string;
  /** Font sizes in pixels. */
  max: number;
  min: number;
  lines?: number;
  maxH?: number;
  /** An inline element for each word, to measure word by word. */
  words?: () => HTMLElement[];
}

export interface OverflowReport {
  /** The slots whose text is too long even at its smallest. */
  overflows: string[];
  minFont: number;
}

const TOLERANCE = 1;
const BISECTIONS = 6;
const NORMAL_LINE_HEIGHT = 1.1;

/** The words that stand on one line, line by line. */
export function groupLines<Word extends Pick<HTMLElement, 'offsetTop' | 'offsetHeight'>>(
  words: readonly Word[],
): Word[][] {
  const lines: { words: Word[]; top: number; bottom: number }[] = [];
  for (const word of words) {
    const top = word.offsetTop;
    const bottom = top + word.offsetHeight;
    const line = lines.at(-1);
    if (!line || top >= (line.top + line.bottom) / 2) {
      lines.push({ words: [word], top, bottom });
    } else {
      line.words.push(word);
      line.top = Math.min(line.top, top);
      line.bottom = Math.max(line.bottom, bottom);
    }
  }
  return lines.map((line) => line.words);
}

function lineCount({ el, words }: FitSpec): number {
  if (words) return groupLines(words()).length;
  const { lineHeight, fontSize } = getComputedStyle(el);
  const height = Number.parseFloat(lineHeight) || NORMAL_LINE_HEIGHT * Number.parseFloat(fontSize);
  return Math.max(1, Math.round(el.scrollHeight / height));
}

function isWithinWidth({ el, words }: FitSpec): boolean {
  if (words && getComputedStyle(el).position !== 'static') {
    return words().every(
      ({ offsetLeft, offsetWidth }) =>
        offsetLeft >= -TOLERANCE && offsetLeft + offsetWidth <= el.clientWidth + TOLERANCE,
    );
  }
  return el.scrollWidth <= el.clientWidth + TOLERANCE;
}

function fitsBox(spec: FitSpec): boolean {
  const { el, lines, maxH } = spec;
  if (!isWithinWidth(spec)) return false;
  if (lines !== undefined && lineCount(spec) > lines) return false;
  return maxH === undefined || el.scrollHeight <= maxH + TOLERANCE;
}

export function fitFontSize(spec: FitSpec): { size: number; ok: boolean } {
  const fitsAt = (size: number) => {
    spec.el.style.fontSize = toPx(size);
    return fitsBox(spec);
  };
  const { max, min } = spec;
  if (fitsAt(max)) return { size: max, ok: true };
  if (!fitsAt(min)) return { size: min, ok: false };
  let [low, high] = [min, max];
  for (let round = 0; round < BISECTIONS; round++) {
    const middle = (low + high) / 2;
    if (fitsAt(middle)) low = middle;
    else high = middle;
  }
  spec.el.style.fontSize = toPx(low);
  return { size: low, ok: true };
}

/** Type of this size, in units, grows no more. */
const LARGE = 180;

/** How large the type of a scene is drawn: its unit as usual, how much larger that is now, and how much its type may be. */
export interface TypeScale {
  unit: number;
  pieces: number;
  type: number;
  /** Of the content's rectangle, in pixels. */
  height: number;
}

/** Keeps the fitted texts of one scene. */
export class TextFitter {
  readonly specs: FitSpec[] = [];
  readonly scale: TypeScale;
  snap: OverflowReport | undefined;

  constructor(scale: TypeScale) {
    this.scale = scale;
  }

  /** A size as it would be in a scene that is drawn as usual. */
  usual(size: number): number {
    return size / this.scale.pieces;
  }

  /** Where a scene is drawn larger, its small type gains most. Where it is drawn smaller, all of it loses alike. */
  grown(size: number): number {
    const usual = this.usual(size);
    if (this.scale.type < 1) return usual * this.scale.type;
    const largeness = Math.min(1, usual / this.scale.unit / LARGE);
    return usual * this.scale.type ** (1 - largeness ** 2);
  }

  add(spec: FitSpec): FitSpec {
    this.specs.push(spec);
    return spec;
  }

  fit(spec: FitSpec): number {
    return fitFontSize(this.add(spec)).size;
  }

  /** Gives texts that belong together the size of the smallest. */
  fitGroup(specs: readonly FitSpec[]): number {
    const size = Math.min(...specs.map((spec) => fitFontSize(spec).size));
    for (const spec of specs) {
      this.add(spec).el.style.fontSize = toPx(size);
    }
    return size;
  }

  check(): OverflowReport {
    const sizes = this.specs.map(({ el, max }) => Number.parseFloat(el.style.fontSize) || max);
    const overflows = this.specs.filter((spec) => !fitsBox(spec)).map(({ slot }) => slot);
    return {
      overflows: [...new Set(overflows)],
      minFont: sizes.length > 0 ? Math.round(Math.min(...sizes)) : 0,
    };
  }

  /** What `measure` reports from now on, whatever the scene's motion does to its texts. */
  snapshot(): void {
    this.snap = this.check();
  }

  measure(): OverflowReport {
    return this.snap ?? this.check();
  }
}
