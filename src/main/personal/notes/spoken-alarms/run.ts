// Carries out a spoken alarm command, and answers in its language.
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { alarmLabel, saysAlarm } from '../../../../shared/notes/spoken/thought.ts';
import { parseWhen } from '../../../../shared/notes/spoken/when.ts';
import { logger } from '../../../core/log/logger.ts';
import { alarmIsRinging, ringingAlarm, stopAlarm } from '../alarm/ringer.ts';
import { cancelAlarm } from '../reminders/cancel.ts';
import { listAlarms } from '../reminders/due.ts';
import { createReminder } from '../store/reminders.ts';
import { type AlarmCommand, setReply, wordsFor } from './command.ts';
import { matchAlarmCommand } from './match.ts';

const log = logger('alarm');

export interface AlarmReply {
  ok: boolean;
  text: string;
}

type CommandOf<Action> = Extract<AlarmCommand, { action: Action }>;

function setAlarm({ dueAt, repeat, label }: CommandOf<'set'>): Reminder {
  const alarm = createReminder({ text: label, dueAt, repeat, alarm: true });
  log.info(`set for ${new Date(dueAt).toLocaleString()} (${repeat})`);
  return alarm;
}

function cancel({ all, at }: CommandOf<'cancel'>, text: string, now: number): AlarmReply {
  const words = wordsFor(text);
  const ringing = ringingAlarm();
  if (ringing && !all && !at) {
    cancelAlarm(ringing.id);
    return { ok: true, text: words.cancelled };
  }
  const alarms = listAlarms(now);
  const isAt = (time: Date) => time.getHours() === at?.hour && time.getMinutes() === at.minute;
  const targets = at
    ? alarms.filter(({ nextAt }) => isAt(new Date(nextAt)))
    : all
      ? alarms
      : alarms.slice(0, 1);
  const [first] = targets;
  if (!first) {
    const clock = at && words.clock(new Date(now).setHours(at.hour, at.minute));
    return { ok: false, text: clock ? words.noneAt(clock) : words.none };
  }
  for (const { id } of targets) cancelAlarm(id);
  const done =
    targets.length > 1
      ? words.severalCancelled(targets.length)
      : words.oneCancelled(words.clock(first.nextAt));
  return { ok: true, text: done };
}

function runAlarmCommand(command: AlarmCommand, text: string, now = Date.now()): AlarmReply {
  const words = wordsFor(text);
  if (command.action === 'set') {
    setAlarm(command);
    return { ok: true, text: setReply(command.dueAt, command.repeat, text, now) };
  }
  if (command.action === 'cancel') return cancel(command, text, now);
  if (!alarmIsRinging()) return { ok: false, text: words.noneRings };
  const minutes = command.action === 'snooze' ? command.minutes : 0;
  stopAlarm(minutes);
  return { ok: true, text: minutes > 0 ? words.snoozed(minutes) : words.stopped };
}

/** Null when the words are no alarm command. */
export function handleSpokenAlarm(text: string, now = Date.now()): AlarmReply | null {
  const command = matchAlarmCommand(text, now, { ringing: alarmIsRinging() });
  return command && runAlarmCommand(command, text, now);
}

/** For a note that asks for an alarm: sets it. Null when it asks for none, or names no time to come. */
export function alarmFromWords(said: string, now = Date.now()): Reminder | null {
  const text = said.trim();
  if (!text || !saysAlarm(text)) return null;
  const command = matchAlarmCommand(text, now, { ringing: false });
  if (command?.action === 'set') return setAlarm(command);
  const time = parseWhen(text, now, { soonest: true });
  if (!time || time.at <= now) return null;
  return setAlarm({ action: 'set', dueAt: time.at, repeat: time.repeat, label: alarmLabel(text, now) });
}
