// The time of a reminder as the agent's model gives it: "Friday 2026-10-02 17:00", or so many minutes from now. Models
// miscount days, so the weekday has to fit the date, and the user's own words are read as well.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { oneOf } from '../../../shared/basics/records.ts';
import { DAY_NAMES, hourMinute, localDayKey, MINUTE_MS } from '../../../shared/basics/time.ts';
import { calendarDistance } from '../../../shared/notes/due-text.ts';
import { describeRepeat, REPEATS } from '../../../shared/notes/repeat.ts';
import { sentenceOf } from '../../../shared/notes/spoken/sentence.ts';
import type { Thought } from '../../../shared/notes/spoken/thought.ts';
import { requestIn } from '../../../shared/notes/spoken/thoughts.ts';
import type { SaidTime } from '../../../shared/times/grammar/said-time.ts';
import type { Moment } from '../../../shared/times/moment.ts';
import { flag, num, str } from '../../agent/tools/arguments.ts';

const WHEN = /^(?:(\p{L}+)\W+)?(\d{4})-(\d\d)-(\d\d)[T ]+(\d\d?):(\d\d)(?::\d\d)?$/u;
const SHAPE = '"when" is written as "Friday 2026-10-02 17:00", in local time';

/** In the form in which the model gives it. */
export function writtenTime(time: number): string {
  const date = new Date(time);
  return `${DAY_NAMES[date.getDay()]} ${localDayKey(date)} ${hourMinute(date)}`;
}

/** A time, or what is wrong with it. */
function timeIn(when: string, now: number): number | string {
  const [, weekday, ...numbers] = WHEN.exec(when.trim()) ?? [];
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = numbers.map(Number);
  const date = new Date(year, month - 1, day, hour, minute);
  if (numbers.length === 0 || date.getDate() !== day || date.getMonth() !== month - 1)
    return `${SHAPE}, and "${when}" is no such time`;
  const name = DAY_NAMES[date.getDay()] ?? '';
  if (weekday && !name.toLowerCase().startsWith(weekday.toLowerCase().slice(0, 3)))
    return `${localDayKey(date)} is a ${name}, not a ${weekday}. Now it is ${writtenTime(now)}. Give the day that the user meant`;
  return date.getTime() > now ? date.getTime() : `${when} is past: now it is ${writtenTime(now)}`;
}

/** "in 90 minutes" and "tomorrow at 10:00" are as plain as the date. "10:00" alone could be either half of the day. */
function saidMoment(when: string, now: number): Moment | null {
  const { what, times, sure } = requestIn(when, 'reminder', now);
  const { length, day, clock } = sentenceOf(when).times[0]?.said ?? {};
  const isPlain = sure && !what && times.length === 1 && (length ?? (day && clock));
  return (isPlain && times[0]) || null;
}

/** Null where the model gave none, and a text that says what is wrong with it. */
export function timeFromModel(args: UnknownRecord, now: number): Moment | string | null {
  const repeat = oneOf(args.repeat, REPEATS, 'none');
  const when = str(args.when);
  const minutes = num(args.inMinutes, 0);
  if (minutes > 0) return { at: now + minutes * MINUTE_MS, repeat, fromNow: true };
  if (!when) return null;
  const said = WHEN.test(when.trim()) ? null : saidMoment(when, now);
  if (said) return repeat === 'none' ? said : { ...said, repeat };
  const at = timeIn(when, now);
  return typeof at === 'string' ? at : { at, repeat };
}

const saysHour = ({ clock, length, offset, prayer, pastHour }: SaidTime) =>
  Boolean(clock ?? length ?? offset ?? prayer ?? pastHour);

/** What the user's words say instead, for the model to look at them again. Null when both agree. */
export function otherReading(
  text: string,
  read: readonly Thought[],
  { at, repeat }: Moment,
  args: UnknownRecord,
): string | null {
  const times = read.flatMap((thought) => (thought.sure ? thought.times : []));
  if (times.length === 0 || flag(args.sure)) return null;
  const isExact = sentenceOf(text).times.some(({ said }) => saysHour(said));
  const isSame = (time: Moment) =>
    time.repeat === repeat &&
    (isExact ? Math.abs(time.at - at) <= 2 * MINUTE_MS : calendarDistance(time.at, at) === 0);
  if (times.some(isSame)) return null;
  const readings = times
    .map((time) => `${writtenTime(time.at)}, ${describeRepeat(time.repeat)}`)
    .join(' and ');
  return `nothing was set yet: you gave ${writtenTime(at)}, ${describeRepeat(repeat)}, and the user's words read as ${readings}. Look at them again and send the time that they mean, with "sure": true`;
}
