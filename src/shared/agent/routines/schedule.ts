// A routine's schedule in one line.
import { DAY_NAMES } from '../../basics/time.ts';
import { fillPlaceholders, type TextValues } from '../../language/whole-sentences.ts';

const DEFAULT_TIME = '09:00';
const MINUTES_PER_HOUR = 60;

/** What the description reads of a schedule. */
export interface DescribedSchedule {
  kind: string;
  /** "HH:MM". */
  time?: string;
  /** 0 is Sunday. */
  days?: readonly number[];
  everyMinutes?: number;
  date?: string;
}

/** Puts a text into the reader's language, and its values into it. */
type Wording = (text: string, values?: TextValues) => string;

function describeWeekly(days: readonly number[], time: string, t: Wording): string {
  const names = days
    .toSorted((first, second) => first - second)
    .flatMap((day) => DAY_NAMES[day]?.slice(0, 3) ?? [])
    .map((name) => t(name));
  return names.length > 0
    ? t('{days} at {time}', { days: names.join(t(', ')), time })
    : t('Weekly — no days chosen yet');
}

function describeInterval(everyMinutes: number, t: Wording): string {
  const minutes = Math.max(1, Math.round(everyMinutes));
  const hours = minutes / MINUTES_PER_HOUR;
  if (Number.isInteger(hours)) return hours === 1 ? t('Every 1 hour') : t('Every {n} hours', { n: hours });
  return minutes === 1 ? t('Every 1 minute') : t('Every {n} minutes', { n: minutes });
}

export function describeSchedule(schedule: DescribedSchedule, t: Wording = fillPlaceholders): string {
  const time = schedule.time ?? DEFAULT_TIME;
  switch (schedule.kind) {
    case 'manual':
      return t('Only when I ask');
    case 'daily':
      return t('Every day at {time}', { time });
    case 'weekly':
      return describeWeekly(schedule.days ?? [], time, t);
    case 'interval':
      return describeInterval(schedule.everyMinutes ?? MINUTES_PER_HOUR, t);
    case 'once':
      return schedule.date
        ? t('Once, on {date} at {time}', { date: schedule.date, time })
        : t('Once — no date chosen yet');
    default:
      return t('Unscheduled');
  }
}

/** "Monday 4 January at 08:00", in local time. */
export function describeRunTime(at: number): string {
  return new Date(at).toLocaleString('en-GB', {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    hour: '2-digit',
    minute: '2-digit',
  });
}
