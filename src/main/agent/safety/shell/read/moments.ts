// What a clock says when it is asked in a command, as people put the day into the name of a copy. By the time that the line runs it
// is hardly another one.
import { HOUR_MS, MINUTE_MS } from '../../../../../shared/basics/time.ts';
import { isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

/** As `date` names the parts of a time, and as .NET does. */
const NET_NAMES: Readonly<Record<string, string>> = {
  Y: 'yyyy',
  y: 'yy',
  m: 'MM',
  d: 'dd',
  H: 'HH',
  M: 'mm',
  S: 'ss',
  F: 'yyyy-MM-dd',
  T: 'HH:mm:ss',
};

const twoDigits = (value: number) => String(value % 100).padStart(2, '0');
const PARTS: Readonly<Record<string, (time: Date) => string>> = {
  yyyy: (time) => String(time.getFullYear()),
  yy: (time) => twoDigits(time.getFullYear()),
  MM: (time) => twoDigits(time.getMonth() + 1),
  dd: (time) => twoDigits(time.getDate()),
  HH: (time) => twoDigits(time.getHours()),
  mm: (time) => twoDigits(time.getMinutes()),
  ss: (time) => twoDigits(time.getSeconds()),
};

/** In a form of .NET's. Unknown where there is more in it than numbers. */
export function timeIn(form: string, time = new Date()): Word {
  const pieces = form.match(/([A-Za-z])\1*|[^A-Za-z]+/g) ?? [];
  const said = pieces.map((piece) => (/[A-Za-z]/.test(piece) ? PARTS[piece]?.(time) : piece));
  return pieces.length > 0 && said.every((each) => each !== undefined) && !/[\\/'"%]/.test(form)
    ? plainWord(said.join(''))
    : UNKNOWN_WORD;
}

/** In a form of `date`: "%F" or "%Y%m%d". A letter of its own would be one of .NET's. */
export function dateIn(form: string): Word {
  if (/[A-Za-z]/.test(form.replace(/%[A-Za-z]/g, ''))) return UNKNOWN_WORD;
  return timeIn(form.replace(/%([A-Za-z])/g, (written, name: string) => NET_NAMES[name] ?? written));
}

/** A time as PowerShell hands it over. */
export const timeWord = (time = new Date()): Word => ({ text: time.toISOString(), time });

const STEPS: Readonly<Record<string, (time: Date, count: number) => number>> = {
  addyears: (time, count) => new Date(time).setFullYear(time.getFullYear() + count),
  addmonths: (time, count) => new Date(time).setMonth(time.getMonth() + count),
  adddays: (time, count) => new Date(time).setDate(time.getDate() + count),
  addhours: (time, count) => time.getTime() + count * HOUR_MS,
  addminutes: (time, count) => time.getTime() + count * MINUTE_MS,
};

/** What a time gives when it is asked for something. Undefined where that cannot be told. */
export function askedOfTime(time: Date, name: string, [given]: readonly Word[]): Word | undefined {
  const moved = new Date(STEPS[name]?.(time, Number(given?.text || NaN)) ?? NaN);
  if (!Number.isNaN(moved.getTime())) return timeWord(moved);
  if (name === 'date') return timeWord(new Date(time.getFullYear(), time.getMonth(), time.getDate()));
  return name === 'tostring' && given && isTold(given) ? timeIn(given.text, time) : undefined;
}
