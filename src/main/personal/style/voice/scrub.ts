// Takes what identifies people out of the lines that show the user's voice.
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const LINK = /https?:\/\/\S*|www\.\S*/gi;
/** Begins only at the start of a run, which keeps a long one from being read again from each of its characters. */
const EMAIL = /(?<![\w.+-])[\w.+-]+@[a-z\d-]+(?:\.[a-z\d-]+)+/gi;
const PHONE_NUMBER = /\+?\p{Nd}[\p{Nd}\s().-]{6,}\p{Nd}/gu;

export function scrub(text: string): string {
  const scrubbed = text.replace(LINK, '[link]').replace(EMAIL, '[email]').replace(PHONE_NUMBER, '[number]');
  return collapseSpaces(scrubbed);
}
