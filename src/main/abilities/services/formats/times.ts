// Amounts, dates and times as the services give them and take them.
import { DAY_SHAPE, hourMinute, localDayKey, SECOND_MS } from '../../../../shared/basics/time.ts';
import { str } from '../../connections/services/arguments.ts';
import { refusal, type Refusal } from '../../connections/services/refusal.ts';

/** "YYYY-MM-DD HH:MM", in this computer's time. */
export function localMinute(date: Date): string {
  return `${localDayKey(date)} ${hourMinute(date)}`;
}

/** The zone of this computer's clock. */
export function localZone(): string {
  return Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC';
}

/** The day and the time of a service's own timestamp, as far as the minute. */
export function minuteOf(timestamp: unknown): string {
  return str(timestamp).slice(0, 'YYYY-MM-DDTHH:MM'.length).replace('T', ' ');
}

export function dayOf(timestamp: unknown): string {
  return str(timestamp).slice(0, 'YYYY-MM-DD'.length);
}

/** Seconds since 1970 as a day and a time in UTC. */
export function unixDate(seconds: unknown): string {
  const date = new Date(Number(str(seconds)) * SECOND_MS);
  return date.getTime() > 0 ? minuteOf(date.toISOString()) : '?';
}

/** The currencies whose smallest unit is not a hundredth. */
const DECIMALS: readonly [count: number, currencies: string][] = [
  [0, 'BIF CLP DJF GNF JPY KMF KRW MGA PYG RWF UGX VND VUV XAF XOF XPF'],
  [3, 'BHD JOD KWD OMR TND'],
];

/** An amount in the smallest unit of its currency. */
export function money(amount: unknown, currency: unknown): string {
  const units = str(amount) === '' ? NaN : Number(amount);
  if (!Number.isFinite(units)) return '?';
  const code = str(currency).toUpperCase();
  const decimals = DECIMALS.find(([, codes]) => codes.split(' ').includes(code))?.[0] ?? 2;
  const digits =
    decimals === 0
      ? { maximumFractionDigits: 2 }
      : { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  return `${(units / 10 ** decimals).toLocaleString('en-US', digits)} ${code}`;
}

const DATE_TIME = /^(\d{4}-\d{2}-\d{2})(?:T(\d{2}:\d{2})(:\d{2}(?:\.\d{1,3})?)?(Z|[+-]\d{2}:\d{2})?)?$/;
const TO_SECONDS = 'YYYY-MM-DDTHH:MM:SS'.length;

export interface ZonedTime {
  /** Without an offset. */
  dateTime: string;
  timeZone: string;
}

/** Reads a time that the model gave. Without an offset it is meant in `zone`. */
export function zonedTime(value: unknown, key: string, zone: string): ZonedTime | Refusal {
  const text = str(value).trim();
  const [, day, time = '00:00', seconds = ':00', offset] = DATE_TIME.exec(text) ?? [];
  if (!day) return refusal(`"${key}" must be a date and time like 2026-10-02T15:00`);
  if (!offset) return { dateTime: `${day}T${time}${seconds}`.slice(0, TO_SECONDS), timeZone: zone };
  const instant = new Date(text);
  if (Number.isNaN(instant.getTime())) return refusal(`"${key}" is not a real time`);
  return { dateTime: instant.toISOString().slice(0, TO_SECONDS), timeZone: 'UTC' };
}

/** Reads a plain day, for a due date. */
export function dayArg(value: unknown, key: string): string | Refusal {
  const text = str(value).trim();
  return DAY_SHAPE.test(text) ? text : refusal(`"${key}" must be a date like 2026-10-02`);
}
