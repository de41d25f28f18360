// The four schedules that the routine editor offers.
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import { DEFAULT_SCHEDULE_TIME } from '../../../../shared/commands/voice-shortcuts.ts';
import { said } from '../../../../shared/language/said.ts';
import { workingDays } from '../../../../shared/times/home.ts';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';

export const SCHEDULE_CHOICES = [
  { value: 'none', label: phrase('Only when I say it') },
  { value: 'daily', label: phrase('Every day') },
  { value: 'weekdays', label: phrase('Weekdays') },
  { value: 'weekly', label: phrase('Some days of the week') },
] as const;

type ScheduleChoice = (typeof SCHEDULE_CHOICES)[number]['value'];

/** By day number. */
export const shortDayNames = [
  phrase('Sun'),
  phrase('Mon'),
  phrase('Tue'),
  phrase('Wed'),
  phrase('Thu'),
  phrase('Fri'),
  phrase('Sat'),
];

const MONDAY = 1;

/** A kind that this editor does not make reads as "none". */
export function scheduleChoice(schedule: Schedule | null): ScheduleChoice {
  if (schedule?.kind === 'weekly') return 'weekly';
  if (schedule?.kind !== 'daily') return 'none';
  return schedule.days?.length ? 'weekdays' : 'daily';
}

/** Keeps what it can of the time and the days that are given. */
export function scheduleFor(
  choice: ScheduleChoice,
  given: Pick<Schedule, 'time' | 'days'> | null,
): Schedule | null {
  const time = given?.time || DEFAULT_SCHEDULE_TIME;
  if (choice === 'none') return null;
  if (choice === 'weekly') return { kind: 'weekly', time, days: given?.days?.length ? given.days : [MONDAY] };
  return choice === 'weekdays' ? { kind: 'daily', time, days: workingDays() } : { kind: 'daily', time };
}

export function routineScheduleText(schedule: Schedule | null, t: Translate): string {
  const time = said(schedule?.time ?? DEFAULT_SCHEDULE_TIME);
  switch (scheduleChoice(schedule)) {
    case 'daily':
      return t('Every day at {time}', { time });
    case 'weekdays':
      return t('Weekdays at {time}', { time });
    case 'weekly':
      return t('{days} at {time}', {
        days: (schedule?.days ?? []).map((day) => t(shortDayNames[day] ?? '')).join(t(', ')),
        time,
      });
    case 'none':
      return '';
  }
}
