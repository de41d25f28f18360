// Times as people write them: "0:12", "0:12.4", "90 s", "1.5 min", "10 دقائق".
const CLOCK = /^(?:(\d{1,2}):)?(\d{1,2}):(\d{2}(?:\.\d+)?)$/;
/** With every hour written, the minutes have two digits. */
const CLOCK_WITH_HOURS = /^\d{1,2}:\d{2}:\d{2}(?:\.\d+)?$/;
const AMOUNT = /^(\d+(?:\.\d+)?)\s*(s|secs?|seconds?|m|mins?|minutes?|ثاني[ةه]|ثواني?|دقيق[ةه]|دقا[ئي]ق)?$/;

/** In milliseconds, or null for what is no time. */
export function parseTime(given: string): number | null {
  const text = given.trim().toLowerCase();
  const [, hours, minutes, seconds] = CLOCK.exec(text) ?? [];
  if (minutes && seconds && (hours === undefined || CLOCK_WITH_HOURS.test(text)))
    return Math.round((Number(hours ?? 0) * 3600 + Number(minutes) * 60 + Number(seconds)) * 1000);
  const [, amount, unit = ''] = AMOUNT.exec(text) ?? [];
  if (!amount) return null;
  return Math.round(Number(amount) * (/^(?:m|دق)/.test(unit) ? 60_000 : 1000));
}
