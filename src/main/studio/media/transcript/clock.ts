// Places in a recording, as they are written and as they are read.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS, stopwatch } from '../../../../shared/basics/time.ts';

const HOUR_SECONDS = 3600;
/** 12:00, 1:02:03, 0:06.5 */
const CLOCK = /^(?:(\d+):)?(\d{1,2}):(\d{2}(?:\.\d+)?)s?$/;
/** 90, 1.5, 90s */
const SECONDS = /^(\d+(?:\.\d+)?)\s*s?$/;
/** 1h 2m, 2 min 5 s, 90 seconds */
const UNITS =
  /^(?:(\d+)\s*h(?:(?:ou)?rs?)?)?\s*(?:(\d+)\s*m(?:in(?:ute)?s?)?)?\s*(?:(\d+)\s*s(?:ec(?:ond)?s?)?)?$/;

/** The second that a moment lies in: "0:59", "1:02:03". */
export function clock(ms: number): string {
  return stopwatch(ms);
}

/** The nearest second, for lengths and for the lines of a recording. */
export function stamp(ms: number): string {
  return stopwatch(Math.round(ms / SECOND_MS) * SECOND_MS);
}

/** For a place where a recording may be cut: "0:06.5", and "0:07" where it is a whole second. */
export function exactStamp(ms: number): string {
  const tenths = Math.round(ms / 100);
  return `${stopwatch(tenths * 100)}${tenths % 10 ? `.${tenths % 10}` : ''}`;
}

const inSeconds = (hours = '0', minutes = '0', seconds = '0') =>
  Number(hours) * HOUR_SECONDS + Number(minutes) * 60 + Number(seconds);

function secondsIn(text: string): number | undefined {
  const clocked = CLOCK.exec(text);
  if (clocked) return inSeconds(clocked[1], clocked[2], clocked[3]);
  const plain = SECONDS.exec(text);
  if (plain) return Number(plain[1]);
  const units = text ? UNITS.exec(text) : null;
  return units ? inSeconds(units[1], units[2], units[3]) : undefined;
}

/** A number is in seconds. Undefined for what is no time. */
export function parseClock(value: unknown): number | undefined {
  const seconds = typeof value === 'string' ? secondsIn(value.trim().toLowerCase()) : value;
  return isFiniteNumber(seconds) && seconds >= 0 ? Math.round(seconds * SECOND_MS) : undefined;
}
