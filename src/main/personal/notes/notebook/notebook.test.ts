import { expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { meetingEntries, meetingNotesHost } from '../slots.ts';
import { addNoteReturning, listNotes, updateNote } from '../store/notes.ts';
import { promoteNote } from '../store/promote.ts';
import { markDone } from '../store/reminders.ts';
import { meetingAsNote } from './meeting-entry.ts';
import {
  appendMeetingNotes,
  meetingForNotes,
  meetingNotesFor,
  migrateMeetingThoughts,
  retitleMeetingNotes,
  saveMeetingNotes,
} from './meeting-notes.ts';
import { addFollowUp, notebookPart, searchNotebook, wholeNotebook } from './notebook.ts';

useFakeHost();

const MEETING = {
  id: 'm1',
  title: 'Planning',
  startedAt: '2025-01-15T10:00:00Z',
  participantNames: ['Dana', 'Sam'],
};
const startedAt = Date.parse(MEETING.startedAt);
const NO_WRAP_TEXT = { thoughts: '', tasks: [], segments: [] };

function useHost(live = true) {
  const mirror = vi.fn<(id: string, text: string) => void>();
  onTestFinished(
    meetingNotesHost.fill({
      live: () => (live ? MEETING : null),
      recent: () => ({ id: 'm0', title: 'Earlier' }),
      mirror,
    }),
  );
  return mirror;
}

it('shows a meeting by its summary, or by its tasks and first words', () => {
  const markdown = '## Decisions\n**Ship** on Friday\n\n\n  * QA signs off first';
  const summary = { template: 'general', language: 'en', markdown, createdAt: '' };
  const entry = (wrap: Parameters<typeof meetingAsNote>[1], own: Note | null = null) =>
    meetingAsNote(MEETING, wrap, own).text;
  expect(entry({ ...NO_WRAP_TEXT, thoughts: 'ask Sam', summary })).toBe(
    'Decisions\nShip on Friday\n\n• QA signs off first\n\nMy notes: ask Sam',
  );
  expect(entry(null)).toBe('With Dana, Sam');
  expect(entry({ ...NO_WRAP_TEXT, summary: { ...summary, markdown: 'word '.repeat(400) } })).toMatch(
    / word…$/,
  );
  expect(meetingAsNote({ ...MEETING, startedAt: 'soon' }, null, null)).toMatchObject({
    createdAt: 0,
    source: 'meeting',
  });
});

it('keeps one note for each meeting, and a copy on the meeting', () => {
  const mirror = useHost();
  expect(saveMeetingNotes(MEETING, '  ')).toBeNull();
  saveMeetingNotes(MEETING, 'agenda agreed\n\n');
  expect(appendMeetingNotes(MEETING, ' call back Tuesday ')?.text).toBe('agenda agreed\ncall back Tuesday');
  expect(appendMeetingNotes(MEETING, 'x'.repeat(20_000))).toBeNull();
  retitleMeetingNotes({ id: 'm1', title: 'Planning 2025' });
  expect(listNotes()).toMatchObject([{ title: 'Planning 2025', kind: 'meeting_notes', meetingId: 'm1' }]);
  expect(mirror.mock.calls.map(([, text]) => text)).toEqual([
    '  ',
    'agenda agreed\n\n',
    'agenda agreed\ncall back Tuesday',
  ]);
  expect(meetingForNotes(Date.now())).toMatchObject({ id: 'm1', live: true });

  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  saveMeetingNotes({ id: 'm2', title: '' }, 'private');
  expect(mirror).toHaveBeenLastCalledWith('m2', 'private');
  expect(meetingNotesFor('m2')).toBeNull();
});

it('mixes notes and meetings, and finds both', async () => {
  addNoteReturning('Budget for the office', 'typed', startedAt + 1);
  const { note } = addNoteReturning('Old', 'typed', startedAt + 2);
  updateNote(note?.id ?? '', { archived: true });
  const own = saveMeetingNotes(MEETING, 'the budget is tight', 'typed', startedAt);
  expect(await wholeNotebook()).toHaveLength(2);
  onTestFinished(
    meetingEntries.fill(() => [
      {
        id: 'meeting:m1',
        meetingId: 'm1',
        createdAt: startedAt,
        read: () => meetingAsNote(MEETING, null, own),
      },
    ]),
  );
  expect((await wholeNotebook()).map(({ id }) => id.startsWith('meeting:'))).toEqual([false, true]);
  expect(await searchNotebook('budget')).toHaveLength(2);
});

it('follows up a meeting or a note', () => {
  const target = { kind: 'meeting', id: 'm1', label: 'x'.repeat(300) };
  addFollowUp('ask Dana', target);
  expect(listNotes()).toMatchObject([
    {
      text: 'ask Dana',
      links: [{ kind: 'meeting', id: 'm1', label: expect.objectContaining({ length: 200 }) }],
    },
  ]);
  expect(addFollowUp('no', { kind: 'person', id: 'dana' })).toBeNull();
});

it('moves the notes that lay with the meetings, once', async () => {
  const old = [
    { ...MEETING, thoughts: ' old thoughts ' },
    { ...MEETING, id: 'm2', thoughts: '' },
  ];
  expect(await migrateMeetingThoughts(() => old)).toBe(1);
  expect(meetingNotesFor('m1')).toMatchObject({ text: 'old thoughts', createdAt: startedAt });
  const readAgain = vi.fn(() => old);
  expect(await migrateMeetingThoughts(readAgain)).toBe(0);
  expect(readAgain).not.toHaveBeenCalled();
});

it('calls a note a reminder until that is over, and then lets it become one again', async () => {
  const { note } = addNoteReturning('Order new gloves');
  const id = note?.id ?? '';
  const shown = async () => (await notebookPart({ kind: 'all', count: 1, upTo: '' })).entries[0];
  const { reminders, createdId } = promoteNote(id, 'reminder');
  expect(await shown()).toMatchObject({ promotedTo: { known: ['reminder'] }, comesAt: reminders[0]?.dueAt });
  markDone(createdId);
  expect(await shown()).not.toHaveProperty('promotedTo');
  expect(await shown()).toHaveProperty('wasReminder', true);
  expect(promoteNote(id, 'reminder').createdId).not.toBe(createdId);
});
