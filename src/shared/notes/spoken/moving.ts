// An alarm that is set already and is to ring at another time: "change my alarm from 7 to 7:30", "make my alarm half an hour
// later", "خلي المنبه الساعة 8 بدل 7". The whole request has to read like this.
import { MINUTE_MS } from '../../basics/time.ts';
import { anyClock, type Clock } from '../../times/grammar/clock.ts';
import { length, lengthOfOne } from '../../times/grammar/length.ts';
import { partOfDay, type SaidPart } from '../../times/grammar/part.ts';
import { as, either, inOrder, many, maybe, type Rule } from '../../times/grammar/rule.ts';
import { usualTimeOn } from '../../times/moment.ts';
import { timeWords } from '../../times/words/lexicon.ts';
import { ALARM, anyOfWords, CLOSINGS, KNOWN_WORDS, LEADS } from './request-words.ts';

interface Hour {
  clock: Clock;
  part?: SaidPart;
}

export interface MovedAlarm {
  /** The hour at which it was to ring; without one the next alarm is meant. */
  from?: Hour;
  to: Hour | { minutes: number };
}

const polite = many(anyOfWords(...LEADS));
const closing = many(anyOfWords(...CLOSINGS));
const alarm = inOrder(maybe(anyOfWords('my,the')), maybe(anyOfWords('next')), anyOfWords(...ALARM));
/** These say by themselves that it is another time. */
const change = anyOfWords('change,move,shift,reset,reschedule,push', 'غير,غيري,غيرلي,انقل,انقلي,حرك');
const put = anyOfWords('make,set,put', 'خلي,خليلي,حط,حطي,اضبط,اظبط,ظبط');
const delay = anyOfWords('delay,postpone', 'اخر,اخرلي,اجل');
const advance = anyOfWords('advance', 'قدم,قدملي');

const hour: Rule<Hour> = as(inOrder(anyClock, maybe(partOfDay)), ([clock, part]) => ({
  clock,
  ...(part && { part }),
}));
const from = as(inOrder(anyOfWords('from', 'من'), hour), ([, said]) => said);
const instead = as(
  inOrder(anyOfWords('instead of,rather than,not', 'بدل,بدل من,مش'), hour),
  ([, said]) => said,
);
const minutes = as(
  inOrder(maybe(anyOfWords('by', 'ب')), either(length, lengthOfOne)),
  ([, said]) => said.minutes || null,
);
const later = as(
  inOrder(
    minutes,
    either(
      as(anyOfWords('later', 'متاخر,بعدين'), () => 1),
      as(anyOfWords('earlier,sooner', 'بدري'), () => -1),
    ),
  ),
  ([count, side]) => ({ to: { minutes: side * count } }),
);

const request: Rule<MovedAlarm> = either(
  as(inOrder(either(change, put), alarm, later), ([, , said]) => said),
  as(inOrder(either(change, put), alarm, hour, instead), ([, , to, old]) => ({ from: old, to })),
  as(inOrder(change, alarm, maybe(from), hour), ([, , old, to]) => ({ ...(old && { from: old }), to })),
  as(inOrder(delay, alarm, minutes), ([, , count]) => ({ to: { minutes: count } })),
  as(inOrder(advance, alarm, minutes), ([, , count]) => ({ to: { minutes: -count } })),
);

/** Null for everything else. */
export function alarmToMove(said: string): MovedAlarm | null {
  const words = timeWords(said, KNOWN_WORDS);
  const begin = polite(words, 0)?.next ?? 0;
  const read = request(words, begin) ?? request(words, 0);
  return read && (closing(words, read.next)?.next ?? read.next) === words.length ? read.value : null;
}

const HALF_DAY_MINUTES = 12 * 60;

/** Whether an alarm at this time is the one that was named. */
export function ringsAt({ clock, part }: Hour, time: number): boolean {
  const wanted = new Date(usualTimeOn(new Date(time), { clock, ...(part && { part }) }, true));
  const at = new Date(time);
  const isTold = part ?? clock.half;
  const apart = Math.abs(wanted.getHours() * 60 + wanted.getMinutes() - at.getHours() * 60 - at.getMinutes());
  return apart === 0 || (!isTold && apart === HALF_DAY_MINUTES);
}

/** The new time of one that was to ring then. Without its half of the day, the hour is that which lies nearer. */
export function movedTime({ to }: MovedAlarm, time: number): number {
  if ('minutes' in to) return time + to.minutes * MINUTE_MS;
  const { clock, part } = to;
  const wanted = usualTimeOn(new Date(time), { clock, ...(part && { part }) }, true);
  if (part ?? clock.half) return wanted;
  const other = new Date(wanted).setHours(new Date(wanted).getHours() + 12);
  return Math.abs(other - time) < Math.abs(wanted - time) ? other : wanted;
}
