// The fixed words of the messages after a meeting, in the language in which it was held, or else in English.
import { meetingDate } from '../wraps/meeting-date.ts';
import { meetingLanguage } from '../wraps/meeting-language.ts';
import { UNASSIGNED } from '../wraps/tasks.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

interface Wording {
  greetAll: string;
  decided: string;
  tasks: string;
  open: string;
  /** In place of an owner. */
  unassigned: string;
  /** Before a date. */
  by: string;
  comma: string;
  mailSubject(title: string): string;
  mailOrigin(title: string, date: string): string;
  ownTasksSubject(title: string): string;
  ownTasks(name: string, title: string, date: string): string;
  issueOrigin(title: string, date: string): string;
  owner(name: string): string;
  taskOrigin(title: string): string;
  /** `when` is the deadline with its comma, or empty. */
  agreed(date: string, when: string): string;
}

const ENGLISH: Wording = {
  greetAll: 'Hi all,',
  decided: 'What we decided:',
  tasks: "Who's doing what:",
  open: 'Still open:',
  unassigned: UNASSIGNED,
  by: 'by',
  comma: ', ',
  mailSubject: (title) => `Follow-up: ${title}`,
  mailOrigin: (title, date) => `Notes from "${title}" (${date}).`,
  ownTasksSubject: (title) => `Your actions from ${title}`,
  ownTasks: (name, title, date) => `Hi ${name} — from "${title}" (${date}), you're on:`,
  issueOrigin: (title, date) => `From "${title}" on ${date}.`,
  owner: (name) => `Owner: ${name}`,
  taskOrigin: (title) => `From "${title}".`,
  agreed: (date, when) => `Agreed on ${date}${when}.`,
};

const ARABIC: Wording = {
  greetAll: 'مرحبًا بالجميع،',
  decided: 'ما اتفقنا عليه:',
  tasks: 'المهام:',
  open: 'ما زال مفتوحًا:',
  unassigned: 'لم يتولّها أحد بعد',
  by: 'بحلول',
  comma: '، ',
  mailSubject: (title) => `متابعة: ${title}`,
  mailOrigin: (title, date) => `ملخص اجتماع «${title}» (${date}).`,
  ownTasksSubject: (title) => `المهام من اجتماع ${title}`,
  ownTasks: (name, title, date) => `مرحبًا ${name}، هذه المهام من اجتماع «${title}» (${date}):`,
  issueOrigin: (title, date) => `من اجتماع «${title}» (${date}).`,
  owner: (name) => `المهمة عند: ${name}`,
  taskOrigin: (title) => `من اجتماع «${title}».`,
  agreed: (date, when) => `تم الاتفاق عليها في ${date}${when}.`,
};

export function wordingOf(wrap: Wrap): Wording & { date: string } {
  if (meetingLanguage(wrap) !== 'ar') return { ...ENGLISH, date: meetingDate(wrap) };
  const date = new Date(wrap.startedAt).toLocaleDateString('ar-u-nu-latn', {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
  });
  return { ...ARABIC, date };
}
