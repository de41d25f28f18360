// A routine's schedule in one line.
import { DAY_NAMES } from '../../basics/time.ts';
import { localeFor, timeOfDay } from '../../language/local-times.ts';
import { fillPlaceholders, said, type Said } from '../../language/said.ts';

export const ARABIC_SCHEDULES: Readonly<Record<string, string>> = {
  'Every day at {time}': 'كل يوم الساعة {time}',
  '{days} at {time}': '{days} الساعة {time}',
  '{days}, {day}': '{days} و{day}',
  Sun: 'الأحد',
  Mon: 'الاثنين',
  Tue: 'الثلاثاء',
  Wed: 'الأربعاء',
  Thu: 'الخميس',
  Fri: 'الجمعة',
  Sat: 'السبت',
  'Only when I ask': 'عند الطلب فقط',
  'Every 1 hour': 'كل ساعة',
  'Every {n} hours': 'كل {n} ساعة',
  'Every 1 minute': 'كل دقيقة',
  'Every {n} minutes': 'كل {n} دقيقة',
  'Once, on {date} at {time}': 'مرة واحدة في {date} الساعة {time}',
  'Weekly — no days chosen yet': 'كل أسبوع، ولم تُختر الأيام بعد',
  'Once — no date chosen yet': 'مرة واحدة، ولم يُختر التاريخ بعد',
  Unscheduled: 'بلا موعد',
};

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

function saidDays(days: readonly number[]): Said | undefined {
  const [first, ...others] = days
    .toSorted((one, other) => one - other)
    .flatMap((day) => DAY_NAMES[day]?.slice(0, 3) ?? [])
    .map((name) => said(name));
  return first && others.reduce((named, day) => said('{days}, {day}', { days: named, day }), first);
}

function saidWeekly(days: readonly number[], time: Said): Said {
  const named = saidDays(days);
  return named ? said('{days} at {time}', { days: named, time }) : said('Weekly — no days chosen yet');
}

function saidInterval(everyMinutes: number): Said {
  const minutes = Math.max(1, Math.round(everyMinutes));
  const hours = minutes / MINUTES_PER_HOUR;
  if (Number.isInteger(hours))
    return hours === 1 ? said('Every 1 hour') : said('Every {n} hours', { n: hours });
  return minutes === 1 ? said('Every 1 minute') : said('Every {n} minutes', { n: minutes });
}

export function saidSchedule(schedule: DescribedSchedule): Said {
  // Said, so that whoever shows them writes them in the form of the language.
  const time = said(schedule.time ?? DEFAULT_TIME);
  switch (schedule.kind) {
    case 'manual':
      return said('Only when I ask');
    case 'daily':
      return said('Every day at {time}', { time });
    case 'weekly':
      return saidWeekly(schedule.days ?? [], time);
    case 'interval':
      return saidInterval(schedule.everyMinutes ?? MINUTES_PER_HOUR);
    case 'once':
      return schedule.date
        ? said('Once, on {date} at {time}', { date: said(schedule.date), time })
        : said('Once — no date chosen yet');
    default:
      return said('Unscheduled');
  }
}

/** Beside the next time itself, which tells the day and the clock time already. */
export function saidRepetition(schedule: DescribedSchedule): Said {
  if (schedule.kind === 'once') return said('once');
  if (schedule.kind === 'daily') return said('every day');
  return (schedule.kind === 'weekly' && saidDays(schedule.days ?? [])) || saidSchedule(schedule);
}

export function describeSchedule(
  schedule: DescribedSchedule,
  t: (schedule: Said) => string = fillPlaceholders,
): string {
  return t(saidSchedule(schedule));
}

/** "Monday 4 January at 08:00", in local time. */
export function describeRunTime(at: number, inArabic = false): string {
  const date = new Date(at);
  if (inArabic) {
    const locale = localeFor('ar');
    const weekday = date.toLocaleDateString(locale, { weekday: 'long' });
    const day = date.toLocaleDateString(locale, { day: 'numeric', month: 'long' });
    return `يوم ${weekday} ${day} الساعة ${timeOfDay(at, 'ar')}`;
  }
  return date.toLocaleString('en-GB', {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    hour: '2-digit',
    minute: '2-digit',
  });
}
