// What the pages ask of notes, reminders and alarms. A page can pass anything, and what it passes is stored.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import {
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
  isRecord,
  oneOf,
  requireString,
} from '../../../shared/basics/records.ts';
import { isNoteLink, type Note, type NoteLink } from '../../../shared/notes/note.ts';
import { readNotebookView } from '../../../shared/notes/notebook.ts';
import type { AlarmInput, ReminderPatch } from '../../../shared/notes/reminder.ts';
import { REPEATS } from '../../../shared/notes/repeat.ts';
import { handle } from '../../core/bridge/handle.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { deleteWithWayBack, holdWayBack } from '../../core/store/deletions.ts';
import { privacyScoped, readOnlyInIncognito } from '../../core/store/incognito.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { dictationState } from '../../dictation/session/state.ts';
import { duckAlarm, ringingAlarm, stopAlarm } from './alarm/ringer.ts';
import { captureSpeech } from './dictation/capture-speech.ts';
import { meetingNotesFor } from './notebook/meeting-notes.ts';
import { addFollowUp, entriesFound, notebookPart, notebookText } from './notebook/notebook.ts';
import { saveTypedNote } from './quick/typed-note.ts';
import { cancelAlarm, deleteNoteWhole } from './reminders/cancel.ts';
import { listAlarms } from './reminders/due.ts';
import { forgetPresented } from './reminders/tick.ts';
import { noticeIsOnPage } from './reminders/open-notices.ts';
import { upcoming } from './reminders/upcoming.ts';
import { searchNotes } from './search.ts';
import { linkNote, listNotes, NOTES_READ_ONLY, onNotesChanged, updateNote } from './store/notes.ts';
import { promoteNote } from './store/promote.ts';
import {
  createReminder,
  deleteReminder,
  findReminder,
  listReminders,
  markDone,
  onRemindersChanged,
  restoreReminder,
  snoozeReminder,
  updateReminder,
} from './store/reminders.ts';

const requireId = (value: unknown) => requireString(value, 'An id');

function requireLink(value: unknown): NoteLink {
  if (!isNoteLink(value)) throw new TypeError('A link must have a kind and an id.');
  const { kind, id, label } = value;
  return { kind, id, ...(typeof label === 'string' && { label }) };
}

function notePatch(value: unknown): Partial<Note> {
  if (!isRecord(value)) throw new TypeError('A change of a note must be a record.');
  const { text, title, tags, links, archived } = value;
  return {
    ...(typeof text === 'string' && { text }),
    ...(typeof title === 'string' && { title }),
    ...(Array.isArray(tags) && { tags: asStrings(tags) }),
    ...(Array.isArray(links) && { links: links.filter(isNoteLink) }),
    ...(typeof archived === 'boolean' && { archived }),
  };
}

function handleNotes(): Unsubscribe[] {
  return [
    handle('notes:list', listNotes),
    handle('notes:search', (query) => searchNotes(listNotes(), asString(query))),
    handle('notes:add', (text, source) =>
      saveTypedNote(requireString(text, 'A note'), asString(source, 'typed')),
    ),
    handle(
      'notes:update',
      readOnlyInIncognito(NOTES_READ_ONLY, (id: unknown, patch: unknown) =>
        updateNote(requireId(id), notePatch(patch)),
      ),
    ),
    handle(
      'notes:delete',
      readOnlyInIncognito(NOTES_READ_ONLY, (id: unknown) => {
        const noteId = requireId(id);
        const putBack = deleteNoteWhole(noteId);
        if (putBack) holdWayBack(noteId, putBack);
      }),
    ),
    handle(
      'notes:link',
      readOnlyInIncognito(NOTES_READ_ONLY, (id: unknown, link: unknown) =>
        linkNote(requireId(id), requireLink(link)),
      ),
    ),
    handle('notes:promote', (id, kind) => promoteNote(requireId(id), oneOf(kind, ['routine'], 'reminder'))),
    handle('notes:capture-speech', (audio, mimeType) => {
      if (!(audio instanceof Uint8Array)) throw new TypeError('A recording must be bytes.');
      return captureSpeech(audio, asString(mimeType));
    }),
    onNotesChanged(() => toMainWindow('notes:changed')),
  ];
}

