import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, it, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { storedText } from '../../../../../test/support/data-folder.ts';
import { holdFiles } from '../../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { finishLateWrites } from '../../../core/store/until-written.ts';
import { newPerson } from '../roster/remember.ts';
import { listUnlisted } from '../session/so-far.ts';
import { deleteMeeting, listMeetings, pruneMeetings, purgeMeeting, saveWrap } from './meetings.ts';
import { audioDir, wrapPath } from './paths.ts';
import { listGlossary, listPeople, saveGlossary, savePerson } from './people.ts';
import { loadWrap, wrapStamp, writeWrap } from './wrap-file.ts';

const host = useFakeHost();
const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();
const ids = () => listMeetings().map(({ id }) => id);

beforeEach(() => setIncognito(false));

it('keeps a Wrap unreadable on disk, with one line in the index', () => {
  const wrap = wrapOf({ meetingId: '../a b', title: 'Roadmap', words: 'the secret launch date' });
  saveWrap(wrap);
  expect(saveWrap({ ...wrap, title: 'Road map' })).toBe(true);
  expect(loadWrap('../a b')).toEqual({ ...wrap, title: 'Road map' });
  expect(listMeetings()).toMatchObject([{ title: 'Road map', participantNames: ['You'], taskCount: 0 }]);
  expect(path.dirname(wrapPath('../a b'))).toBe(dataPath('meet'));
  expect(wrapStamp('../a b')).toBeGreaterThan(0);
  expect(storedText()).not.toContain('secret launch');
});

it('reads a Wrap that was stored while there was no keystore', () => {
  host().encryption.available = false;
  const wrap = wrapOf({ meetingId: 'plain' });
  saveWrap(wrap);
  host().encryption.available = true;
  expect(loadWrap('plain')).toEqual(wrap);
});

it('tells a Wrap whose file is held now from a missing one, and keeps what is written later', () => {
  const wrap = wrapOf({ meetingId: 'held' });
  saveWrap(wrap);
  vi.spyOn(Atomics, 'wait').mockReturnValue('timed-out');
  const free = holdFiles((file) => file === wrapPath('held'));
  expect(() => loadWrap('held')).toThrow('Another program may be using it');
  expect(loadWrap('missing')).toBeNull();
  free();
  expect(saveWrap({ ...wrap, title: 'Renamed' })).toBe(true);
  expect(loadWrap('held')?.title).toBe('Renamed');
});

it('says when a Wrap could not be written, and lists nothing then', () => {
  consoleLines();
  fs.writeFileSync(dataPath('meet'), 'in the way');
  expect(saveWrap(wrapOf({ meetingId: 'a' }))).toBe(false);
  expect(listMeetings()).toEqual([]);
});

it('sets a damaged index aside', () => {
  const lines = consoleLines();
  fs.writeFileSync(dataPath('meet.json'), '{"people": [');
  savePerson(newPerson(['Ana'], null, null));
  const aside = fs.readdirSync(dataPath()).find((name) => name.startsWith('meet.json.damaged-'));
  expect(fs.readFileSync(dataPath(aside ?? ''), 'utf8')).toBe('{"people": [');
  expect(lines.join()).toContain('not valid JSON');
});

it('lists all stored meetings again after the index was damaged, and otherwise only those cut short', () => {
  consoleLines();
  for (const meetingId of ['one', 'two']) writeWrap(wrapOf({ meetingId }));
  fs.writeFileSync(dataPath('meet.json'), '{"people": [');
  listUnlisted();
  expect(ids().toSorted()).toEqual(['one', 'two']);

  writeWrap(wrapOf({ meetingId: 'deleted' }));
  writeWrap(wrapOf({ meetingId: 'cut', writeUps: 1 }));
  listUnlisted();
  expect(ids().toSorted()).toEqual(['cut', 'one', 'two']);
});

it('stores nothing of a meeting in incognito, but people', () => {
  setIncognito(true);
  expect(saveWrap(wrapOf({ meetingId: 'a' }))).toBe(true);
  savePerson(newPerson(['Ana'], null, null));
  expect([fs.existsSync(wrapPath('a')), listMeetings(), listPeople().length]).toEqual([false, [], 1]);
});

it('removes what is too old, and what is over the limit, with its sound', () => {
  for (const [id, days] of Object.entries({ new: 41, old: 43 }))
    saveWrap(wrapOf({ meetingId: id, startedAt: daysAgo(days) }));
  saveWrap(wrapOf({ meetingId: 'with a flat clock battery', startedAt: '2019-01-01T00:03:00Z' }));
  fs.mkdirSync(audioDir('old'), { recursive: true });
  expect([pruneMeetings(0), pruneMeetings(-3), pruneMeetings(NaN), pruneMeetings(42)]).toEqual([0, 0, 0, 1]);
  expect([ids(), fs.existsSync(audioDir('old')), fs.existsSync(wrapPath('old'))]).toEqual([
    ['new', 'with a flat clock battery'],
    false,
    false,
  ]);
});

it('deletes a meeting whose files are held once they are free', () => {
  consoleLines();
  vi.spyOn(Atomics, 'wait').mockReturnValue('timed-out');
  saveWrap(wrapOf({ meetingId: 'held' }));
  fs.mkdirSync(audioDir('held'), { recursive: true });
  const free = holdFiles((file) => [wrapPath('held'), audioDir('held')].includes(file));
  expect([deleteMeeting('held'), ids()]).toEqual([true, []]);
  free();
  expect([wrapPath('held'), audioDir('held')].map((file) => fs.existsSync(file))).toEqual([true, true]);
  finishLateWrites();
  expect([wrapPath('held'), audioDir('held')].map((file) => fs.existsSync(file))).toEqual([false, false]);
});

it('keeps the newest 500 meetings, or all of them', () => {
  const { segments: _, ...about } = wrapOf();
  const meetings = Array.from({ length: 500 }, (_row, at) => ({
    ...about,
    id: `m${at}`,
    startedAt: daysAgo(at),
  }));
  fs.writeFileSync(dataPath('meet.json'), JSON.stringify({ meetings }));
  fs.mkdirSync(audioDir('m499'), { recursive: true });
  saveWrap(wrapOf({ meetingId: 'last' }));
  expect([ids().length, ids()[0], ids().includes('m499')]).toEqual([500, 'last', false]);
  expect(fs.existsSync(audioDir('m499'))).toBe(false);
  deleteMeeting('last');
  expect(ids()).toHaveLength(499);

  setSettings({ meet: { retentionDays: 0 } });
  for (const meetingId of ['one', 'two']) saveWrap(wrapOf({ meetingId }));
  expect(ids(), 'who keeps meetings until they delete them').toHaveLength(501);
});

it('forgets with a cancelled meeting only those who were first met in it', () => {
  const began = Date.now() - 60_000;
  const meetingId = `mtg_${began.toString(36)}_abc123`;
  const metAt = (time: number, name: string) =>
    newPerson([name], null, meetingId, new Date(time).toISOString());
  for (const person of [metAt(began - 5, 'Old'), metAt(began + 5, 'New')]) savePerson(person);
  purgeMeeting(meetingId);
  expect(listPeople().map(({ names }) => names[0])).toEqual(['Old']);
});

it('gives a phrase one meaning', () => {
  const entry = { id: '1', sourceMeetingId: null, confirmedByUser: true, createdAt: '' };
  saveGlossary({ ...entry, phrase: 'arr', meaning: 'first' });
  saveGlossary({ ...entry, id: '2', phrase: 'ARR ', meaning: 'second' });
  expect(listGlossary()).toMatchObject([{ id: '2', phrase: 'arr', meaning: 'second' }]);
});
