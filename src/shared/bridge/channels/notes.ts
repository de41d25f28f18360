// Channels of notes, reminders and alarms.
import { call, ifAbsent, subscription } from '../member.ts';

export const notes = {
  list: call('notes:list'),
  search: call('notes:search', 'query'),
  everything: call('notes:everything'),
  searchEverything: call('notes:search-everything', 'query'),
  add: call('notes:add', 'text', ifAbsent('source', 'typed')),
  update: call('notes:update', 'noteId', 'patch'),
  remove: call('notes:delete', 'noteId'),
  link: call('notes:link', 'noteId', 'link'),
  promote: call('notes:promote', 'noteId', 'targetKind'),
  captureSpeech: call('notes:capture-speech', 'audio', 'mimeType'),
  followUp: call('notes:follow-up', 'text', 'link'),
  meetingNotes: call('notes:meeting-notes', 'meetingId'),
};

export const reminders = {
  list: call('reminders:list'),
  upcoming: call('reminders:upcoming'),
  add: call('reminders:add', 'reminder'),
  update: call('reminders:update', 'reminderId', 'patch'),
  done: call('reminders:done', 'reminderId'),
  snooze: call('reminders:snooze', 'reminderId', 'minutes'),
  remove: call('reminders:delete', 'reminderId'),
};

export const alarms = {
  list: call('alarms:list'),
  add: call('alarms:add', 'alarm'),
  update: call('alarms:update', 'alarmId', 'patch'),
  cancel: call('alarms:cancel', 'alarmId'),
};

export const alarm = {
  current: call('alarm:current'),
  stop: call('alarm:stop', 'snoozeMinutes'),
  onRing: subscription('alarm:ring'),
  onDuck: subscription('alarm:duck').as((duck) => [Boolean(duck)]),
};
