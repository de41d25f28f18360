// What is coming up: reminders, and the routines that the agent will carry out.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { describeSchedule } from '../../../../shared/agent/routines/schedule.ts';
import type { Reminder, UpcomingItem } from '../../../../shared/notes/reminder.ts';
import { describeRepeat } from '../../../../shared/notes/repeat.ts';
import { liveRoutineIds } from '../../../agent/runs/desk/desk.ts';
import { oneLine } from '../../../agent/memory/text/measures.ts';
import { listTasks } from '../../../agent/store/routines.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { nextRun } from '../../../work/routines/schedule/next-run.ts';
import { listReminders } from '../store/reminders.ts';
import { isStaleOneOff } from './due.ts';
import { retireStaleReminders } from './tick.ts';

const log = logger('reminders');

/** For one without words of its own. */
const inWords = wordedBy({ Reminder: 'تذكير', Routine: 'مهمة مجدولة' });

const LABEL_CHARS = 80;
const DETAIL_CHARS = 140;

function reminderItem(reminder: Reminder, now: number): UpcomingItem {
  const { id, text, snoozedUntil, repeat, alarm } = reminder;
  const dueAt = snoozedUntil ?? reminder.dueAt;
  return {
    kind: 'reminder',
    id,
    label: oneLine(text, LABEL_CHARS) || inWords('Reminder'),
    dueAt,
    repeat: describeRepeat(repeat),
    detail: 'Dorvane will tell you.',
    status: snoozedUntil !== undefined ? 'snoozed' : dueAt < now ? 'overdue' : 'waiting',
    ...(alarm && { alarm }),
  };
}

function routineItem(routine: Routine, running: boolean): UpcomingItem[] {
  const { id, enabled, name, schedule, instruction, unattended } = routine;
  // One that runs only once has no due time left while it runs.
  const isOnlyRun = running && schedule.kind === 'once';
  const dueAt = routine.nextRunAt ?? (isOnlyRun ? nextRun(schedule, 0) : null);
  if (!id || !enabled || !dueAt) return [];
  return [
    {
      kind: 'routine',
      id,
      label: oneLine(name, LABEL_CHARS) || inWords('Routine'),
      dueAt,
      repeat: describeSchedule(schedule),
      schedule,
      detail: oneLine(instruction, DETAIL_CHARS) || 'Dorvane will do it.',
      status: unattended ? 'runs on its own' : 'asks first',
      ...(running && { running }),
    },
  ];
}

function routineItems(): UpcomingItem[] {
  try {
    const live = liveRoutineIds();
    return listTasks().flatMap((routine) => routineItem(routine, live.includes(routine.id)));
  } catch (error) {
    log.error('could not read routines for the upcoming list:', error);
    return [];
  }
}

/** Soonest first. */
export function upcoming(now = Date.now()): UpcomingItem[] {
  retireStaleReminders(now);
  const reminders = listReminders()
    .filter((reminder) => reminder.status === 'pending' && !isStaleOneOff(reminder, now))
    .map((reminder) => reminderItem(reminder, now));
  return [...reminders, ...routineItems()].toSorted((first, second) => first.dueAt - second.dueAt);
}
