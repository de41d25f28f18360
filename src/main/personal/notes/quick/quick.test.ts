import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { listNotes } from '../store/notes.ts';
import { saveQuickNote } from './quick-note.ts';

useFakeHost();

/** A Wednesday. */
const NOW = new Date(2025, 0, 15, 10).getTime();

beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

it('says what was saved and how its times were understood, in the language of the note', async () => {
  const label = async (said: string) => (await saveQuickNote(said)).label.replace(/\u202f/g, ' ');
  expect(await label('Buy milk. New note, call Sam. Remind me to pay on Friday. Wake me up at 7.')).toBe(
    'Saved 2 notes. Reminder: pay, Friday 9:00 AM. Alarm: tomorrow 7:00 AM',
  );
  expect(await label('remind me every two hours to drink')).toBe(
    'Reminder: drink, today 12:00 PM, only once, as I cannot repeat it that way',
  );
  expect(await label('Wake me up at 6 every day until Friday')).toBe(
    'Alarm: tomorrow 6:00 AM, every day, until you cancel it',
  );
  expect(await label('please remind me to call mom')).toBe(
    'Reminder: call mom, today 11:00 AM, as no time to come was understood',
  );
  expect(await label('please remind me at the usual time to call mom')).toBe(
    'Reminder: at the usual time to call mom, today 11:00 AM, as no time to come was understood',
  );
  expect(await label('Wake me up at 7 or 7:30')).toBe(
    'Alarm: tomorrow 7:00 AM, please check the time, as it was not all clear',
  );
  expect(await label('Schedule a reminder email to Tom for Friday')).toBe(
    'Saved a note, but set no reminder, as no time to come was understood',
  );
  expect(await label('اشتري عيش وكمان فكرني أكلم البنك بكرة')).toBe(
    'حُفظت ملاحظة. تذكير: أكلم البنك، غدًا 9:00\u00a0ص',
  );
  expect(await label('موعد الدكتور بعد بكرة عشر الصبح نبهني قبله بساعة')).toBe(
    'تذكير: موعد الدكتور يوم الجمعة عشر الصبح، الجمعة 9:00\u00a0ص',
  );
  expect(await label('another note')).toBe('Nothing was saved');
});

it('reads the time from what was heard, and keeps the names that were put right', async () => {
  const heard = 'Remind me on the twenty eighth of May to call Jorg.';
  const text = 'Remind me on the twenty eighths of May to call Jörg.';
  const { kept } = await saveQuickNote(text, { heard });
  expect(kept).toMatchObject([
    { reminders: [{ text: 'call Jörg', dueAt: new Date(2025, 4, 28, 9).getTime() }] },
  ]);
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
    kept: [{ reminders: [{ alarm: true }] }],
  });
  expect(await saveQuickNote('Buy milk today')).toMatchObject({ ok: false, label: 'Nothing was saved' });
});
