// Dates and times of day as people read them: one form for each language, on the pages and wherever else the program
// speaks. English follows the system, Arabic is Egyptian, with the digits that its texts are written with.

const ARABIC_LOCALE = 'ar-EG-u-nu-latn';

const CLOCK: Intl.DateTimeFormatOptions = { hour: 'numeric', minute: '2-digit' };
/** With the month in words: in figures, an Arabic date reads from the right, and looks like one that begins with the year. */
const DATE: Intl.DateTimeFormatOptions = { day: 'numeric', month: 'short', year: 'numeric' };

const CLOCK_TEXT = /^(\d\d):(\d\d)$/;
const DATE_TEXT = /^(\d{4})-(\d\d)-(\d\d)$/;

/** The system's, where that is English: a German or Arabic date would stand among English words. */
function systemEnglish(): string | undefined {
  const { locale } = new Intl.DateTimeFormat().resolvedOptions();
  // A system that names no language at all is "und", and writes English.
  return /^(?:en|und)\b/.test(locale) ? undefined : 'en-GB';
}

/** The locale for dates, times and numbers. */
export function localeFor(
  language: string | null | undefined,
  english = systemEnglish(),
): string | undefined {
  return language === 'ar' ? ARABIC_LOCALE : english;
}

/** Keeps «ص» and «م» on the line of their hour. */
const withItsHalf = (text: string) => text.replace(/ (?=[صم]$)/, '\u00a0');

/** "9:00", "9:00 AM" or «9:00 ص». */
export function timeOfDay(at: Date | number, language: string | undefined): string {
  return withItsHalf(new Date(at).toLocaleTimeString(localeFor(language), CLOCK));
}

export function dateAndTime(at: string | number, language: string | undefined): string {
  return withItsHalf(new Date(at).toLocaleString(localeFor(language), { ...DATE, ...CLOCK }));
}

/** What is stored as "09:00" or "2027-01-01" and said to people. Undefined for any other text. */
export function localForm(text: string, language: string | undefined): string | undefined {
  const [, hour, minute] = CLOCK_TEXT.exec(text) ?? [];
  if (hour) return timeOfDay(new Date(2000, 0, 1, Number(hour), Number(minute)), language);
  const [, year, month, day] = DATE_TEXT.exec(text) ?? [];
  if (!year) return undefined;
  return new Date(Number(year), Number(month) - 1, Number(day)).toLocaleDateString(localeFor(language), DATE);
}
