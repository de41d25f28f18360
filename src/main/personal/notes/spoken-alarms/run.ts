// Carries out a spoken alarm command or a plain request for a reminder, and answers in its language.
import type { RunStarter } from '../../../../shared/agent/run-trigger.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import type { AlarmView } from '../../../../shared/notes/reminder.ts';
import { movedTime, ringsAt, timeInstead } from '../../../../shared/notes/spoken/moving.ts';
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { thoughtsHeard } from '../../../../shared/notes/spoken/thoughts.ts';
import { alarmIsRinging, ringingAlarm, stopAlarm } from '../alarm/ringer.ts';
import { keepThought, sourceOfRequest } from '../capture.ts';
import { keptText } from '../kept-text.ts';
import { cancelAlarm } from '../reminders/cancel.ts';
import { listAlarms } from '../reminders/due.ts';
import { moveStandingReminder, namesStandingReminder } from '../reminders/standing.ts';
import { forgetPresented } from '../reminders/tick.ts';
import { createReminder, findReminder, skipOccurrence, updateReminder } from '../store/reminders.ts';
import { type AlarmCommand, matchAlarmCommand, setReply, snoozedText, wordsFor } from './command.ts';

export interface SpokenReply {
  ok: boolean;
  text: string;
}

type CommandOf<Action> = Extract<AlarmCommand, { action: Action }>;

const isSameDay = (one: number, other: number) =>
  new Date(one).toDateString() === new Date(other).toDateString();

const isTimer = ({ id }: AlarmView) => findReminder(id)?.fromNow === true;

/** "My alarm", while one is set for the morning and a timer runs: only the user knows which. */
const mayBeTimer = (alarms: readonly AlarmView[]) => alarms.some(isTimer) && !alarms.every(isTimer);

/** "Tomorrow's alarm" of a series is left out once. */
function cancelOn(day: number | null, { id, nextAt, repeat }: AlarmView): void {
  if (day !== null && repeat !== 'none') skipOccurrence(id, nextAt);
  else cancelAlarm(id);
}

interface CancelReply extends SpokenReply {
  /** When the alarm that is gone was to ring. */
  wasAt?: number;
}

/** Null when it is not clear which: a series may ring on that day, but has another time before it. */
function cancel(
  { all, at, day, isTimer: onlyTimers }: CommandOf<'cancel'>,
  text: string,
  now: number,
): CancelReply | null {
  const words = wordsFor(text);
  const ringing = ringingAlarm();
  if (ringing && !all && !at && (day === null || isSameDay(day, now))) {
    if (day === null) cancelAlarm(ringing.id);
    else stopAlarm();
    return { ok: true, text: words.cancelled };
  }
  const isAt = (time: Date) =>
    !at ||
    (time.getMinutes() === at.minute &&
      (at.eitherHalf ? time.getHours() % 12 === at.hour % 12 : time.getHours() === at.hour));
  const alarms = listAlarms(now).filter((alarm) => !onlyTimers || isTimer(alarm));
  const found = alarms.filter(
    ({ nextAt }) => isAt(new Date(nextAt)) && (day === null || isSameDay(nextAt, day)),
  );
  const [first] = found;
  if (!first) {
    if (onlyTimers) return { ok: false, text: words.noTimer };
    if (alarms.length === 0) return { ok: false, text: words.none };
    if (day !== null && alarms.some(({ repeat }) => repeat !== 'none')) return null;
    const clock = at && words.clock(new Date(now).setHours(at.hour, at.minute));
    return { ok: false, text: clock ? words.noneAt(clock) : words.noneThen };
  }
  if (!all && !at && mayBeTimer(found)) return null;
  // Of those at 7:00 and at 19:00 only the next one was meant.
  const isMeant = (nextAt: number) => new Date(nextAt).getHours() === new Date(first.nextAt).getHours();
  const targets = all ? found : at ? found.filter(({ nextAt }) => isMeant(nextAt)) : [first];
  for (const alarm of targets) cancelOn(day, alarm);
  const done =
    targets.length > 1
      ? words.severalCancelled(targets.length)
      : words.oneCancelled(words.clock(first.nextAt));
  const next = listAlarms(now).find(({ id }) => targets.some((target) => target.id === id));
  const onlyOnce = next ? words.onlyOnce(words.due(next.nextAt, now)) : '';
  return { ok: true, text: done + onlyOnce, ...(!all && { wasAt: first.nextAt }) };
}

function nextAt({ hour, minute }: NonNullable<CommandOf<'cancel'>['at']>, now: number): number {
  const at = new Date(now).setHours(hour, minute, 0, 0);
  return at > now ? at : new Date(at).setDate(new Date(at).getDate() + 1);
}

