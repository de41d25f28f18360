// Dates and times as people and models write them: without a UTC offset, and meant in this computer's time.
import { asString } from '../basics/records.ts';
import { DAY_SHAPE, twoDigits } from '../basics/time.ts';

/** A day and a time without an offset. The seconds may be left out. */
export const LOCAL_TIME = /^(\d{4}-\d{2}-\d{2})[T ](\d{2}:\d{2})(:\d{2})?$/;

function utcOffset(localTime: string): string {
  const minutes = -new Date(localTime).getTimezoneOffset();
  const size = Math.abs(minutes);
  return `${minutes < 0 ? '-' : '+'}${twoDigits(Math.trunc(size / 60))}:${twoDigits(Math.trunc(size % 60))}`;
}

/** Adds this computer's UTC offset to a date or a time that has none. */
export function localBound(value: unknown): unknown {
  const text = asString(value).trim();
  const [, day, time, seconds = ':00'] = LOCAL_TIME.exec(text) ?? [];
  const local = DAY_SHAPE.test(text) ? `${text}T00:00:00` : day && `${day}T${time}${seconds}`;
  return local && !Number.isNaN(Date.parse(local)) ? local + utcOffset(local) : value;
}
