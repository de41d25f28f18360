// An alarm command in records and words.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { clockText } from '../../../../shared/notes/due-text.ts';
import type { Repeat } from '../../../../shared/notes/repeat.ts';

/** A time of day by the local clock. */
export interface ClockTime {
  hour: number;
  minute: number;
}

export type AlarmCommand =
  | { action: 'set'; dueAt: number; repeat: Repeat; label: string }
  | { action: 'stop' }
  | { action: 'snooze'; minutes: number }
  | { action: 'cancel'; all: boolean; at: ClockTime | null };

const EGYPTIAN = 'ar-EG';
/** An alarm within this many minutes is also told by how soon it rings. */
const LEAD_MINUTES = 90;

const REPEATED: Record<'en' | 'ar', Partial<Record<Repeat, string>>> = {
  en: { daily: ', every day', weekdays: ', on weekdays', weekly: ', every week' },
  ar: { daily: '، كل يوم', weekdays: '، أيام العمل', weekly: '، كل أسبوع' },
};

function englishLead(minutes: number): string {
  return ` — in ${minutes} ${minutes === 1 ? 'minute' : 'minutes'}`;
}

function arabicLead(minutes: number): string {
  return minutes === 1 ? ' — بعد دقيقة' : ` — بعد ${minutes} دقيقة`;
}

const ENGLISH = {
  clock: (time: number) => clockText(time),
  repeated: REPEATED.en,
  lead: englishLead,
  set: (clock: string) => `Alarm set for ${clock}`,
  stopped: 'Alarm stopped',
  noneRings: 'No alarm is ringing',
  snoozed: (minutes: number) => `Snoozed for ${minutes} minutes`,
  cancelled: 'Alarm cancelled',
  allCancelled: 'Alarms cancelled',
  noneAt: (clock: string) => `There is no alarm at ${clock}`,
  none: 'You have no alarms',
  severalCancelled: (count: number) => `Cancelled ${count} alarms`,
  oneCancelled: (clock: string) => `Cancelled the ${clock} alarm`,
};

const ARABIC: typeof ENGLISH = {
  clock: (time) => clockText(time, EGYPTIAN),
  repeated: REPEATED.ar,
  lead: arabicLead,
  set: (clock) => `المنبه مضبوط على ${clock}`,
  stopped: 'تم إيقاف المنبه',
  noneRings: 'مفيش منبه بيرن',
  snoozed: (minutes) => `تم التأجيل ${minutes} دقائق`,
  cancelled: 'تم إلغاء المنبه',
  allCancelled: 'تم إلغاء المنبه',
  noneAt: (clock) => `مفيش منبه الساعة ${clock}`,
  none: 'مفيش منبهات',
  severalCancelled: (count) => `تم إلغاء ${count} منبهات`,
  oneCancelled: (clock) => `تم إلغاء منبه ${clock}`,
};

/** The replies in the language of the request. */
export function wordsFor(text: string): typeof ENGLISH {
  return hasArabic(text) ? ARABIC : ENGLISH;
}

/** What the command will have done, before it runs. */
export function commandLabel(command: AlarmCommand, text: string): string {
  const words = wordsFor(text);
  switch (command.action) {
    case 'set':
      return words.set(words.clock(command.dueAt));
    case 'stop':
      return words.stopped;
    case 'snooze':
      return words.snoozed(command.minutes);
    case 'cancel':
      return command.all ? words.allCancelled : words.cancelled;
  }
}

export function setReply(dueAt: number, repeat: Repeat, text: string, now: number): string {
  const words = wordsFor(text);
  const minutes = Math.round((dueAt - now) / MINUTE_MS);
  const lead = minutes >= 1 && minutes <= LEAD_MINUTES ? words.lead(minutes) : '';
  return `${words.set(words.clock(dueAt))}${words.repeated[repeat] ?? ''}${lead}`;
}