function cancelAndSet(command: CommandOf<'cancel'>, text: string, now: number): SpokenReply | null {
  const done = cancel(command, text, now);
  if (!done) return null;
  const { ok, text: cancelled } = done;
  const { at: named, instead = [], insteadAt } = command;
  const wasAt = done.wasAt ?? (named ? nextAt(named, now) : undefined);
  const at = insteadAt && timeInstead(insteadAt, wasAt, now);
  const alarm = (dueAt: number): Thought => ({
    kind: 'alarm',
    text,
    what: '',
    times: [{ at: dueAt, repeat: 'none' }],
    asked: true,
    sure: true,
  });
  const thoughts = at === undefined ? instead : [alarm(at)];
  if (thoughts.length === 0) return { ok, text: cancelled };
  const kept = thoughts.map((thought) => keepThought(thought, 'voice', now));
  return { ok, text: `${cancelled}. ${keptText(kept, text, now)}` };
}

function move(command: CommandOf<'move'>, said: string, now: number): SpokenReply | null {
  const words = wordsFor(said);
  const alarms = listAlarms(now);
  const { from, day } = command;
  const found = alarms.filter(
    ({ nextAt }) => (!from || ringsAt(from, nextAt)) && (day === undefined || isSameDay(nextAt, day)),
  );
  const [alarm] = found;
  if (!alarm) return { ok: false, text: alarms.length === 0 ? words.none : words.noneThen };
  if (!from && mayBeTimer(found)) return null;
  const dueAt = movedTime(command, alarm.nextAt);
  if (dueAt <= now) return { ok: false, text: words.past(words.clock(dueAt)) };
  const text = `${words.moved}${words.to(words.clock(dueAt))}`;
  // "Move tomorrow's alarm to six": the others of the series stay.
  if (day !== undefined && alarm.repeat !== 'none') {
    skipOccurrence(alarm.id, alarm.nextAt);
    createReminder({ text: alarm.label, dueAt, alarm: true });
    const next = listAlarms(now).find(({ id }) => id === alarm.id);
    return { ok: true, text: text + (next ? words.onlyOnce(words.due(next.nextAt, now)) : '') };
  }
  updateReminder(alarm.id, { dueAt });
  forgetPresented(alarm.id);
  return { ok: true, text };
}

function runAlarmCommand(command: AlarmCommand, text: string, now: number): SpokenReply | null {
  const words = wordsFor(text);
  if (command.action === 'set') {
    for (const alarm of command.alarms) keepThought(alarm, 'voice', now);
    return { ok: true, text: setReply(command.alarms, text, now) };
  }
  if (command.action === 'cancel') return cancelAndSet(command, text, now);
  if (command.action === 'move') return move(command, text, now);
  if (!alarmIsRinging()) return { ok: false, text: words.noneRings };
  const minutes = command.action === 'snooze' ? command.minutes : 0;
  stopAlarm(minutes);
  return { ok: true, text: minutes > 0 ? snoozedText(minutes, text, now) : words.stopped };
}

/** Null when the words are no alarm command, or do not say which alarm. */
export function handleSpokenAlarm(text: string, now = Date.now()): SpokenReply | null {
  const command = matchAlarmCommand(text, now, { ringing: alarmIsRinging() });
  return command && runAlarmCommand(command, text, now);
}

/** The same for an alarm that is set already or rings. Null when nothing was done. */
export function changeAlarm(text: string, now = Date.now()): string | null {
  const command = matchAlarmCommand(text, now, { ringing: alarmIsRinging() });
  const reply = command && command.action !== 'set' ? runAlarmCommand(command, text, now) : null;
  return reply?.ok ? reply.text : null;
}

const NAMES_REMINDING = /remind|remember|فكر|ذكر|ذكير|نبه|تنس/;
/** Sets reminders that the words plainly ask for, each with its time, or moves one that is set. Null for everything else. */
export function handleSpokenReminder(
  text: string,
  { now = Date.now(), trigger, heard = text }: { now?: number; trigger?: RunStarter; heard?: string } = {},
): SpokenReply | null {
  const words = normalizeArabic(text);
  // "Tell me at six whether it rains" is work for the agent.
  if (!NAMES_REMINDING.test(words)) return null;
  const thoughts = thoughtsHeard(text, heard, now);
  if (namesStandingReminder(words)) {
    const [thought, another] = thoughts;
    const moved = thought && !another && moveStandingReminder(thought, now);
    return moved
      ? { ok: true, text: keptText([{ thought, note: null, reminders: [moved] }], text, now) }
      : null;
  }
  const isPlain = thoughts.every(
    ({ kind, asked, what, times, sure, mayBeTwo }) =>
      kind === 'reminder' && asked && what && times.length > 0 && sure && !mayBeTwo,
  );
  if (thoughts.length === 0 || !isPlain) return null;
  const kept = thoughts.map((thought) => keepThought(thought, sourceOfRequest(trigger), now));
  return { ok: kept.every(({ reminders }) => reminders.length > 0), text: keptText(kept, text, now) };
}
