import fs from 'node:fs';
import { expect, test, vi } from 'vitest';
import { fileJson, putFile, setAsideNames } from '../../../../test/support/data-folder.ts';
import { fillDisk, holdFiles } from '../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { asRecord, asStrings } from '../../../shared/basics/records.ts';
import { dataPath } from './data-folder.ts';
import { tellOfFileTroubles } from './file-notices.ts';
import { KeptState } from './kept-state.ts';
import { finishLateWrites } from './until-written.ts';

const host = useFakeHost();

const FILE = 'songs.json';
const hold = () => holdFiles((file) => file === dataPath(FILE));

/** As a program that has just started. */
function songs() {
  return new KeptState<string[]>(FILE, (stored) => asStrings(asRecord(stored).songs), {
    toStored: (all) => ({ songs: all }),
  });
}

const add = (song: string) => (before: string[]) => [...before, song];

test('while the file cannot be read a change is refused, and what happened waits for it', async () => {
  putFile(FILE, { songs: ['old'] });
  const kept = songs();
  const free = hold();
  expect(() => kept.current).toThrow(SYSTEM_TROUBLES.own);
  expect(() => kept.change(add('asked'))).toThrow(SYSTEM_TROUBLES.own);
  kept.note(add('first'));
  kept.note(add('second'));
  free();
  await vi.waitFor(() => expect(fileJson(FILE)).toEqual({ songs: ['old', 'first', 'second'] }), 3000);
  expect(kept.current).toEqual(['old', 'first', 'second']);
  expect(setAsideNames(FILE)).toEqual([]);
});

test('what could not be written was not changed, and what happened is written before the program ends', () => {
  const kept = songs();
  const free = fillDisk(dataPath());
  expect(() => kept.change(add('asked'))).toThrow('ENOSPC');
  expect(kept.current).toEqual([]);
  kept.note(add('heard'));
  expect(kept.current).toEqual(['heard']);
  free();
  finishLateWrites();
  expect(songs().current).toEqual(['heard']);
});

test.for([true, false])(
  'what happened while the file was held until the program ended is there after the next start (read before: %s)',
  (isRead) => {
    songs().change(add('old'));
    const kept = songs();
    if (isRead) expect(kept.current).toEqual(['old']);
    const free = hold();
    kept.note(add('heard'));
    finishLateWrites();
    kept.forget();
    const locked = songs();
    locked.note(add('again'));
    finishLateWrites();
    locked.forget();
    free();
    expect(songs().current.toSorted()).toEqual(['again', 'heard', 'old']);
    expect(songs().change(add('asked'))).toHaveLength(4);
    expect(fs.readdirSync(dataPath())).toEqual([FILE]);
  },
);

test('a sealed state is held to the same', () => {
  const sealed = () => new KeptState<string[]>('songs.sealed', asStrings, { sealed: true });
  sealed().change(add('secret'));
  expect(fs.readFileSync(dataPath('songs.sealed'), 'utf8')).not.toContain('secret');
  const free = holdFiles((file) => file === dataPath('songs.sealed'));
  expect(() => sealed().change(add('new'))).toThrow(SYSTEM_TROUBLES.own);
  free();
  expect(sealed().change(add('new'))).toEqual(['secret', 'new']);
});

test('the user is told once where damaged files went, and that the disk is full', () => {
  vi.useFakeTimers();
  tellOfFileTroubles();
  putFile(FILE, '{"songs');
  putFile('books.json', '');
  expect(songs().current).toEqual([]);
  expect(new KeptState('books.json', asRecord).current).toEqual({});
  vi.advanceTimersByTime(10_000);
  const name = setAsideNames('books.json')[0] ?? 'none';
  const told = () => host().notifications.shown.map(({ body }) => body);
  expect(told()).toEqual([`2 files are kept, the last as ${name}. Click to see them in their folder.`]);

  const free = fillDisk(dataPath());
  for (const song of ['one', 'two']) songs().note(add(song));
  free();
  expect(told()[1]).toContain('Free some space');
  expect(told()).toHaveLength(2);
});