/** The meetings are part of it, whether or not notes are switched on. */
function handleNotebook(): Unsubscribe[] {
  return [
    handle('notes:everything', (view) => privacyScoped(notebookPart)(readNotebookView(view))),
    handle('notes:text', (id) => notebookText(asString(id))),
    handle('notes:search-everything', (query) => privacyScoped(entriesFound)(asString(query))),
    handle(
      'notes:follow-up',
      readOnlyInIncognito(NOTES_READ_ONLY, (text: unknown, link: unknown) => {
        addFollowUp(requireString(text, 'A follow-up'), requireLink(link));
      }),
    ),
    handle('notes:meeting-notes', (meetingId) => meetingNotesFor(asString(meetingId))),
  ];
}

function reminderPatch(value: unknown): ReminderPatch {
  const { text, dueAt, repeat, status, noteId, snoozedUntil, alarm } = asRecord(value);
  return {
    ...(typeof text === 'string' && { text }),
    ...(isFiniteNumber(dueAt) && { dueAt }),
    ...(isOneOf(repeat, REPEATS) && { repeat }),
    ...(isOneOf(status, ['pending', 'done', 'cancelled']) && { status }),
    ...(typeof noteId === 'string' && { noteId }),
    ...(isFiniteNumber(snoozedUntil) && { snoozedUntil }),
    ...(typeof alarm === 'boolean' && { alarm }),
  };
}

function handleReminders(): Unsubscribe[] {
  return [
    handle('reminders:list', listReminders),
    handle('reminders:upcoming', () => upcoming()),
    handle('reminders:add', (reminder) => {
      if (!isRecord(reminder)) throw new TypeError('A reminder must be a record.');
      const { text = '', ...rest } = reminderPatch(reminder);
      if (!text.trim() && !rest.alarm) throw new TypeError('A reminder needs its words.');
      createReminder({ text, ...rest });
      return listReminders();
    }),
    handle('reminders:update', (id, patch) => updateReminder(requireId(id), reminderPatch(patch))),
    handle('reminders:in-view', (id) => noticeIsOnPage(requireId(id))),
    handle('reminders:done', (id) => markDone(requireId(id))),
    handle('reminders:snooze', (id, minutes) => {
      if (!isFiniteNumber(minutes)) throw new TypeError('A snooze must be a number of minutes.');
      return snoozeReminder(requireId(id), minutes);
    }),
    handle('reminders:delete', (id) =>
      deleteWithWayBack(requireId(id), {
        list: listReminders,
        remove: deleteReminder,
        putBack: restoreReminder,
      }),
    ),
    // A note shows whether its reminder is still to come.
    onRemindersChanged(() => toMainWindow('notes:changed')),
  ];
}

function alarmPatch(value: AlarmInput): ReminderPatch {
  const { label, dueAt, repeat } = asRecord(value);
  return reminderPatch({ text: typeof label === 'string' ? label.trim() : undefined, dueAt, repeat });
}

function handleAlarms(): Unsubscribe[] {
  return [
    handle('alarms:list', () => listAlarms()),
    handle('alarms:add', (alarm) => {
      const { dueAt, ...rest } = alarmPatch(alarm);
      if (dueAt === undefined) throw new TypeError('An alarm needs a time.');
      createReminder({ ...rest, dueAt, alarm: true });
      return listAlarms();
    }),
    handle('alarms:update', (id, patch) => {
      if (findReminder(requireId(id))?.alarm) {
        updateReminder(id, alarmPatch(patch));
        forgetPresented(id);
      }
      return listAlarms();
    }),
    handle('alarms:cancel', (id) => {
      deleteWithWayBack(requireId(id), {
        list: listReminders,
        remove: cancelAlarm,
        putBack: restoreReminder,
      });
      return listAlarms();
    }),
    handle('alarm:current', () => {
      // The alarm may begin in the middle of a dictation, which its page has not heard of.
      if (dictationState.recordingActive) duckAlarm(true);
      return ringingAlarm();
    }),
    handle('alarm:stop', (minutes) => stopAlarm(asNumber(minutes))),
  ];
}

export function registerNoteHandlers(): Unsubscribe[] {
  return [
    ...(FLAGS.notes ? handleNotes() : []),
    ...handleNotebook(),
    ...(FLAGS.reminders ? [...handleReminders(), ...handleAlarms()] : []),
  ];
}
