// The colours of highlighted text.
import { roundTo } from '../basics/numbers.ts';

const HIGHLIGHT_HEX = {
  yellow: 'FFF176',
  red: 'F4A7A7',
  green: 'B7E1A1',
  blue: 'A9CCF5',
  orange: 'FFCC99',
  pink: 'F8BBD9',
  purple: 'D1C4E9',
  gray: 'DDDDDD',
} as const;

export type HighlightColor = keyof typeof HIGHLIGHT_HEX;

const OTHER_COLOUR_WORDS: readonly [HighlightColor, ...string[]][] = [
  ['yellow', 'gold', 'أصفر', 'اصفر'],
  ['red', 'أحمر', 'احمر'],
  ['green', 'أخضر', 'اخضر'],
  ['blue', 'cyan', 'أزرق', 'ازرق'],
  ['orange', 'برتقالي'],
  ['pink', 'magenta', 'وردي'],
  ['purple', 'violet', 'بنفسجي'],
  ['gray', 'grey', 'رمادي'],
];

/** Yellow for a word that names no colour. */
export function highlightColor(word?: string | null): HighlightColor {
  const wanted = (word ?? '').trim().toLowerCase();
  return OTHER_COLOUR_WORDS.find((words) => words.includes(wanted))?.[0] ?? 'yellow';
}

export function highlightCss(word?: string | null): string {
  return `#${HIGHLIGHT_HEX[highlightColor(word)]}`;
}

/** The colour in the form that Google Docs takes. */
export function highlightRgb(word?: string | null) {
  const hex = HIGHLIGHT_HEX[highlightColor(word)];
  const channel = (at: number) => roundTo(Number.parseInt(hex.slice(at, at + 2), 16) / 255, 3);
  return { color: { rgbColor: { red: channel(0), green: channel(2), blue: channel(4) } } };
}
