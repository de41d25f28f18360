// Reads a day of the calendar: "on the 15th", "January 15", "the first of March", "2026-03-01".
import { monthPattern } from '../../ask/date-words.ts';
import { splitWords } from '../../text/strings.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { SPACE_OR_HYPHEN, whole } from './pieces.ts';

export interface CalendarDate {
  day: number;
  /** From 0. Any month when it was not said. */
  month?: number;
  year?: number;
  phrase: string;
}

const MONTHS = splitWords('jan feb mar apr may jun jul aug sep oct nov dec');
const BELOW_TWENTY = splitWords(`
  first second third fourth fifth sixth seventh eighth ninth tenth eleventh twelfth thirteenth fourteenth fifteenth
  sixteenth seventeenth eighteenth nineteenth`);
/** From "first" to "thirty first". */
const ORDINALS = [
  ...BELOW_TWENTY,
  'twentieth',
  ...BELOW_TWENTY.slice(0, 9).map((ordinal) => `twenty ${ordinal}`),
  'thirtieth',
  'thirty first',
];

const DIGITS = String.raw`\d{1,2}(?:st|nd|rd|th)`;
const DAY = String.raw`(?:the )?(?<day>${DIGITS}|\d{1,2}|${anyPhrase(ORDINALS, SPACE_OR_HYPHEN)})`;
const MONTH = `(?<month>${monthPattern})`;
const YEAR = String.raw`(?:,? (?<year>20\d\d))?`;
/** "On the second" can go on in many ways, "on the fifteenth" hardly. */
const LATE_ORDINAL = anyPhrase(ORDINALS.slice(9), SPACE_OR_HYPHEN);
/** "The June 3 meeting" and "you may 5 times" name no day to remind on. */
const ON = '(?:on |(?<!(?:the|my|our|your|about|i|you|he|she|it|we|they) ))';
const FORMS = [
  whole(`${ON}${DAY}(?: of)? ${MONTH}${YEAR}`),
  whole(`${ON}${MONTH} ${DAY}${YEAR}`),
  whole(String.raw`(?:on )?(?<year>20\d\d)-(?<month>\d\d)-(?<day>\d\d)`),
  whole(`(?:on |(?<=day,? ))the (?<day>${DIGITS}|${LATE_ORDINAL})(?! (?:floor|street|avenue|page|day|hour))`),
];

function monthOf(said: string): number {
  return /^\d/.test(said) ? Number(said) - 1 : MONTHS.indexOf(said.slice(0, 3).toLowerCase());
}

export function calendarDate(text: string): CalendarDate | null {
  const match = FORMS.map((form) => form.exec(text)).find(Boolean);
  if (!match) return null;
  const { day: said = '', month, year } = match.groups ?? {};
  const day = parseInt(said) || ORDINALS.indexOf(said.replace('-', ' ')) + 1;
  return {
    day,
    ...(month && { month: monthOf(month) }),
    ...(year && { year: Number(year) }),
    phrase: match[0],
  };
}

/** Of months or years without that day, such as those without a 29 February, no more follow each other. */
const MOST_TRIES = 9;

/** The first such moment after `now`, or null when there is none. */
export function momentOn(date: CalendarDate, hour: number, minute: number, now: number): number | null {
  const today = new Date(now);
  for (let tries = 0; tries < MOST_TRIES; tries++) {
    const year = date.year ?? today.getFullYear() + (date.month === undefined ? 0 : tries);
    const month = date.month ?? today.getMonth() + tries;
    const moment = new Date(year, month, date.day, hour, minute);
    if (moment.getDate() === date.day && moment.getTime() > now) return moment.getTime();
  }
  return null;
}
