import { describe, expect, test } from 'vitest';
import { transcript } from '../../../../../test/support/dictation/transcripts.ts';
import { lineAt, participant, wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { WrapTask } from '../../../../shared/meetings/wrap.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import type { GraphBatch } from '../graph/vocabulary.ts';
import { artifactsFromAnswer } from './artifacts.ts';
import { dictationBatch } from './dictations.ts';
import { meetingBatch } from './meetings.ts';
import { notesBatch, remindersBatch } from './notes.ts';
import { runBatch } from './runs.ts';

const START = Date.parse('2026-03-03T12:00Z');

const body = ({ nodes = [] }: GraphBatch, id: string) => nodes.find((node) => node.id === id)?.body;
const edges = ({ edges: all = [] }: GraphBatch) =>
  all.map(({ a, rel, b, conf }) => `${a} ${rel} ${b} ${conf}`);

test.each([
  ['firefox.exe', 'Inbox - Gmail - Mozilla Firefox', 'Gmail', '@ctx:firefox gmail'],
  ['EXCEL.EXE', 'Budget.xlsx - Excel', 'Excel', '@ctx:excel excel'],
  ['slack', 'Slack', 'slack', '@ctx:slack'],
  ['chrome', 'Re: lunch — sara@example.com', 'chrome', '@ctx:chrome'],
  ['word', 'Draft | the plan for next year', 'word', '@ctx:word'],
  ['', '', 'Work', '@ctx:work'],
])('a dictation into %s, "%s" was made in %s', (process, title, app, context) => {
  const entry = transcript('1', { appContext: 'work' });
  const batch = dictationBatch(entry, { process, title });
  expect([String(body(batch, 'dict:1')?.app).toLowerCase(), batch.nodes?.[1]?.id]).toEqual([
    app.toLowerCase(),
    context,
  ]);
});

describe('what a run made', () => {
  const link = 'https://docs.google.com/document/d/a_B-1/edit';
  test.each([
    [`Created “Plan 7”: ${link}.`, [['google.docs', 'created', 'Plan 7', link, 'a_B-1']]],
    [`${link}\nupdated ${link}`, [['google.docs', 'edited', '', link, 'a_B-1']]],
    [
      'See https://github.com/Ann/app/issues/12 and https://github.com/bob/app/issues/12',
      [
        ['github', 'read', '', 'https://github.com/Ann/app/issues/12', 'ann/app#12'],
        ['github', 'read', '', 'https://github.com/bob/app/issues/12', 'bob/app#12'],
      ],
    ],
    [
      String.raw`The report was saved to C:\Work\Q3.docx`,
      [['file', 'created', 'Q3.docx', String.raw`C:\Work\Q3.docx`, String.raw`c:\work\q3.docx`]],
    ],
    ['The report lies in /home/ann/q3.docx', []],
    ['It was saved to /home/ann/my plan.docx', []],
  ])('%s', (answer, expected) => {
    expect(artifactsFromAnswer(answer).map(Object.values)).toEqual(
      expected.map(([service, verb, title, url, extId]) => [service, verb, title, url, extId]),
    );
  });

  test('is limited to 20 for a run', () => {
    const answer = Array.from(
      { length: 25 },
      (_, at) => `made https://docs.google.com/document/d/n${at}`,
    ).join('\n');
    const run = { id: '1', startedAt: '', task: 'do', result: answer, ok: false, ms: 1 };
    const batch = runBatch(run);
    expect(batch.nodes).toHaveLength(21);
    expect(body(batch, 'run:1')).toMatchObject({ outcome: 'failed' });
  });
});

test('a meeting gives its words, its people with what they said, and its promises', () => {
  const task = (id: string, more: Partial<WrapTask>) =>
    ({ id, title: 'Ship it', ownerName: 'Hoda', status: 'assigned', due: '2026-02-30', ...more }) as WrapTask;
  const batch = meetingBatch(
    wrapOf({
      startedAt: new Date(START).toISOString(),
      segments: [
        lineAt(1000, 3000, 'We ship on Friday', { channel: 'mic' }),
        lineAt(4000, 5000, ' '),
        lineAt(6000, 90_000, 'Fine by me', { id: '', personId: 'p1', speakerConfidence: 0.3 }),
      ],
      participants: [
        participant('You', { source: 'mic' }),
        participant('Hoda', { personId: 'p1' }),
        participant('Omar Ali'),
      ],
      tasks: [
        task('t1', { sourceSegmentId: 's1000' }),
        task('t2', { sourceSegmentId: 's4000', status: 'dismissed' }),
      ],
    }),
    '7',
  );
  expect(batch.nodes?.map(({ id }) => id)).toEqual([
    'mtg:mtg_1',
    'utt:mtg_1:s1000',
    'utt:mtg_1:2',
    '@att:mtg_1|name:you',
    'att:mtg_1:p1',
    '@att:mtg_1|name:omar ali',
    'cmt:mtg_1:t1',
    'cmt:mtg_1:t2',
  ]);
  expect(edges(batch)).toEqual([
    'utt:mtg_1:s1000 part_of mtg:mtg_1 1',
    'utt:mtg_1:2 part_of mtg:mtg_1 1',
    'person:p1 said utt:mtg_1:2 0.5',
    'person:p1 attended mtg:mtg_1 1',
    'cmt:mtg_1:t1 part_of mtg:mtg_1 1',
    'utt:mtg_1:s1000 promised cmt:mtg_1:t1 1',
    'cmt:mtg_1:t2 part_of mtg:mtg_1 1',
  ]);
  expect(body(batch, 'mtg:mtg_1')).toMatchObject({ endMs: START + 90_000 });
  expect(body(batch, '@att:mtg_1|name:you')).toMatchObject({ talkMs: 2000, turns: 1, words: 4 });
  expect(body(batch, 'cmt:mtg_1:t1')).toMatchObject({
    status: 'accepted',
    dueMs: new Date('2026-03-02T00:00').getTime(),
  });
});

test('notes and reminders are linked to each other, to meetings and to people', () => {
  const note = {
    id: 'n1',
    text: 'Call Omar',
    title: 'Call',
    createdAt: START,
    updatedAt: START,
    source: 'meeting',
    links: ['meeting', 'person', 'url', 'note'].map((kind) => ({ kind, id: 'x' })),
    tags: Array.from({ length: 50 }, (_, at) => `t${at}`),
    promotedTo: { kind: 'reminder', id: 'r1', at: START },
  };
  const notes = notesBatch([
    note,
    { ...note, id: '' },
    { ...note, id: 'n2', links: [], promotedTo: { kind: 'routine', id: 'r', at: START } },
  ]);
  expect(edges(notes)).toEqual([
    'note:n1 part_of mtg:x 1',
    'note:n1 mentions person:x 1',
    'rem:r1 reminds note:n1 1',
  ]);
  const stored = body(notes, 'note:n1');
  expect([stored?.kind, stored?.tags]).toEqual(['meeting_notes', expect.objectContaining({ length: 40 })]);
  const reminder: Reminder = {
    id: 'r1',
    text: '',
    dueAt: START,
    repeat: 'none',
    noteId: 'n1',
    createdAt: START,
    status: 'done',
    history: [],
  };
  expect(edges(remindersBatch([reminder]))).toEqual(['rem:r1 reminds note:n1 1']);
});
