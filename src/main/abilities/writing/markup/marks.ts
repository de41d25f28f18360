// Turns the agent's list of marks into shapes in a picture's pixels, or says what is wrong with each.
import { join, parse } from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asRecord,
  asTrimmed,
  isOneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { Rect, Size } from '../../../../shared/geometry/rect.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { shortEnough } from '../../files/free-name.ts';

const MARK_KINDS = ['arrow', 'box', 'circle', 'highlight', 'text', 'redact'] as const;
type MarkKind = (typeof MARK_KINDS)[number];

export interface MarkShape {
  kind: MarkKind;
  x: number;
  y: number;
  /** 0 for arrows and text. */
  w: number;
  h: number;
  /** An arrow's tip. */
  x2?: number;
  y2?: number;
  /** "#" and six upper-case hexadecimal digits. */
  color: string;
  stroke: number;
  text?: string;
  /** Of the text's letters. */
  size?: number;
}

export interface MarkProblem {
  /** From 0, or −1 for the list as a whole. */
  index: number;
  problem: string;
}

/** Words that were read on the picture, and where. */
export interface TextBox {
  text: string;
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface MarkOptions {
  units: 'percent' | 'px';
  /** Left out, a mark that names words waits for them. */
  boxes?: readonly TextBox[];
}

const MAX_MARKS = 50;
const MAX_TEXT = 200;
const TEXT_SIZE = { above: 4, most: 200 };

const OTHER_WORDS: Partial<Record<string, MarkKind>> = {
  rect: 'box',
  rectangle: 'box',
  square: 'box',
  ellipse: 'circle',
  oval: 'circle',
  label: 'text',
  note: 'text',
  blur: 'redact',
  hide: 'redact',
};

const RED = '#E53935';
const YELLOW = '#FDD835';
const COLOURS: Partial<Record<string, string>> = {
  red: RED,
  أحمر: RED,
  احمر: RED,
  yellow: YELLOW,
  أصفر: YELLOW,
  اصفر: YELLOW,
  green: '#43A047',
  أخضر: '#43A047',
  اخضر: '#43A047',
  blue: '#1E88E5',
  أزرق: '#1E88E5',
  ازرق: '#1E88E5',
  orange: '#FB8C00',
  purple: '#8E24AA',
  pink: '#D81B60',
  black: '#111111',
  white: '#FFFFFF',
  gray: '#757575',
  grey: '#757575',
};
const USUAL_COLOUR: Record<MarkKind, string> = {
  arrow: RED,
  box: RED,
  circle: RED,
  highlight: YELLOW,
  text: RED,
  redact: '#111111',
};

function markColor(value: unknown, fallback: string): string {
  const written = asTrimmed(value).toLowerCase();
  return /^#[\da-f]{6}$/.test(written) ? written.toUpperCase() : (COLOURS[written] ?? fallback);
}

/** Exactly `length` finite numbers, or null. */
function numbers(value: unknown, length: number): number[] | null {
  if (!Array.isArray(value) || value.length !== length) return null;
  const read = value.map((entry) => (typeof entry === 'string' && !entry.trim() ? NaN : Number(entry)));
  return read.every(Number.isFinite) ? read : null;
}

/** The box with just these words, else the first that holds them. */
function findTextBox(boxes: readonly TextBox[], words: string): TextBox | undefined {
  if (!words.trim()) return undefined;
  const exact = boxes.find(({ text }) => isSameName(text, words));
  return exact ?? boxes.find(({ text }) => searchForm(text).includes(searchForm(words)));
}

/** The box with some room around it. */
function regionAround({ x, y, w, h }: TextBox): Rect {
  const pad = Math.max(6, Math.round(h * 0.35));
  return { x: x - pad, y: y - pad, width: w + 2 * pad, height: h + 2 * pad };
}

interface MarkSource {
  kind: MarkKind;
  mark: UnknownRecord;
  color: string;
  /** What is written, and how large. */
  caption: Pick<MarkShape, 'text' | 'size'>;
  region?: Rect;
}

/** Why a mark cannot be drawn. */
class MarkError extends Error {}

class Drawing {
  readonly #picture: Size;
  readonly #isPixels: boolean;
  readonly #boxes: MarkOptions['boxes'];
  readonly #stroke: number;
  readonly #textSize: number;

  constructor(picture: Size, { units, boxes }: MarkOptions) {
    const base = Math.max(1, Math.min(picture.width, picture.height));
    this.#picture = picture;
    this.#isPixels = units === 'px';
    this.#boxes = boxes;
    this.#stroke = Math.max(3, Math.round(base / 170));
    this.#textSize = Math.max(16, Math.round(base / 28));
  }

  /** Null for a mark that waits for the picture's words. Throws a `MarkError`. */
  shapeOf(mark: UnknownRecord): MarkShape | null {
    const word = toText(mark.type ?? mark.kind)
      .trim()
      .toLowerCase();
    const kind = OTHER_WORDS[word] ?? word;
    if (!isOneOf(kind, MARK_KINDS)) throw new MarkError(`"type" is one of ${MARK_KINDS.join(', ')}`);
    const around = asTrimmed(mark.around);
    if (around && !this.#boxes) return null;
    const found = around ? findTextBox(this.#boxes ?? [], around) : undefined;
    if (around && !found)
      throw new MarkError(`the words "${around}" were not found on the picture; give coordinates instead`);
    const source: MarkSource = {
      kind,
      mark,
      color: markColor(mark.color, USUAL_COLOUR[kind]),
      caption: this.#captionOf(mark),
      region: found && regionAround(found),
    };
    if (kind === 'arrow') return this.#arrow(source);
    return kind === 'text' ? this.#text(source) : this.#area(source);
  }

  #captionOf({ text, label, size }: UnknownRecord): MarkSource['caption'] {
    const written = cutText(asTrimmed(typeof text === 'string' ? text : label), MAX_TEXT);
    const asked = Number(size);
    const letters = asked > TEXT_SIZE.above ? Math.min(asked, TEXT_SIZE.most) : this.#textSize;
    return written ? { text: written, size: letters } : {};
  }

  #point([x = 0, y = 0]: readonly number[]): { x: number; y: number } {
    const { width, height } = this.#picture;
    return this.#isPixels ? { x, y } : { x: (x / 100) * width, y: (y / 100) * height };
  }

