// The pictures that a document shows, and how large.
import { textRoom, type Sheet } from '../design/paper.ts';
import type { InlineSpan } from './spans.ts';

export interface Picture {
  bytes: Uint8Array;
  type: 'png' | 'jpeg' | 'gif';
  /** In pixels, as it is seen. */
  width: number;
  height: number;
  /** Its pixels lie on their side, or on their head, with a note on how to turn them. */
  isTurned?: boolean;
}

/** By their addresses in the text. */
export type Pictures = Readonly<Record<string, Picture>>;

const POINTS: Readonly<Record<string, number>> = { px: 0.75, pt: 1, in: 72, cm: 28.35, mm: 2.835 };
/** Of a picture that has its usual size. */
const POINTS_OF_PIXEL = 0.75;
/** No picture is taller than this part of its page, so that it stands there with its heading. */
const TALLEST = 0.68;
/** A picture that stands between paragraphs leaves them most of the page, unless its writer says how large it is. */
const USUAL_HEIGHT = 240;
/** A logo is as large as on a letterhead, however many pixels it has. */
const LOGO = { words: /logo|لوغو|لوجو|شعار/i, width: 150, height: 56 };

const isLogo = ({ text, picture = '' }: InlineSpan) => LOGO.words.test(`${text} ${picture}`);

/** A picture with a paragraph of its own, and perhaps a caption, stands in the middle. A logo belongs to the side, as on a letterhead. */
export function isFigure(spans: readonly InlineSpan[], pictures: Pictures): boolean {
  const [first, ...rest] = spans.filter(({ text, picture }) => picture !== undefined || text.trim());
  return (
    first?.picture !== undefined &&
    pictures[first.picture] !== undefined &&
    !isLogo(first) &&
    rest.every(({ italic, picture }) => italic === true && picture === undefined)
  );
}

/** In points. `indent` is how far in the text around it stands. */
export function pictureSize(
  { width, height }: Picture,
  span: InlineSpan,
  { pictureShare, ...sheet }: Sheet & { pictureShare: number },
  indent = 0,
): { width: number; height: number } {
  const { width: asked = '' } = span;
  const page = textRoom(sheet);
  const room = page.width - indent;
  const [, number = '', unit = 'px'] = /^([\d.]+)\s*(%|[a-z]+)?$/i.exec(asked.trim()) ?? [];
  const wanted =
    Number(number) * (unit === '%' ? room / 100 : (POINTS[unit.toLowerCase()] ?? POINTS_OF_PIXEL));
  const most = isLogo(span)
    ? Math.min(LOGO.width, (LOGO.height * width) / height)
    : (USUAL_HEIGHT * width) / height;
  const usual = Math.min(width * POINTS_OF_PIXEL, most);
  const shown = Math.min(wanted || usual, room, (TALLEST * page.height * width) / height) * pictureShare;
  return { width: Math.round(shown * 10) / 10, height: Math.round((shown * height * 10) / width) / 10 };
}
