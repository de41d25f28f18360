// An alarm that is set already and is to ring at another time: "change my alarm from 7 to 7:30", "make my 8 o'clock alarm 8:20",
// "خلي المنبه الساعة 8 بدل 7". The whole request has to read like this.
import { MINUTE_MS } from '../../basics/time.ts';
import { anyClock, type Clock } from '../../times/grammar/clock.ts';
import { type Day } from '../../times/grammar/calendar.ts';
import { day as anyDay } from '../../times/grammar/day.ts';
import { length, lengthOfOne } from '../../times/grammar/length.ts';
import { partOfDay, type SaidPart } from '../../times/grammar/part.ts';
import { as, either, inOrder, many, maybe, type Rule } from '../../times/grammar/rule.ts';
import { momentOf, usualTimeOn } from '../../times/moment.ts';
import { timeWords } from '../../times/words/lexicon.ts';
import { ALARM, anyOfWords, ARTICLE, CLOSINGS, KNOWN_WORDS, LEADS, SET, WAKE } from './request-words.ts';
import { withoutOwningDays } from './sentence.ts';

export interface Hour {
  clock: Clock;
  part?: SaidPart;
}

export interface MovedAlarm {
  /** The hour at which it was to ring, and a moment on the day; without them the next alarm is meant. */
  from?: Hour;
  day?: number;
  to: Hour | { minutes: number };
}

/** As it is said, with the day's own words. */
type SaidMove = Omit<MovedAlarm, 'day'> & { day?: Day };

const polite = many(anyOfWords(...LEADS));
const closing = many(anyOfWords(...CLOSINGS));
const owner = inOrder(maybe(anyOfWords('my,the')), maybe(anyOfWords('next')));
/** These say by themselves that it is another time. */
const change = anyOfWords('change,move,shift,reset,reschedule,push', 'غير,غيري,غيرلي,انقل,انقلي,حرك');
const put = anyOfWords('make,set,put', 'خلي,خليلي,حط,حطي,اضبط,اظبط,ظبط');
const delay = anyOfWords('delay,postpone', 'اخر,اخرلي,اجل');
const advance = anyOfWords('advance', 'قدم,قدملي');

const hour: Rule<Hour> = as(inOrder(anyClock, maybe(partOfDay)), ([clock, part]) => ({
  clock,
  ...(part && { part }),
}));
const on = maybe(as(anyDay, ({ day }) => day));
const onDay = (day: Day | undefined) => (day ? { day } : {});
/** "Tomorrow's alarm", "the alarm on Friday" */
const alarm: Rule<Pick<SaidMove, 'day'>> = as(
  inOrder(owner, on, anyOfWords(...ALARM), on),
  ([, before, , behind]) => onDay(before ?? behind),
);
/** "My 7 o'clock alarm": one that stands, as its hour tells */
const standing: Rule<Pick<SaidMove, 'day' | 'from'>> = as(
  inOrder(owner, on, hour, anyOfWords(...ALARM), on),
  ([, before, from, , behind]) => ({ from, ...onDay(before ?? behind) }),
);
const alarmAt = either(
  standing,
  as(inOrder(alarm, hour), ([which, from]) => ({ ...which, from })),
);
const from = as(inOrder(anyOfWords('from', 'من'), hour), ([, said]) => said);
/** "Push it back to eight" */
const away = maybe(anyOfWords('back,forward,up,out,on'));
const to = as(inOrder(away, hour, maybe(anyOfWords('instead', 'بداله,بدله,بدل منه'))), ([, said]) => said);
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

const whole = <Value>(rule: Rule<Value>): Rule<Value> => {
  return (words, at) => {
    const read = rule(words, at);
    return read && (closing(words, read.next)?.next ?? read.next) === words.length ? read : null;
  };
};

const anyOfThem = either(alarmAt, alarm);
const request: Rule<SaidMove> = either(
  whole(as(inOrder(either(change, put), anyOfThem, later), ([, which, said]) => ({ ...which, ...said }))),
  whole(
    as(inOrder(either(change, put), alarm, hour, instead), ([, which, said, old]) => ({
      ...which,
      from: old,
      to: said,
    })),
  ),
  whole(as(inOrder(put, standing, to), ([, which, said]) => ({ ...which, to: said }))),
  whole(as(inOrder(change, alarmAt, to), ([, which, said]) => ({ ...which, to: said }))),
  whole(
    as(inOrder(change, alarm, maybe(from), to), ([, which, old, said]) => ({
      ...which,
      ...(old && { from: old }),
      to: said,
    })),
  ),
  whole(as(inOrder(delay, anyOfThem, minutes), ([, which, count]) => ({ ...which, to: { minutes: count } }))),
  whole(
    as(inOrder(advance, anyOfThem, minutes), ([, which, count]) => ({ ...which, to: { minutes: -count } })),
  ),
);

/** Null for everything else. */
export function alarmToMove(said: string, now = Date.now()): MovedAlarm | null {
  const words = timeWords(withoutOwningDays(said), KNOWN_WORDS);
  const begin = polite(words, 0)?.next ?? 0;
  const read = request(words, begin) ?? request(words, 0);
  if (!read) return null;
  const { day, ...move } = read.value;
  const moment = day ? momentOf({ day }, { now }) : null;
  return { ...move, ...(moment && { day: moment.at }) };
}

const another = either(
  anyOfWords('it,one,a new one,another one,another', 'واحد,واحد تاني,واحد ثاني,واحد جديد'),
  inOrder(maybe(anyOfWords(...ARTICLE)), anyOfWords(...ALARM)),
);
const replacing = whole(
  as(inOrder(either(inOrder(anyOfWords(...SET), another), anyOfWords(...WAKE)), to), ([, said]) => said),
);

/** The hour of an alarm that takes the place of one that was cancelled: "and set one for nine". */
export function hourInstead(said: string): Hour | null {
  return replacing(timeWords(said, KNOWN_WORDS), 0)?.value ?? null;
}

/** When it rings: beside the one whose place it takes, or else soon. */
export function timeInstead(to: Hour, replaced: number | undefined, now: number): number | undefined {
  return replaced === undefined ? momentOf(to, { now, alarm: true })?.at : movedTime({ to }, replaced);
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
