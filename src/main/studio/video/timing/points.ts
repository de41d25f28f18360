// Tells what a request says of the video from the points that it lists for it: "1. Boil it for 20 minutes. 2. …".
import { westernDigits } from '../../../../shared/language/arabic.ts';

const FIRST_TWO = /(?:^|\s)1[.)]\s[^]*\s2[.)]\s/;
/** A point ends with its sentence, with its line, or where the next one begins. */
const POINT = /(?<=^|\s)\d{1,2}[.)]\s[^.!?؟\n]*?(?=\s\d{1,2}[.)]\s|[.!?؟\n]|$)/g;

/** The request with blanks in place of its points, so that nothing in them is taken for a wish. */
export function withoutPoints(request: string): string {
  if (!FIRST_TWO.test(westernDigits(request))) return request;
  return westernDigits(request).replace(POINT, (point) => ' '.repeat(point.length));
}
