// Draws what a form's fields say as a viewer is to show it: shaped, in fonts that have its letters, and small enough to
// fit. The standard fonts of PDF have Latin letters only, and viewers do not agree on what to do about all others.
import type { PDFDocument } from '@napi-rs/canvas';
import { isRtl } from '../../../../shared/language/direction.ts';
import { aroundOtherWay, heldRightToLeft } from '../../../../shared/language/mixed-text.ts';

/** Lengths are in points, and colours as styles write them. */
export interface FieldText {
  text: string;
  width: number;
  height: number;
  /** 0 leaves it to whoever draws. */
  size: number;
  font: string;
  isBold?: boolean;
  colour: string;
  align: 'left' | 'center' | 'right';
  /** How far it stands off the sides. */
  padding: number;
  /** How high a single line stands above the bottom. Left out, it stands in the middle. */
  baseline?: number;
  isMultiline: boolean;
  /** How many boxes of equal width the letters stand in, one in each. 0 for a usual field. */
  boxes: number;
  background?: string;
  border?: { colour: string; width: number; isUnderline: boolean };
}

/** A line as it stands in its field, which is measured from the top left. */
export interface DrawnLine {
  text: string;
  x: number;
  /** Of its baseline. */
  y: number;
  width: number;
  size: number;
}

export interface DrawnTexts {
  /** A PDF with a page for each text. */
  bytes: Buffer;
  /** By text: why it cannot be read whole. Empty where it can. */
  faults: string[];
  lines: DrawnLine[][];
}

type Page = ReturnType<PDFDocument['beginPage']>;

const USUAL_SIZE = 12;
const LEAST_SIZE = 5;
const STEP = 0.5;
const LINE = 1.2;
/** Above and below all of the lines. */
const EDGE = 2;
/** No font has it, so it shows what a missing letter looks like. */
const MISSING = '\u{10FFFE}';

function linesOf(canvas: Page, { text, isMultiline }: FieldText, width: number): string[] {
  if (!isMultiline) return [text.replace(/\s*\n\s*/g, ' ')];
  return text.split('\n').flatMap((paragraph) => {
    const lines = [''];
    for (const word of paragraph.split(/(?<=\s)/)) {
      const line = `${lines.at(-1)}${word}`;
      if (lines.at(-1) && canvas.measureText(line.trimEnd()).width > width) lines.push(word);
      else lines[lines.length - 1] = line;
    }
    return lines.map((line) => line.trimEnd());
  });
}

const inFont = ({ font, isBold }: Pick<FieldText, 'font' | 'isBold'>, size: number) =>
  `${isBold ? 'bold ' : ''}${size}px ${font}`;

/** The largest size at which all of it fits, or the smallest that can be read. */
function fit(canvas: Page, field: FieldText): { lines: string[]; size: number; fits: boolean } {
  const { width, height, isMultiline, boxes, padding } = field;
  const room = width - 2 * padding;
  const tallest = isMultiline ? Infinity : height * 0.85;
  const most = Math.min(field.size || USUAL_SIZE, tallest);
  for (let size = Math.max(most, LEAST_SIZE); ; size -= STEP) {
    canvas.font = inFont(field, size);
    const lines = linesOf(canvas, field, room);
    const widest = boxes > 0 ? 0 : Math.max(...lines.map((line) => canvas.measureText(line).width));
    const fits = widest <= room && (lines.length === 1 || lines.length * size * LINE <= height - EDGE);
    if (fits || size - STEP < LEAST_SIZE) return { lines, size, fits };
  }
}

function drawText(canvas: Page, field: FieldText): { fits: boolean; drawn: DrawnLine[] } {
  const { text, width, height, colour, align, padding, baseline, isMultiline, boxes, background, border } =
    field;
  if (background) {
    canvas.fillStyle = background;
    canvas.fillRect(0, 0, width, height);
  }
  if (border && border.width > 0) {
    canvas.strokeStyle = border.colour;
    canvas.lineWidth = border.width;
    const edge = border.width / 2;
    if (border.isUnderline) {
      canvas.beginPath();
      canvas.moveTo(0, height - edge);
      canvas.lineTo(width, height - edge);
      canvas.stroke();
    } else canvas.strokeRect(edge, edge, width - border.width, height - border.width);
  }
  const { lines, size, fits } = fit(canvas, field);
  const rightToLeft = isRtl(text);
  canvas.fillStyle = colour;
  canvas.direction = rightToLeft ? 'rtl' : 'ltr';
  canvas.textBaseline = 'middle';
  canvas.textAlign = boxes > 0 ? 'center' : align;
  if (boxes > 0) {
    const box = width / boxes;
    Array.from(text).forEach((letter, at) =>
      canvas.fillText(letter, (rightToLeft ? boxes - at - 0.5 : at + 0.5) * box, height / 2),
    );
    return { fits, drawn: [] };
  }
  const x = { left: padding, center: width / 2, right: width - padding }[align];
  const isPlaced = baseline !== undefined && !isMultiline;
  if (isPlaced) canvas.textBaseline = 'alphabetic';
  const top = isMultiline ? EDGE + (size * LINE) / 2 : isPlaced ? height - baseline : height / 2;
  const drawn = lines.map((line, at): DrawnLine => {
    const ordered = rightToLeft ? heldRightToLeft(aroundOtherWay(line, true)) : [line];
    const middle = top + at * size * LINE;
    canvas.fillText(ordered.join(''), x, middle);
    const { width: long } = canvas.measureText(line);
    const left = { left: x, center: x - long / 2, right: x - long }[align];
    return { text: line, x: left, y: isPlaced ? middle : middle + size / 3, width: long, size };
  });
  return { fits, drawn };
}

export async function drawFieldTexts(fields: readonly FieldText[]): Promise<DrawnTexts> {
  const { createCanvas, PDFDocument } = await import('@napi-rs/canvas');
  const side = 32;
  const sample = createCanvas(side, side).getContext('2d');
  const pictureOf = (letter: string, font: string) => {
    sample.clearRect(0, 0, side, side);
    sample.font = `${side / 2}px ${font}`;
    sample.fillText(letter, 4, side * 0.75);
    return Buffer.from(sample.getImageData(0, 0, side, side).data);
  };
  const pages = new PDFDocument();
  const lines: DrawnLine[][] = [];
  const faults = fields.map((field) => {
    const canvas = pages.beginPage(field.width, field.height);
    const { fits, drawn } = drawText(canvas, field);
    lines.push(drawn);
    pages.endPage();
    const missing = pictureOf(MISSING, field.font);
    const unknown = [...new Set(field.text.match(/[^\p{ASCII}\p{M}\p{Cf}\s]/gu))].filter((letter) =>
      pictureOf(letter, field.font).equals(missing),
    );
    if (unknown.length > 0) return `no font on this computer has ${unknown.join(' ')}`;
    return fits ? '' : 'it is too long for its place on the page, so its end is not seen';
  });
  return { bytes: pages.close(), faults, lines };
}
