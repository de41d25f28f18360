// A time in full, as answers and their sources show it.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';

const FORM = {
  weekday: 'short',
  day: 'numeric',
  month: 'short',
  year: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
} as const;

/** Empty when there is no time. */
export function longDateTime(ms: number | undefined, language: string): string {
  if (!isFiniteNumber(ms) || ms === 0) return '';
  const date = new Date(ms);
  return orElse(() => date.toLocaleString(localeFor(language), FORM), String(date));
}