  #inPicture({ x, y }: { x: number; y: number }): { x: number; y: number } {
    return { x: clamp(x, 0, this.#picture.width), y: clamp(y, 0, this.#picture.height) };
  }

  /** Where an arrow comes from that was only told what to point at: above and to the left. */
  #tailFor(tip: { x: number; y: number }): { x: number; y: number } {
    const { width, height } = this.#picture;
    const least = this.#isPixels ? { x: 4, y: 4 } : this.#point([2, 2]);
    return { x: Math.max(least.x, tip.x - 0.18 * width), y: Math.max(least.y, tip.y - 0.14 * height) };
  }

  #arrow({ mark, region, color, caption }: MarkSource): MarkShape {
    const [from, to] = [numbers(mark.from, 2), numbers(mark.to, 2)];
    let tip = to && this.#point(to);
    let tail = from && this.#point(from);
    if (region && !tip) {
      tip = { x: region.x - 4, y: region.y + region.height / 2 };
      tail ??= this.#tailFor(tip);
    }
    if (!tip || !tail)
      throw new MarkError('an arrow needs "from": [x, y] and "to": [x, y] (or "around": "words")');
    const [start, end] = [this.#inPicture(tail), this.#inPicture(tip)];
    if (Math.hypot(end.x - start.x, end.y - start.y) < 3 * this.#stroke)
      throw new MarkError('the arrow is too short to see; move its ends apart');
    const place = { ...start, w: 0, h: 0, x2: end.x, y2: end.y };
    return { kind: 'arrow', ...place, color, stroke: this.#stroke, ...caption };
  }

  #text({ mark, region, color, caption }: MarkSource): MarkShape {
    if (!caption.text) throw new MarkError('a text mark needs "text"');
    const at = numbers(mark.at, 2) ?? numbers(mark.at, 4);
    const place = region ? { x: region.x, y: region.y + region.height + 4 } : at && this.#point(at);
    if (!place) throw new MarkError('a text mark needs "at": [x, y]');
    const { width, height } = this.#picture;
    if (place.x < 0 || place.y < 0 || place.x > width || place.y > height)
      throw new MarkError('the text is outside the picture');
    return { kind: 'text', ...place, w: 0, h: 0, color, stroke: this.#stroke, ...caption };
  }

  #cornersOf({ kind, mark, region }: MarkSource): { x: number; y: number }[] {
    if (region)
      return [
        { x: region.x, y: region.y },
        { x: region.x + region.width, y: region.y + region.height },
      ];
    const at = numbers(mark.at, 4);
    if (at) {
      const [start, size] = [this.#point(at.slice(0, 2)), this.#point(at.slice(2))];
      return [start, { x: start.x + size.x, y: start.y + size.y }];
    }
    const center = numbers(mark.center, 2);
    const radius = numbers([mark.radius], 1);
    if (!center || !radius)
      throw new MarkError(`a ${kind} needs "at": [x, y, width, height] (or "around": "words")`);
    const middle = this.#point(center);
    // A share of the width both ways, so that a circle stays round.
    const reach = this.#point(radius).x;
    return [-reach, reach].map((way) => ({ x: middle.x + way, y: middle.y + way }));
  }

  #area(source: MarkSource): MarkShape {
    const corners = this.#cornersOf(source).map((corner) => this.#inPicture(corner));
    const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
    const [x, y] = [Math.min(...xs), Math.min(...ys)];
    const [w, h] = [Math.max(...xs) - x, Math.max(...ys) - y];
    const { kind, color, caption } = source;
    if (w < 2 || h < 2) throw new MarkError(`the ${kind} is outside the picture or has no size`);
    return { kind, x, y, w, h, color, stroke: this.#stroke, ...caption };
  }
}

/** `needsText`: a mark names words, and no boxes were given to find them among. */
export function normaliseMarks(
  marks: unknown,
  picture: Size,
  options: MarkOptions,
): { shapes: MarkShape[]; problems: MarkProblem[]; needsText: boolean } {
  const shapes: MarkShape[] = [];
  const problems: MarkProblem[] = [];
  let needsText = false;
  if (!Array.isArray(marks) || marks.length === 0) {
    const problem = '"marks" is a list of marks, e.g. [{"type":"arrow","from":[20,20],"to":[50,40]}]';
    return { shapes, problems: [{ index: -1, problem }], needsText };
  }
  const drawing = new Drawing(picture, options);
  for (const [index, mark] of marks.slice(0, MAX_MARKS).entries()) {
    try {
      const shape = drawing.shapeOf(asRecord(mark));
      if (shape) shapes.push(shape);
      else needsText = true;
    } catch (error) {
      if (!(error instanceof MarkError)) throw error;
      problems.push({ index, problem: error.message });
    }
  }
  return { shapes, problems, needsText };
}

/** "photo.jpg" gives "photo (marked).png", and page 3 of "report.pdf" gives "report p3 (marked).png". */
export function markedName(path: string, page?: number): string {
  const { dir, name } = parse(path);
  return join(dir, `${shortEnough(name)}${page === undefined ? '' : ` p${page}`} (marked).png`);
}
