// Durations, waiting and back-off.

export const SECOND_MS = 1000;
export const MINUTE_MS = 60 * SECOND_MS;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** In the order of `getDay`. */
export const DAY_NAMES = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

/** The shape of a day key, "YYYY-MM-DD". It says nothing of whether there is such a day. */
export const DAY_SHAPE = /^\d{4}-\d{2}-\d{2}$/;

export type Timer = ReturnType<typeof setTimeout>;

/** Resolves after `ms`, or rejects with the signal's reason as soon as it aborts. */
export function sleep(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(signal.reason);
    const onAbort = () => {
      clearTimeout(timer);
      reject(signal?.reason);
    };
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', onAbort);
      resolve();
    }, ms);
    signal?.addEventListener('abort', onAbort, { once: true });
  });
}

/** What `work` gives, or `fallback` when it has not settled within `ms`. The work itself goes on. */
export async function within<T, F>(ms: number, work: Promise<T>, fallback: F): Promise<T | F> {
  let timer: Timer | undefined;
  const late = new Promise<F>((resolve) => {
    timer = setTimeout(() => resolve(fallback), ms);
  });
  try {
    return await Promise.race([work, late]);
  } finally {
    clearTimeout(timer);
  }
}

/** The capped exponential delay before retry number `attempt`, counted from 0. Callers add their own jitter. */
export function backOff(attempt: number, baseMs: number, capMs: number): number {
  return Math.min(capMs, baseMs * 2 ** attempt);
}

export function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

/** The local calendar day, "YYYY-MM-DD". */
export function localDayKey(date: Date): string {
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

/** The midnight that begins the day so many days later. A day on which the clocks change has 23 or 25 hours. */
export function midnightAfter(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);
}

/** The calendar day in UTC, "YYYY-MM-DD". */
export function utcDayKey(ms: number): string {
  return new Date(ms).toISOString().slice(0, 'YYYY-MM-DD'.length);
}

/** What `work` gives, or `fallback` as soon as the signal fires. The work itself goes on. */
export async function unlessAborted<T, F>(
  work: Promise<T>,
  signal: AbortSignal,
  fallback: F,
): Promise<T | F> {
  let onAbort = () => {};
  const aborted = new Promise<F>((resolve) => {
    onAbort = () => resolve(fallback);
  });
  if (signal.aborted) onAbort();
  signal.addEventListener('abort', onAbort, { once: true });
  try {
    return await Promise.race([aborted, work]);
  } finally {
    signal.removeEventListener('abort', onAbort);
  }
}

/** The local time of day as two-digit hours, minutes and seconds. */
export function clockFields(time: Date): string[] {
  return [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits);
}

/** The local time of day: "09:05". */
export function hourMinute(time: Date | number): string {
  return clockFields(new Date(time)).slice(0, 2).join(':');
}

/** 75 gives "1:15". */
export function minutesAndSeconds(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}

/** 75 gives "01:15". Minutes go on past 60. */
export function secondsClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return [Math.floor(whole / 60), whole % 60].map(twoDigits).join(':');
}

/** The seconds that have passed: "1:05", and "1:02:05" from an hour on. */
export function stopwatch(ms: number): string {
  const seconds = Number.isFinite(ms) ? Math.max(0, Math.floor(ms / SECOND_MS)) : 0;
  if (seconds < HOUR_MS / SECOND_MS) return minutesAndSeconds(seconds);
  const minutes = Math.floor(seconds / 60);
  return `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${twoDigits(seconds % 60)}`;
}

/** Settles like `work`, or fails with `message` when `ms` have passed first. */
export async function withTimeout<T>(work: Promise<T>, ms: number, message: string): Promise<T> {
  const { promise: late, reject } = Promise.withResolvers<never>();
  const timer = setTimeout(() => reject(new Error(message)), ms);
  try {
    return await Promise.race([work, late]);
  } finally {
    clearTimeout(timer);
  }
}
