import fs from 'node:fs';
import { searchFor } from '../../../../shared/language/search.ts';
import { expect, it, onTestFinished } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { temporaryNameOf } from '../../../core/store/temporary-name.ts';
import { finishLateWrites } from '../../../core/store/until-written.ts';
import { notebookPart } from '../notebook/notebook.ts';
import { saveQuickNote } from '../quick/quick-note.ts';
import { saveTypedNote } from '../quick/typed-note.ts';
import { searchNotes, snippetFor } from '../search.ts';
import { addNoteReturning, deleteNote, forgetNotes, linkNote, listNotes, updateNote } from './notes.ts';
import { promoteNote } from './promote.ts';
import { listReminders } from './reminders.ts';

useFakeHost();

const WEDNESDAY = new Date(2025, 0, 15, 10).getTime();

function add(text: string, at?: number): string {
  const { note } = addNoteReturning(text, 'typed', at);
  if (!note) throw new Error('Nothing was added.');
  return note.id;
}

/** A folder in the place of the file that is written first. */
function blockWrites(name: string): () => void {
  const obstacle = temporaryNameOf(dataPath(name));
  fs.mkdirSync(obstacle);
  return () => fs.rmSync(obstacle, { recursive: true, force: true });
}

it('titles a note by its first sentence, or by its first words', () => {
  const long = (blankAt: number) => `${'a'.repeat(blankAt)} ${'b'.repeat(99 - blankAt)}`;
  for (const text of [
    ' Buy milk. Then eggs ',
    'Dr. Ahmed can see me on Friday. Bring the card',
    long(30),
    long(50),
    'First line\nSecond',
    '...\n',
  ])
    add(text);
  expect(
    listNotes()
      .map(({ title }) => title)
      .toSorted(),
  ).toEqual(
    [
      '...',
      'Buy milk.',
      'Dr. Ahmed can see me on Friday.',
      'First line',
      `${'a'.repeat(50)}…`,
      `${long(30).slice(0, 72)}…`,
    ].toSorted(),
  );
  expect(addNoteReturning('  ').notes).toHaveLength(6);
});

it('keeps the title that was given until the text changes', () => {
  const id = add('Call Sam.');
  updateNote(id, { title: 'Sam' });
  expect(listNotes()).toMatchObject([{ text: 'Call Sam.', title: 'Sam' }]);
  expect(updateNote(id, { text: 'Call Dana. Soon.' })).toMatchObject([{ title: 'Call Dana.' }]);
});

it('compares links by what they lead to', () => {
  const id = add('Plan');
  const link = { kind: 'person', id: 'dana' };
  linkNote(id, link);
  expect(linkNote(id, { ...link, label: 'Dana' })[0]?.links).toEqual([{ ...link, label: 'Dana' }]);
});

it('moves an old file to the new form, and keeps the old one', () => {
  const old = JSON.stringify({ notes: [{ id: 'a', text: 'Old', colour: 'blue' }, { text: 'no id' }] });
  fs.writeFileSync(dataPath('notes.json'), old);
  expect(listNotes()).toMatchObject([{ id: 'a', kind: 'note', colour: 'blue' }]);
  expect(fs.readFileSync(dataPath('notes.v1.json'), 'utf8')).toBe(old);
  expect(JSON.parse(fs.readFileSync(dataPath('notes.json'), 'utf8'))).toMatchObject({ version: 2 });
});

it('sets a damaged file aside, and writes a note once that is possible', () => {
  fs.writeFileSync(dataPath('notes.json'), '{"version": 2, "notes": [{"id"');
  add('New');
  const names = fs.readdirSync(dataPath('')).filter((name) => name.startsWith('notes.json'));
  expect(names).toEqual(['notes.json', 'notes.json.bak', expect.stringContaining('.damaged-')]);

  const unblock = blockWrites('notes.json');
  addNoteReturning('On a full disk');
  // The failed write has removed what was in its way.
  const blockAgain = blockWrites('notes.json');
  expect(() => deleteNote(listNotes()[0]?.id ?? '')).toThrow();
  unblock();
  blockAgain();
  finishLateWrites();
  forgetNotes();
  expect(listNotes().map(({ text }) => text)).toEqual(['On a full disk', 'New']);
});

it('can only be read in incognito, but sets the reminders that are asked for', async () => {
  const id = add('remind me to call at 5');
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  expect(addNoteReturning('secret').note).toBeNull();
  expect(updateNote(id, { text: 'changed' })).toMatchObject([{ text: 'remind me to call at 5' }]);

  const { createdId } = promoteNote(id, 'reminder');
  expect(promoteNote(id, 'reminder').createdId).toBe(createdId);
  expect((await notebookPart({ kind: 'all', count: 1, upTo: '' })).entries).toMatchObject([
    { promotedTo: { kind: 'reminder', id: createdId } },
  ]);
  await saveTypedNote('Remind me to pay the clerk at 11:50', 'typed');
  for (const text of ['The door code is 4912', 'The door code is 4912. Remind me to sweep at 6'])
    await expect(saveTypedNote(text, 'typed')).rejects.toThrow('Notes are read-only in Incognito.');
  expect(listReminders().map(({ text }) => text)).toEqual(['call', 'pay the clerk', 'sweep']);
  expect(listNotes()).toMatchObject([{ id, text: 'remind me to call at 5' }]);
  expect(listNotes()[0]).not.toHaveProperty('promotedTo');
});

