// An alarm command in records and words.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { ARABIC_MINUTES, countedArabic } from '../../../../shared/language/counted-arabic.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { shortDue } from '../../../../shared/notes/due-text.ts';
import { alarmsToCancel, type CancelledAlarms } from '../../../../shared/notes/spoken/cancelling.ts';
import {
  alarmToMove,
  type Hour,
  hourInstead,
  type MovedAlarm,
} from '../../../../shared/notes/spoken/moving.ts';
import { answerToAlarm, type RingingAnswer } from '../../../../shared/notes/spoken/ringing.ts';
import { sentenceOf } from '../../../../shared/notes/spoken/sentence.ts';
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { KEPT_WORDS } from '../kept-text.ts';

export type AlarmCommand =
  | RingingAnswer
  | ({ action: 'cancel'; instead?: readonly Thought[]; insteadAt?: Hour } & CancelledAlarms)
  | ({ action: 'move' } & MovedAlarm)
  | { action: 'set'; alarms: readonly Thought[] };

/** A longer utterance is about something else. */
const MAX_WORDS = 16;

const AND_BEFORE = /(?:^|\s)(?:and|then|plus|also)[\s,]*$/i;
const ARABIC_AND = /^و ?\p{L}{2}/u;

/** "Set an alarm for 7 and then open Spotify" */
function asksForMore({ text, what }: Thought): boolean {
  return what !== '' && (AND_BEFORE.test(text.slice(0, text.lastIndexOf(what))) || ARABIC_AND.test(what));
}

/** An alarm whose name holds another time may not have been understood. */
function isPlain(thought: Thought): boolean {
  const { kind, what, times, sure, mayBeTwo } = thought;
  return (
    kind === 'alarm' &&
    times.length > 0 &&
    sure &&
    !mayBeTwo &&
    !asksForMore(thought) &&
    sentenceOf(what).times.length === 0
  );
}

const JOINT = /[,،.]\s+(?:(?:and|then)\s+)?|\s+(?:and|then)\s+|\s+و(?=\p{L}{2})/giu;
const INSTEAD = /\s+(?:instead|بداله|بدله|بدل(?:ا|ه)? منه)(?=[.!]?$)/i;

/** "Cancel the alarm at 8 and set one for 9": what is asked for behind the "and". */
function cancelAndSet(said: string, now: number): AlarmCommand | null {
  for (const { 0: joint, index } of said.matchAll(JOINT)) {
    const cancelled = alarmsToCancel(said.slice(0, index), now);
    const rest = said.slice(index + joint.length).replace(INSTEAD, '');
    const insteadAt = cancelled && hourInstead(rest);
    if (insteadAt) return { action: 'cancel', ...cancelled, insteadAt };
    const instead = cancelled ? thoughtsIn(rest, now) : [];
    const isClear = instead.every(({ asked, times, sure }) => asked && times.length > 0 && sure);
    if (cancelled && instead.length > 0 && isClear) return { action: 'cancel', ...cancelled, instead };
  }
  return null;
}

/** "Stop" and "snooze" alone are commands only while an alarm rings. */
export function matchAlarmCommand(
  said: string,
  now: number,
  { ringing }: { ringing: boolean },
): AlarmCommand | null {
  const answer = ringing ? answerToAlarm(said, now) : null;
  if (answer) return answer;
  if (splitWords(said).length > MAX_WORDS) return null;
  const both = cancelAndSet(said, now);
  if (both) return both;
  const cancelled = alarmsToCancel(said, now);
  if (cancelled) return cancelled.onlyRinging ? { action: 'stop' } : { action: 'cancel', ...cancelled };
  const moved = alarmToMove(said, now);
  if (moved) return { action: 'move', ...moved };
  const thoughts = thoughtsIn(said, now);
  return thoughts.length > 0 && thoughts.every(isPlain) ? { action: 'set', alarms: thoughts } : null;
}

/** An alarm within this many minutes is also told by how soon it rings. */
const LEAD_MINUTES = 90;
const DAY_MINUTES = 24 * 60;

