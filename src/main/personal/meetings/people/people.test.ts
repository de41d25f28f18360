import { describe, expect, it, test } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { lineAt, participant, taskOf, wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { Meeting, Person } from '../../../../shared/meetings/records.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { mentions, personDossier } from './dossier.ts';
import { listPeopleEntries, type PeopleSources } from './people-list.ts';
import { relabel } from './relabel.ts';
import { renameSpeaker } from './rename-speaker.ts';
import { speakersIn } from './speakers-in.ts';

const person = (id: string, names: string[], fields: Partial<Person> = {}): Person => ({
  id,
  names,
  role: null,
  company: null,
  handles: {},
  confirmedByUser: true,
  lastSeenMeetingId: null,
  createdAt: '',
  updatedAt: '',
  ...fields,
});
const task = (ownerName: string, fields: Partial<WrapTask> = {}): WrapTask =>
  taskOf({ id: ownerName, title: 'Send the plan', ownerPersonId: null, ownerName, ...fields });
const line = (start: number, speaker: string, fields = {}) =>
  lineAt(start, start + 1000, 'hello there', { speaker, ...fields });

describe('a renamed speaker', () => {
  const wrap = wrapOf({
    segments: [line(0, 'Speaker 2'), line(1000, 'Speaker 1'), line(2000, 'Speaker 2')],
    tasks: [task('Speaker 2'), task('Speaker 1')],
    questions: [
      { id: 'q', text: 'Who was Speaker 2? Dorvane could not tell.', answer: null, affectsTaskIds: [] },
    ],
    recap: { subject: 'For Speaker 2', body: 'Speaker 2 and Speaker 20', to: [] },
    summary: { template: 'general', language: 'en', createdAt: '', markdown: '- Speaker 2 pays' },
    decisions: [{ id: 'd', text: 'Speaker 2 pays', by: 'Speaker 1', segmentId: null }],
    followUps: [],
  });
  const rename = (from: Wrap, key: string, name: string, people: Person[] = []) =>
    renameSpeaker(from, key, name, { people });

  it('is renamed in every part of the Wrap', () => {
    const { wrap: renamed, changed, merged } = rename(wrap, 'name:Speaker 2', ' Dana  Lee ');
    expect([changed, merged]).toEqual([2, false]);
    expect(speakersIn(renamed).map(({ name, segments }) => [name, segments])).toEqual([
      ['Dana Lee', 2],
      ['Speaker 1', 1],
    ]);
    expect(renamed).toMatchObject({
      participants: [{}, { name: 'Dana Lee', note: 'named by you', aliases: [] }],
      segments: [{ speakerConfidence: 0.9 }, { speakerConfidence: 0 }, {}],
      tasks: [{ ownerName: 'Dana Lee' }, { ownerName: 'Speaker 1' }],
      questions: [{ answer: 'Dana Lee' }],
      recap: { subject: 'For Dana Lee', body: 'Dana Lee and Speaker 20' },
      summary: { markdown: '- Dana Lee pays' },
      decisions: [{ text: 'Dana Lee pays', by: 'Speaker 1' }],
    });
    // Only who has a name can be written to.
    expect(renamed.followUps?.map(({ channel, body }) => [channel, body.split(' — ')[0]])).toEqual([
      ['gmail', 'Dana Lee and Speaker 20'],
      ['slack', 'Hi Dana'],
    ]);
  });

  it('becomes one with whoever has the name, also in the next renaming', () => {
    const dana = participant('Dana Lee', { personId: 'p1', aliases: ['Dana'] });
    const both = {
      ...wrap,
      participants: [...wrap.participants, participant('Speaker 2'), dana],
      segments: [...wrap.segments, line(3000, 'Dana Lee', { personId: 'p1' })],
      tasks: [...wrap.tasks, task('Dana Lee', { ownerPersonId: 'p1' })],
    };
    for (const name of ['dana lee', 'Dana']) {
      const { wrap: merged, merged: isMerged } = rename(both, 'name:Speaker 2', name);
      expect(isMerged).toBe(true);
      expect(speakersIn(merged)[0]).toMatchObject({ key: 'id:p1', name, segments: 3 });
      expect(merged.segments[3]?.speaker).toBe(name);
      expect(merged.participants.map((each) => each.name)).toEqual(['You', name]);
      expect(merged.tasks.map(({ ownerName }) => ownerName)).toEqual([name, 'Speaker 1', name]);
      const again = rename(merged, 'id:p1', 'Eve').wrap;
      expect(speakersIn(again).map((speaker) => speaker.name)).toEqual(['Eve', 'Speaker 1']);
      expect(again.participants).toHaveLength(2);
    }
  });

  it('is linked to somebody known, or is the user', () => {
    const known = rename(wrap, 'name:Speaker 2', 'Dana', [person('p9', ['Dana Lee', 'dana'])]);
    expect(known).toMatchObject({ merged: false, wrap: { segments: [{ personId: 'p9' }, {}, {}] } });
    const mine = rename(wrap, 'name:Speaker 2', 'You').wrap;
    expect(mine.tasks[0]).toMatchObject({ mine: true, risk: 'private', ownerPersonId: 'self' });
  });

  test.each([
    ['name:Speaker 2', '  ', 'a speaker needs a name'],
    ['name:Ben', 'Eve', 'that speaker is not in this meeting'],
    ['name:Speaker 2', 'Speaker 2', null],
  ])('%s as "%s": %s', (key, name, refused) =>
    expect(inEnglish(rename(wrap, key, name))).toEqual({ wrap, changed: 0, merged: false, refused }),
  );

  it('replaces whole names only', () =>
    expect(relabel('Ana and Anabel', 'Ana', '$& Eve')).toBe('$& Eve and Anabel'));
});

describe('people', () => {
  const meeting = (id: string, startedAt: string, participantNames: string[]): Meeting => ({
    id,
    title: `About ${id}`,
    platform: 'zoom',
    startedAt,
    durationSec: 60,
    participantNames,
    taskCount: 0,
    openQuestionCount: 0,
  });
  const sources: PeopleSources = {
    people: () => [
      person('p1', ['Speaker 1', 'Dana Lee', 'Danny'], { role: 'Designer' }),
      person('p2', ['Sam Cole']),
    ],
    meetings: () => [
      meeting('new', '2026-03-02T10:00:00Z', ['You', 'DANA  LEE', 'Ben Ito']),
      meeting('old', '2026-01-02T10:00:00Z', ['dana lee', 'Speaker 3']),
    ],
    wrap: (meetingId) =>
      meetingId === 'new'
        ? wrapOf({
            segments: [line(0, 'Dana Lee'), line(1000, 'Ben Ito'), line(2000, 'x', { personId: 'p1' })],
            tasks: [
              task('dana lee'),
              task('You', { mine: true, title: 'Call Dana' }),
              task('Dana Lee', { status: 'dismissed' }),
            ],
            decisions: [
              { id: 'd', text: 'We go on', by: 'Danny', segmentId: null },
              { id: 'e', text: 'Ben pays', by: null, segmentId: null },
            ],
          })
        : null,
    notes: () => [
      {
        id: 'n',
        title: 'Dana',
        text: 'likes tea',
        createdAt: '',
        archived: false,
        links: [{ kind: 'meeting', id: 'new' }],
      },
      { id: 'o', title: 'Dana', text: '', createdAt: '', archived: true, links: [] },
      {
        id: 'p',
        title: '',
        text: 'call her',
        createdAt: '',
        archived: false,
        links: [{ kind: 'person', id: 'p1' }],
      },
    ],
    memory: () => ['Dana has a dog', 'the dog is old'],
    selfName: 'Sam Cole',
  };

  it('lists whoever was met, once each', () => {
    expect(
      listPeopleEntries(sources).map(({ key, name, meetingCount }) => [key, name, meetingCount]),
    ).toEqual([
      ['p1', 'Dana Lee', 2],
      ['name:ben ito', 'Ben Ito', 1],
    ]);
  });

  it('gathers what concerns one of them', async () => {
    expect(await personDossier('p1', sources)).toMatchObject({
      aliases: ['Danny'],
      meetings: [{ id: 'new' }, { id: 'old' }],
      said: [{ atMs: 0 }, { atMs: 2000 }],
      tasks: [{ ownerName: 'dana lee' }, { title: 'Call Dana' }],
      decisions: [{ text: 'We go on' }],
      notes: [
        { id: 'n', meetingId: 'new' },
        { id: 'p', meetingId: null },
      ],
      memory: ['Dana has a dog'],
    });
    expect(await personDossier('nobody', sources)).toBeNull();
    const broken = { ...sources, memory: () => Promise.reject(new Error('gone')) };
    expect((await personDossier('p1', broken))?.memory).toEqual([]);
  });

  it('finds names as whole words', () =>
    expect([mentions('Ask Al about it', ['al']), mentions('Ask Alan!', ['alan'])]).toEqual([false, true]));
});
