// Says in a line what was kept, and how its times were understood: "Reminder: call Ben, Friday 9:00".
import { hasArabic } from '../../../shared/language/arabic.ts';
import { countedArabic } from '../../../shared/language/counted-arabic.ts';
import { shortDue } from '../../../shared/notes/due-text.ts';
import type { Reminder } from '../../../shared/notes/reminder.ts';
import type { Repeat } from '../../../shared/notes/repeat.ts';
import { shortenText } from '../../../shared/text/cut.ts';
import type { KeptThought } from './capture.ts';

const WHAT_CHARS = 60;

interface Words {
  notes: (count: number) => string;
  nothing: string;
  reminder: string;
  alarm: string;
  repeated: Partial<Record<Repeat, string>>;
  /** Where a repeat was asked for that no reminder can hold. */
  onlyOnce: string;
  /** Where a repeat was to end some day. */
  endless: string;
  /** Where no time was understood, and where nothing was set for that reason. */
  withoutTime: string;
  noneSet: string;
  /** Where it is not sure that this is the time that was meant. */
  unsure: string;
  comma: string;
}

export const KEPT_WORDS: Record<'en' | 'ar', Words> = {
  en: {
    notes: (count) => (count === 1 ? 'Saved a note' : `Saved ${count} notes`),
    nothing: 'Nothing was saved',
    reminder: 'Reminder',
    alarm: 'Alarm',
    repeated: {
      daily: 'every day',
      weekdays: 'on weekdays',
      weekly: 'every week',
      fortnightly: 'every two weeks',
      monthly: 'every month',
    },
    onlyOnce: 'only once, as I cannot repeat it that way',
    endless: 'until you cancel it',
    withoutTime: 'as no time to come was understood',
    noneSet: 'but set no reminder',
    unsure: 'please check the time, as it was not all clear',
    comma: ', ',
  },
  ar: {
    notes: (count) => `حُفظت ${countedArabic(count, ['ملاحظة', 'ملاحظتان', 'ملاحظات', 'ملاحظة'])}`,
    nothing: 'لم يُحفظ شيء',
    reminder: 'تذكير',
    alarm: 'منبّه',
    repeated: {
      daily: 'كل يوم',
      weekdays: 'أيام العمل',
      weekly: 'كل أسبوع',
      fortnightly: 'كل أسبوعين',
      monthly: 'كل شهر',
    },
    onlyOnce: 'مرة واحدة فقط، فهذا التكرار غير متاح',
    endless: 'حتى تلغيه',
    withoutTime: 'لأن الوقت فات أو لم يُفهم',
    noneSet: 'لكن دون تذكير',
    unsure: 'يُرجى التأكد من الوقت، فلم يكن واضحًا تمامًا',
    comma: '، ',
  },
};

function reminderText({ thought, reminders }: KeptThought, now: number, language: 'en' | 'ar'): string {
  const words = KEPT_WORDS[language];
  const [first] = reminders;
  const what = shortenText(first?.text ?? '', WHAT_CHARS);
  const due = ({ dueAt }: Reminder) => shortDue(dueAt, now, language);
  const facts = [
    ...(what ? [what] : []),
    ...reminders.map(due),
    words.repeated[first?.repeat ?? 'none'] ?? '',
    thought.times.some(({ onlyOnce }) => onlyOnce) ? words.onlyOnce : '',
    thought.times.some(({ endless }) => endless) ? words.endless : '',
    thought.times.length === 0 ? words.withoutTime : thought.sure ? '' : words.unsure,
  ];
  const title = thought.kind === 'alarm' ? words.alarm : words.reminder;
  return `${title}: ${facts.filter(Boolean).join(words.comma)}`;
}

/** In the language of what was said. */
export function keptText(kept: readonly KeptThought[], said: string, now: number): string {
  const language = hasArabic(said) ? 'ar' : 'en';
  const words = KEPT_WORDS[language];
  const notes = kept.filter(({ note, reminders }) => note && reminders.length === 0);
  const facts = [
    words.notes(notes.length),
    ...(notes.some(({ thought }) => thought.asked) ? [words.noneSet, words.withoutTime] : []),
  ];
  const set = kept.filter(({ reminders }) => reminders.length > 0);
  const lines = [
    ...(notes.length > 0 ? [facts.join(words.comma)] : []),
    ...set.map((thought) => reminderText(thought, now, language)),
  ];
  return lines.length > 0 ? lines.join('. ') : words.nothing;
}