const ENGLISH = {
  clock: (time: number) => timeOfDay(time, 'en'),
  due: (time: number, now: number) => shortDue(time, now, 'en'),
  lead: (minutes: number) => ` — in ${minutes} ${minutes === 1 ? 'minute' : 'minutes'}`,
  set: (clock: string) => `Alarm set for ${clock}`,
  and: ' and ',
  stopped: 'Alarm stopped',
  noneRings: 'No alarm is ringing',
  snoozed: (minutes: number) => `Snoozed for ${minutes} minutes`,
  snoozedUntil: (clock: string) => `Snoozed until ${clock}`,
  moved: 'Alarm moved',
  to: (clock: string) => ` to ${clock}`,
  past: (clock: string) => `${clock} is past, so the alarm stays as it was`,
  cancelled: 'Alarm cancelled',
  allCancelled: 'Alarms cancelled',
  noneAt: (clock: string) => `There is no alarm at ${clock}`,
  noneThen: 'There is no alarm on that day',
  none: 'You have no alarms',
  noTimer: 'No timer is running',
  severalCancelled: (count: number) => `Cancelled ${count} alarms`,
  oneCancelled: (clock: string) => `Cancelled the ${clock} alarm`,
  onlyOnce: (due: string) => ` this once. It rings again ${due}`,
};

const ARABIC: typeof ENGLISH = {
  clock: (time) => timeOfDay(time, 'ar'),
  due: (time, now) => shortDue(time, now, 'ar'),
  lead: (minutes) => ` — بعد ${countedArabic(minutes, ARABIC_MINUTES)}`,
  set: (clock) => `ضُبط المنبّه على ${clock}`,
  and: ' و',
  stopped: 'أُوقف المنبّه',
  noneRings: 'لا يرن أي منبّه الآن',
  snoozed: (minutes) => `أُجّل المنبّه ${countedArabic(minutes, ARABIC_MINUTES)}`,
  snoozedUntil: (clock) => `أُجّل المنبّه حتى ${clock}`,
  moved: 'نُقل المنبّه',
  to: (clock) => ` إلى ${clock}`,
  past: (clock) => `فات وقت ${clock}، فبقي المنبّه كما كان`,
  cancelled: 'أُلغي المنبّه',
  allCancelled: 'أُلغيت المنبّهات',
  noneAt: (clock) => `لا يوجد منبّه في ${clock}`,
  noneThen: 'لا يوجد منبّه في ذلك اليوم',
  none: 'لا توجد منبّهات',
  noTimer: 'لا يوجد مؤقّت قيد التشغيل',
  severalCancelled: (count) => `أُلغي ${countedArabic(count, ['منبّه', 'منبّهان', 'منبّهات', 'منبّهًا'])}`,
  oneCancelled: (clock) => `أُلغي منبّه ${clock}`,
  onlyOnce: (due) => ` هذه المرة فقط، وسيرن مجددًا ${due}`,
};

/** The replies in the language of the request. */
export function wordsFor(text: string): typeof ENGLISH {
  return hasArabic(text) ? ARABIC : ENGLISH;
}

/** Longer than this is told by when it ends. */
const LONG_SNOOZE = 60;

export function snoozedText(minutes: number, text: string, now: number): string {
  const words = wordsFor(text);
  return minutes > LONG_SNOOZE
    ? words.snoozedUntil(words.clock(now + minutes * MINUTE_MS))
    : words.snoozed(minutes);
}

/** The clock time alone is clear for a day. */
export function setReply(alarms: readonly Thought[], text: string, now: number): string {
  const words = wordsFor(text);
  const { repeated, onlyOnce, endless, comma } = KEPT_WORDS[hasArabic(text) ? 'ar' : 'en'];
  const times = alarms.flatMap((alarm) => alarm.times);
  const inMinutes = (at: number) => Math.round((at - now) / MINUTE_MS);
  const due = times.map(({ at }) => (inMinutes(at) < DAY_MINUTES ? words.clock(at) : words.due(at, now)));
  const [first] = times;
  const minutes = inMinutes(first?.at ?? now);
  const facts = [
    repeated[first?.repeat ?? 'none'],
    times.some((time) => time.onlyOnce) ? onlyOnce : '',
    times.some((time) => time.endless) ? endless : '',
  ];
  const lead = times.length === 1 && minutes >= 1 && minutes <= LEAD_MINUTES ? words.lead(minutes) : '';
  return [words.set(due.join(words.and)), ...facts.filter(Boolean)].join(comma) + lead;
}

/** What the command will have done, before it runs. */
export function commandLabel(command: AlarmCommand, text: string, now: number): string {
  const words = wordsFor(text);
  switch (command.action) {
    case 'set':
      return setReply(command.alarms, text, now);
    case 'stop':
      return words.stopped;
    case 'snooze':
      return snoozedText(command.minutes, text, now);
    case 'move':
      return words.moved;
    case 'cancel':
      return command.all ? words.allCancelled : words.cancelled;
  }
}
