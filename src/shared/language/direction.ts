// Whether a text or a table is to run from right to left.
import { countMatches } from '../text/strings.ts';

const RTL_LETTER = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;
const RTL_LETTERS = /(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}]/gu;
const RTL_SHARE = 0.3;

export function isRtl(text: string): boolean {
  // Most texts have none, and counting the letters of a long one takes a while.
  if (!hasRtlLetter(text)) return false;
  const letters = countMatches(text, /\p{L}/gu);
  return letters > 0 && countMatches(text, RTL_LETTERS) / letters >= RTL_SHARE;
}

export function hasRtlLetter(text: string): boolean {
  return RTL_LETTER.test(text);
}