it('makes one reminder of a note', async () => {
  const [kept] = (await saveQuickNote('remind me to call the bank at 5', { now: WEDNESDAY })).kept;
  const fivePm = new Date(2025, 0, 15, 17).getTime();
  const id = kept?.note?.id ?? '';
  expect(promoteNote(id, 'reminder').createdId).toBe(kept?.note?.promotedTo?.id);
  expect(listReminders()).toMatchObject([{ text: 'call the bank', noteId: id, dueAt: fivePm }]);

  await saveQuickNote('remind me to breathe', { now: WEDNESDAY });
  expect(listReminders().at(-1)?.dueAt).toBe(WEDNESDAY + 3_600_000);
  // The bell of a note that asks for nothing.
  for (const [text, day, hour, reminder = text] of [
    ['The plumber comes Friday', 17, 9],
    ['هل نلتقي هذا الأسبوع؟ أسأل سارة', 17, 9],
    ['سارة تصل غدا الساعة 5', 16, 17, 'سارة تصل يوم الخميس الساعة 5'],
    ['أجمع دفاتر الصف الثالث بعد ساعتين', 15, 12, 'أجمع دفاتر الصف الثالث'],
    ['Bake for 20 minutes, in 3 days', 18, 10, 'Bake for 20 minutes'],
  ] as const) {
    promoteNote(add(text), 'reminder', WEDNESDAY);
    const dueAt = new Date(2025, 0, day, hour).getTime();
    expect(listReminders().at(-1)).toMatchObject({ text: reminder, dueAt });
  }
  expect(() => promoteNote(add('Set an alarm for the oven'), 'reminder', WEDNESDAY)).toThrow('needs a time');
});

it('names the reminder that stands for a note already', async () => {
  const reminderOf = async (said: string) => (await saveQuickNote(said)).kept[0]?.note?.promotedTo?.id;
  const first = await reminderOf('remind me to call Sam tomorrow');
  await reminderOf('remind me to buy milk tomorrow');
  expect(await reminderOf('Remind me to call Sam tomorrow!')).toBe(first);
  expect(listReminders()).toHaveLength(2);
});

it('ranks titles over tags over text, and whole words over beginnings', async () => {
  const scoresOf = async (query: string) => (await searchNotes(listNotes(), query)).map(({ score }) => score);
  const titled = (title: string, text: string) => addNoteReturning(text, 'typed', WEDNESDAY, { title }).note;
  titled('Budget', 'numbers');
  titled('Other', 'the meetings of Monday');
  expect(await scoresOf('budget')).toEqual([2.6094]);
  expect(await scoresOf('budget missing')).toEqual([0.6524]);
  expect(await scoresOf('meet')).toEqual([1.3365]);
  expect(await scoresOf('of Monday')).toHaveLength(1);
  titled('Budget', 'budget');
  expect(await scoresOf('budget')).toEqual([2.7918, 2.6094]);
});

it('finds Arabic words in any spelling, with or without their article and what is joined to them', async () => {
  addNoteReturning('الإجتماع مع سارة يوم الأحد', 'typed');
  expect(await searchNotes(listNotes(), 'اجتماع ساره')).toHaveLength(1);
  addNoteReturning('حليب وبيض وهدية لكريم', 'typed');
  for (const query of ['بيض', 'كريم', 'لكريم', 'ولكريم'])
    expect(await searchNotes(listNotes(), query), query).toHaveLength(1);
});

it('finds words without their accents, and a phrase of small words', async () => {
  for (const text of ['Meet at the Café Noir', 'To do: pay the rent', 'Door code']) addNoteReturning(text);
  const found = async (query: string) =>
    (await searchNotes(listNotes(), query)).map(({ snippet }) => snippet);
  expect([await found('cafe'), await found('to do'), await found('to be')]).toEqual([
    ['Meet at the Café Noir'],
    ['To do: pay the rent'],
    [],
  ]);
});

it('shows the words around the first hit', () => {
  const filler = 'word '.repeat(30);
  const needle = searchFor('needle');
  expect(snippetFor(`${filler}needle ${filler}`, needle)).toMatch(/^…(?:word )+needle (?:word )+?word…$/);
  expect(snippetFor('x'.repeat(200), needle)).toBe(`${'x'.repeat(140)}…`);
  expect(snippetFor('a needle', needle)).toBe('a needle');
});
