// Masks addresses, links, phone numbers and handles in a text that the user agreed to share.
import { countMatches } from '../text/strings.ts';

/** ASCII, Arabic-Indic and extended Arabic-Indic. */
const DIGITS = String.raw`0-9\u0660-\u0669\u06F0-\u06F9`;
const DIGIT = new RegExp(`[${DIGITS}]`, 'g');
const MIN_PHONE_DIGITS = 7;

// The look-behind keeps a long run of letters from being scanned again from each of them.
const EMAIL = /(?<![\w.%+-])[\w.%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,}/g;
const LINK = /\b(?:https?:\/\/|www\.)\S*/gi;
const NUMBER_RUN = new RegExp(String.raw`(?:\+|00)?[${DIGITS}][${DIGITS}\s().-]{6,}[${DIGITS}]`, 'g');
const HANDLE = /(?<=^|\s)@\w{2,}/g;

export function scrubPii(text: string | null | undefined): string {
  return (text ?? '')
    .replace(EMAIL, '[email]')
    .replace(LINK, '[link]')
    .replace(NUMBER_RUN, (run) => (countMatches(run, DIGIT) >= MIN_PHONE_DIGITS ? '[number]' : run))
    .replace(HANDLE, '[handle]');
}
