import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { listNotes } from '../store/notes.ts';
import { saveQuickNote } from './save.ts';
import { splitQuickNote } from './split.ts';

useFakeHost();

/** A Wednesday. */
const NOW = new Date(2025, 0, 15, 10).getTime();

beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const pieces = (said: string) => splitQuickNote(said, NOW).map(({ kind, text }) => `${kind}: ${text}`);

it.each([
  [
    'Buy milk and eggs. Remind me to call the bank at 5. New note, the plumber comes Friday.',
    [
      'note: Buy milk and eggs.',
      'reminder: Remind me to call the bank at 5',
      'note: the plumber comes Friday.',
    ],
  ],
  ['Remind me to stretch. Tomorrow at 9.', ['reminder: Remind me to stretch. Tomorrow at 9.']],
  [
    'remind me to call the bank. New note. Tomorrow at 5.',
    ['reminder: remind me to call the bank Tomorrow at 5.'],
  ],
  ['Buy milk. Tomorrow at 5.', ['note: Buy milk. Tomorrow at 5.']],
  ['Remind me at 5 to call the bank. Thanks.', ['reminder: Remind me at 5 to call the bank. Thanks.']],
  [
    'wake me up at 6 and remind me to pack the charger',
    ['alarm: wake me up at 6', 'reminder: remind me to pack the charger'],
  ],
  [
    'Buy eggs, milk etc. and bread. Remind me to pay rent at 4.',
    ['note: Buy eggs, milk etc. and bread.', 'reminder: Remind me to pay rent at 4.'],
  ],
  ['water the plants every day at 8', ['routine: water the plants every day at 8']],
  ['new note', []],
  ['اشتري عيش وكمان فكرني أكلم البنك بكرة', ['note: اشتري عيش', 'reminder: فكرني أكلم البنك بكرة']],
  ['اشتري خبز وذكّرني أكلم البنك. غدًا', ['note: اشتري خبز', 'reminder: ذكّرني أكلم البنك. غدًا']],
  ['فكرني أكلم البنك. الساعة 5', ['reminder: فكرني أكلم البنك. الساعة 5']],
])('"%s" is taken apart', (said, expected) => expect(pieces(said)).toEqual(expected));

it('says what was saved, in the language of the note', async () => {
  const label = async (said: string) => (await saveQuickNote(said)).label;
  expect(await label('Buy milk. New note, call Sam. Remind me to pay at 5. Wake me up at 7.')).toMatch(
    /^Saved 2 notes, a reminder and an alarm for 7:00.PM$/,
  );
  expect(await label('set an alarm for 6 and set an alarm for 8')).toMatch(/^Saved an alarm for 8:00.PM$/);
  expect(await label('اشتري عيش وكمان فكرني أكلم البنك بكرة')).toBe('اتحفظ: ملاحظة وتذكير');
  expect(await label('another note')).toBe('Nothing was saved');
});

it('tidies notes alone, and keeps the words when that fails', async () => {
  const format = vi.fn(async (text: string) =>
    text.includes('milk') ? 'Milk.' : Promise.reject(new Error('down')),
  );
  await saveQuickNote('buy milk. New note, call Sam. Remind me to pay at 5', { format });
  expect(listNotes().map(({ text }) => text)).toEqual(
    expect.arrayContaining(['Milk.', 'call Sam.', 'Remind me to pay at 5']),
  );
  expect(format).toHaveBeenCalledTimes(2);
});

it('hands back what incognito does not keep', async () => {
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  expect(await saveQuickNote('Buy milk today. Wake me up at 7.')).toMatchObject({
    ok: true,
    unsaved: ['Buy milk today.'],
    notes: [],
  });
  expect(await saveQuickNote('Buy milk today')).toMatchObject({ ok: false, label: 'Nothing was saved' });
});
