// A routine's schedule in one line.
import { DAY_NAMES } from '../../basics/time.ts';
import { counted } from '../../text/strings.ts';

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

function describeWeekly(days: readonly number[], time: string): string {
  const names = days
    .toSorted((first, second) => first - second)
    .flatMap((day) => DAY_NAMES[day]?.slice(0, 3) ?? []);
  return names.length > 0 ? `${names.join(', ')} at ${time}` : 'Weekly — no days chosen yet';
}

function describeInterval(everyMinutes: number): string {
  const minutes = Math.max(1, Math.round(everyMinutes));
  const inHours = minutes % MINUTES_PER_HOUR === 0;
  return `Every ${inHours ? counted(minutes / MINUTES_PER_HOUR, 'hour') : counted(minutes, 'minute')}`;
}

export function describeSchedule(schedule: DescribedSchedule): string {
  const time = schedule.time ?? DEFAULT_TIME;
  switch (schedule.kind) {
    case 'manual':
      return 'Only when I ask';
    case 'daily':
      return `Every day at ${time}`;
    case 'weekly':
      return describeWeekly(schedule.days ?? [], time);
    case 'interval':
      return describeInterval(schedule.everyMinutes ?? MINUTES_PER_HOUR);
    case 'once':
      return schedule.date ? `Once, on ${schedule.date} at ${time}` : 'Once — no date chosen yet';
    default:
      return 'Unscheduled';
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
