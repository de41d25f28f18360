import fs from 'node:fs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { fileJson, fileText, putFile, setAsideNames } from '../../../../test/support/data-folder.ts';
import { fillDisk, holdFiles } from '../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { asList, asRecord, asString, asStrings } from '../../../shared/basics/records.ts';
import { dataPath } from './data-folder.ts';
import { tellOfFileTroubles } from './file-notices.ts';
import { KeptState } from './kept-state.ts';
import { finishLateWrites, untilRemoved } from './until-written.ts';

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

test('what a sync program puts back is not what the next start reads', () => {
  const kept = songs();
  kept.change(add('old'));
  const yesterday = fileText(FILE);
  kept.change(() => ['new', 'newer']);
  fs.rmSync(dataPath(FILE));
  putFile(FILE, yesterday);
  fs.utimesSync(dataPath(FILE), new Date(0), new Date(0));
  finishLateWrites();
  expect(songs().current).toEqual(['new', 'newer']);
});

test('what somebody edits in the file holds, with what was still to be written', async () => {
  const kept = songs();
  kept.change(() => ['first', 'second']);
  const edit = async (content: unknown) => {
    await vi.waitUntil(() => Date.now() > fs.statSync(dataPath(FILE)).mtimeMs + 10);
    putFile(FILE, content);
  };
  await edit({ songs: ['first, edited', 'second'] });
  kept.change(add('third'));
  expect(fileJson(FILE)).toEqual({ songs: ['first, edited', 'second', 'third'] });
  const free = fillDisk(dataPath());
  kept.note(add('heard'));
  free();
  await edit({ songs: ['first, edited', 'third'] });
  expect(kept.current).toEqual(['heard', 'first, edited', 'third']);
  await edit('{ "songs": ["first');
  finishLateWrites();
  expect([setAsideNames(FILE).length, kept.current]).toEqual([1, ['heard', 'first, edited', 'third']]);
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
    expect(fs.readdirSync(dataPath())).toEqual([FILE, `${FILE}.bak`]);
  },
);

interface Book {
  id: string;
  words: string;
}

interface Shelf {
  owner: string;
  books: readonly Book[];
}

/** A list that makes its file large. */
function shelf() {
  return new KeptState<Shelf>(
    'shelf.json',
    (stored) => {
      const { owner, books } = asRecord(stored);
      return { owner: asString(owner), books: asList(books) as Book[] };
    },
    { rows: 'books', indent: 2 },
  );
}

const LONG = 'long '.repeat(2000);
const onShelf = () => (fileJson('shelf.json') as Shelf).books.length;

/** What a program that started now would find. It tidies up, which the running one must not see. */
function foundByNextStart() {
  const names = fs.readdirSync(dataPath());
  const before = names.map((name) => [name, fileText(name)] as const);
  const found = shelf().current;
  for (const [name, text] of before) putFile(name, text);
  return found;
}

function fullShelf() {
  const kept = shelf();
  const books = Array.from({ length: 50 }, (_, at) => ({ id: `old-${at}`, words: LONG }));
  kept.change(() => ({ owner: 'Lina', books }));
  return kept;
}

const addBook = (id: string) => (before: Shelf) => ({
  ...before,
  books: [{ id, words: id }, ...before.books],
});

test('every start finds all that changed in a large list, in its order', () => {
  const kept = fullShelf();
  kept.change(addBook('new'));
  expect(foundByNextStart()).toEqual(kept.current);
  kept.note(({ owner, books }) => ({
    owner,
    books: books.toSpliced(7, 2).toSpliced(30, 1, { id: 'old-32', words: 'changed' }),
  }));
  expect(foundByNextStart()).toEqual(kept.current);
  // One is changed and moves to the top, some go, and one comes last.
  kept.change(({ books }) => ({
    owner: 'Omar',
    books: [
      { ...books[20]!, words: 'newest' },
      ...books.toSpliced(20, 1).slice(2),
      { id: 'last', words: '' },
    ],
  }));
  expect(foundByNextStart()).toEqual(kept.current);
  expect(onShelf()).toBe(50);
});

test('a large list is written whole once nothing has changed for a while', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const kept = fullShelf();
  for (const id of ['one', 'two']) kept.change(addBook(id));
  expect(onShelf()).toBe(50);
  const late = fileText('shelf.json.late');
  expect(late.length).toBeLessThan(LONG.length);
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();
  await vi.waitFor(
    () => expect(fs.readdirSync(dataPath())).toEqual(['shelf.json', 'shelf.json.bak']),
    10_000,
  );
  expect(fileJson('shelf.json')).toEqual(kept.current);
  // The program was killed before it could remove them.
  putFile('shelf.json.late', late);
  expect(shelf().current).toEqual(kept.current);
});

test('a large list that is held for long loses nothing', () => {
  const kept = fullShelf();
  const free = holdFiles((file) => file === dataPath('shelf.json'));
  kept.change(addBook('asked'));
  finishLateWrites();
  kept.forget();
  const locked = shelf();
  expect(() => locked.change(addBook('refused'))).toThrow(SYSTEM_TROUBLES.own);
  locked.note(addBook('heard'));
  finishLateWrites();
  locked.forget();
  free();
  const ids = shelf().current.books.map(({ id }) => id);
  expect(ids.slice(0, 3)).toEqual(['heard', 'asked', 'old-0']);
  expect(onShelf()).toBe(52);
});

test('a sealed state is held to the same', () => {
  const sealed = () => new KeptState<string[]>('songs.sealed', asStrings, { sealed: true });
  sealed().change(add('secret'));
  expect(fs.readFileSync(dataPath('songs.sealed'), 'utf8')).not.toContain('secret');
  const free = holdFiles((file) => file === dataPath('songs.sealed'));
  expect(() => sealed().change(add('new'))).toThrow(SYSTEM_TROUBLES.own);
  free();
  expect(sealed().change(add('new'))).toEqual(['secret', 'new']);
});

test('a lock is waited out in silence, unless it lasts for a minute', () => {
  vi.useFakeTimers();
  onTestFinished(tellOfFileTroubles());
  const titles = () => host().notifications.shown.map(({ title }) => title);
  songs().change(add('old'));
  for (const [ms, told] of [
    [50_000, []],
    [70_000, ['Dorvane cannot change its files']],
  ] as const) {
    const free = holdFiles((file) => file === dataPath(FILE));
    const kept = songs();
    kept.note(add(`held for ${ms}`));
    vi.advanceTimersByTime(ms);
    free();
    vi.advanceTimersByTime(60_000);
    expect([titles(), songs().current.length]).toEqual([told, ms === 50_000 ? 2 : 3]);
  }
});

test('whoever quits is told at once of what could not be stored, and only of that', () => {
  onTestFinished(tellOfFileTroubles());
  const told = () => host().notifications.shown.map(({ title }) => title);
  const removed = dataPath('old');
  fs.mkdirSync(removed);
  songs().change(add('old'));
  const hold = holdFiles((file) => file === dataPath(FILE));
  songs().note(add('heard'));
  finishLateWrites();
  expect(told()).toEqual([]);
  hold();
  const free = holdFiles((file) => file === removed);
  untilRemoved(removed);
  finishLateWrites();
  free();
  expect(told()).toEqual(['Dorvane could not save everything']);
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
