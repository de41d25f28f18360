// Channels of notes, reminders and alarms.
import type { Note, NoteHit, NoteLink } from '../../notes/note.ts';
import type { NotebookEntry, NotebookPart, NotebookView } from '../../notes/notebook.ts';
import type {
  AlarmInput,
  AlarmView,
  Reminder,
  ReminderInput,
  ReminderPatch,
  RingingAlarm,
  UpcomingItem,
} from '../../notes/reminder.ts';
import { call, ifAbsent, ifNullish, subscription } from '../member.ts';

interface Promotion {
  note: Note;
  createdId: string;
  kind: string;
}

export const notes = {
  list: call('notes:list').typed<[], readonly Note[]>(),
  search: call('notes:search', 'query').typed<[query: string], NoteHit[]>(),
  /** With the meetings among them, newest first. */
  everything: call('notes:everything', 'view').typed<[view: NotebookView], NotebookPart>(),
  /** The whole text of one of them. */
  text: call('notes:text', 'entryId').typed<[entryId: string], string>(),
  /** Those that match, best first. */
  searchEverything: call('notes:search-everything', 'query').typed<[query: string], NotebookEntry[]>(),
  add: call('notes:add', 'text', ifAbsent('source', 'typed')).typed<[text: string, source: string]>(),
  update: call('notes:update', 'noteId', 'patch').typed<
    [noteId: string, patch: Partial<Note>],
    readonly Note[]
  >(),
  remove: call('notes:delete', 'noteId').typed<[noteId: string]>(),
  link: call('notes:link', 'noteId', 'link').typed<[noteId: string, link: NoteLink], readonly Note[]>(),
  promote: call('notes:promote', 'noteId', 'targetKind').typed<
    [noteId: string, targetKind: 'reminder' | 'routine'],
    Promotion
  >(),
  captureSpeech: call('notes:capture-speech', 'audio', 'mimeType').typed<
    [audio: Uint8Array, mimeType: string],
    readonly Note[]
  >(),
  followUp: call('notes:follow-up', 'text', 'link').typed<[text: string, link: NoteLink]>(),
  meetingNotes: call('notes:meeting-notes', 'meetingId').typed<[meetingId: string], Note | null>(),
  onChange: subscription('notes:changed').typed<[]>(),
};

export const reminders = {
  list: call('reminders:list').typed<[], readonly Reminder[]>(),
  upcoming: call('reminders:upcoming').typed<[], UpcomingItem[]>(),
  add: call('reminders:add', 'reminder').typed<[reminder: ReminderInput], readonly Reminder[]>(),
  update: call('reminders:update', 'reminderId', 'patch').typed<
    [reminderId: string, patch: ReminderPatch],
    readonly Reminder[]
  >(),
  /** The page shows one that is due, and the user has the page in front. */
  inView: call('reminders:in-view', 'reminderId').typed<[reminderId: string]>(),
  done: call('reminders:done', 'reminderId').typed<[reminderId: string], readonly Reminder[]>(),
  snooze: call('reminders:snooze', 'reminderId', ifNullish('minutes', 10)).typed<
    [reminderId: string, minutes: number],
    readonly Reminder[]
  >(),
  remove: call('reminders:delete', 'reminderId').typed<[reminderId: string], readonly Reminder[]>(),
};

export const alarms = {
  list: call('alarms:list').typed<[], AlarmView[]>(),
  add: call('alarms:add', 'alarm').typed<[alarm: AlarmInput], AlarmView[]>(),
  update: call('alarms:update', 'alarmId', 'patch').typed<
    [alarmId: string, patch: AlarmInput],
    AlarmView[]
  >(),
  cancel: call('alarms:cancel', 'alarmId').typed<[alarmId: string], AlarmView[]>(),
};

export const alarm = {
  current: call('alarm:current').typed<[], RingingAlarm | null>(),
  stop: call('alarm:stop', 'snoozeMinutes').typed<[snoozeMinutes: number]>(),
  onRing: subscription('alarm:ring').typed<[alarm: RingingAlarm]>(),
  onDuck: subscription('alarm:duck')
    .as((duck) => [Boolean(duck)])
    .typed<[duck: boolean]>(),
};
