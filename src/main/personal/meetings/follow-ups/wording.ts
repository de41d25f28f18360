// The fixed words of the messages after a meeting. A message is in the language of what it lists: Arabic, or else English.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { namesDate } from '../texts/resolve-date.ts';
import { meetingDate } from '../wraps/meeting-date.ts';
import { isInArabic } from '../wraps/meeting-language.ts';
import { EVERYBODY, UNASSIGNED } from '../wraps/tasks.ts';

interface Words {
  locale: string;
  greetAll: string;
  decided: string;
  tasks: string;
  open: string;
  comma: string;
  unassigned: string;
  everybody: string;
  /** Who sends the message. */
  sender: string;
  mailSubject(title: string): string;
  mailOrigin(title: string, date: string): string;
  ownTasksSubject(title: string): string;
  ownTasks(name: string, title: string, date: string): string;
  issueOrigin(title: string, date: string): string;
  owner(name: string): string;
  taskOrigin(title: string): string;
  agreed(date: string): string;
  /** Behind the day on which it was agreed. */
  agreedFor(when: string): string;
}

const ENGLISH: Words = {
  locale: 'en-GB',
  greetAll: 'Hi all,',
  decided: 'What we decided:',
  tasks: "Who's doing what:",
  open: 'Still open:',
  comma: ', ',
  unassigned: UNASSIGNED,
  everybody: EVERYBODY,
  sender: 'me',
  mailSubject: (title) => `Follow-up: ${title}`,
  mailOrigin: (title, date) => `Notes from "${title}" (${date}).`,
  ownTasksSubject: (title) => `Your actions from ${title}`,
  ownTasks: (name, title, date) => `Hi ${name} — from "${title}" (${date}), you're on:`,
  issueOrigin: (title, date) => `From "${title}" on ${date}.`,
  owner: (name) => `Owner: ${name}`,
  taskOrigin: (title) => `From "${title}".`,
  agreed: (date) => `Agreed on ${date}`,
  agreedFor: (when) => `, for ${when}`,
};

/** A title often begins with «اجتماع», so none of these says the word before it. */
const ARABIC: Words = {
  locale: 'ar-u-nu-latn',
  greetAll: 'مرحبًا بالجميع،',
  decided: 'ما اتفقنا عليه:',
  tasks: 'المهام:',
  open: 'ما زال مفتوحًا:',
  comma: '، ',
  unassigned: 'لم يتولّها أحد بعد',
  everybody: 'الجميع',
  sender: 'أنا',
  mailSubject: (title) => `متابعة: ${title}`,
  mailOrigin: (title, date) => `ملخص «${title}» (${date}).`,
  ownTasksSubject: (title) => `مهامك من «${title}»`,
  ownTasks: (name, title, date) => `مرحبًا ${name}، هذه مهامك من «${title}» (${date}):`,
  issueOrigin: (title, date) => `من «${title}» (${date}).`,
  owner: (name) => `المهمة عند: ${name}`,
  taskOrigin: (title) => `من «${title}».`,
  agreed: (date) => `تم الاتفاق عليها في ${date}`,
  agreedFor: (when) => `، والموعد ${when}`,
};

/** "3:00 pm", where one hour was said. */
function hourIn(phrase: string, locale: string): string {
  const clocks = timesIn(phrase).flatMap(({ said: { clock } }) => (clock && !clock.isVague ? [clock] : []));
  const [clock] = clocks;
  if (!clock || clocks.length > 1) return '';
  const { hour, minute, half } = clock;
  const said = `${hour}:${String(minute).padStart(2, '0')}`;
  if (!half) return said;
  const parts = new Intl.DateTimeFormat(locale, { hour: 'numeric', hour12: true }).formatToParts(
    new Date(2000, 0, 1, half === 'am' ? 1 : 13),
  );
  return `${said} ${parts.find(({ type }) => type === 'dayPeriod')?.value ?? half}`;
}

export interface Wording extends Words {
  /** The day of the meeting. */
  date: string;
  ownerOf(task: Pick<WrapTask, 'ownerName'>): string;
  /** "By Friday, 7 March" as it was said, and "Thursday 6 March, 3:00" for "tomorrow at 3", which is read days later. */
  deadline(task: Pick<WrapTask, 'due' | 'duePhrase'>): string;
}

/** For a message that lists these. */
export function wordingFor(texts: readonly string[], { startedAt }: Pick<Wrap, 'startedAt'>): Wording {
  const words = isInArabic(texts) ? ARABIC : ENGLISH;
  const started = new Date(startedAt);
  const inWords = (day: Date, withYear: boolean) =>
    day.toLocaleDateString(words.locale, {
      weekday: 'long',
      day: 'numeric',
      month: 'long',
      ...(withYear && { year: 'numeric' }),
    });
  return {
    ...words,
    date: words === ARABIC ? inWords(started, true) : meetingDate({ startedAt }),
    ownerOf({ ownerName }) {
      if (ownerName === UNASSIGNED) return words.unassigned;
      return ownerName === EVERYBODY ? words.everybody : ownerName;
    },
    deadline({ due, duePhrase }) {
      if (!due || namesDate(duePhrase ?? '')) return duePhrase ?? '';
      const day = new Date(`${due}T12:00`);
      const when = inWords(day, day.getFullYear() !== started.getFullYear());
      return [when, hourIn(duePhrase ?? '', words.locale)].filter(Boolean).join(words.comma);
    },
  };
}
