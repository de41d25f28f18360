// Tells what a request says of the video from the points that it lists for it: "1. Boil it for 20 minutes. 2. …".
import { westernDigits } from '../../../../shared/language/arabic.ts';

const FIRST_TWO = /(?:^|\s)1[.)]\s[^]*\s2[.)]\s/;
/** A point ends with its sentence, with its line, or where the next one begins. */
const POINT = /(?<=^|\s)\d{1,2}[.)]\s[^.!?؟\n]*?(?=\s\d{1,2}[.)]\s|[.!?؟\n]|$)/g;

/** Such a request says itself what the video is to show. */
export function listsPoints(request: string): boolean {
  return FIRST_TWO.test(westernDigits(request));
}

const SHAPE_OR_TIME = /\d{1,2}:\d{1,2}/g;
const LENGTH = /\d+(?:\.\d+)?\s*-?\s*(?:(?:s|secs?|seconds?|mins?|minutes?)\b|ثاني|ثوان|دقي|دقائق|دقايق)/gi;
/** Not a year, nor a count of one digit. */
const FIGURE = /(?<![\d.,])(?!(?:19|20)\d\d(?![\d.,]))(?:\d[\d,]*\.\d+|\d[\d,]*\d)(?!\d)/g;
/** Fewer may belong to the topic: "the 100 days of 1815". */
const LEAST_FIGURES = 3;

/** Somebody who tells the figures wants these in the video, not others from the web. */
export function tellsFigures(request: string): boolean {
  const told = westernDigits(request).replace(SHAPE_OR_TIME, ' ').replace(LENGTH, ' ');
  return (told.match(FIGURE) ?? []).length >= LEAST_FIGURES;
}

/** The request with blanks in place of its points, so that nothing in them is taken for a wish. */
export function withoutPoints(request: string): string {
  if (!listsPoints(request)) return request;
  return westernDigits(request).replace(POINT, (point) => ' '.repeat(point.length));
}
