import { expect, it, onTestFinished } from 'vitest';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { hourMinute, localDayKey, midnightAfter } from '../../../../shared/basics/time.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { listNotes } from '../store/notes.ts';
import { listReminders } from '../store/reminders.ts';
import { saveQuickNote } from './quick-note.ts';

const api = useLocalApi();

const SAID = 'Buy milk. Remind me tomorrow or on Thursday to call Ben, and Sam after that.';
const day = localDayKey(midnightAfter(new Date(), 3));
const request = (what: string, time: string) => ({ kind: 'reminder', what, when: `${day} ${time}` });
const answers = (...requests: unknown[]) => api().provider.chat.next({ json: { requests } });

it('asks a model when to remind, where the rules are not sure, and keeps the words', async () => {
  answers(request('call Ben', '09:00'), { ...request('call Sam', '17:00'), repeat: 'other' });
  const { label } = await saveQuickNote(SAID);
  expect(label).toMatch(/^Saved a note\. Reminder: call Ben, .*\. Reminder: call Sam, .*, only once/);
  expect(listReminders().map(({ text, dueAt }) => `${text} ${hourMinute(dueAt)}`)).toEqual([
    'call Ben 09:00',
    'call Sam 17:00',
  ]);
  expect(listNotes().map(({ text }) => text)).toContain(
    'Remind me tomorrow or on Thursday to call Ben, and Sam after that',
  );
  const [{ user } = { user: '' }] = api().provider.chat.calls;
  expect(user).toContain('PART: Remind me tomorrow');
});

it('asks for an alarm whose time no rule reads, and where the time stands in a sentence of its own', async () => {
  answers({ ...request('', '06:30'), kind: 'alarm' });
  expect((await saveQuickNote('Wake me at the usual time')).label).toMatch(/^Alarm: /);
  answers(request('call Sam', '09:00'));
  const { label } = await saveQuickNote('Remind me to call Ben. No, wait, Sam. At nine tomorrow.');
  expect(label).toMatch(/Reminder: call Sam, .* 9:00 AM$/);
  expect(listReminders()).toMatchObject([{ alarm: true }, { text: 'call Sam' }]);
});

it('asks in which half of the day an event is, and reminds of it unasked', async () => {
  answers(request('dinner with Sara', '20:00'));
  expect((await saveQuickNote('Dinner with Sara on Friday at 8')).label).toMatch(
    /dinner with Sara, .* 8:00\sPM$/,
  );
});

it('sets the earliest time, and says so, when the answer cannot be right or no model may be asked', async () => {
  const guessed = /^Saved a note\. Reminder: .*call Ben.*, please check the time/;
  answers(request('call Ben', '09:00'), {
    ...request('call Sam', '17:00'),
    when: 'Tuesday 2020-01-01 09:00',
  });
  expect((await saveQuickNote(SAID)).label).toMatch(guessed);
  answers();
  expect((await saveQuickNote(SAID)).label).toMatch(guessed);
  const asked = api().provider.chat.calls.length;
  setSettings({ voiceActionsModelFallback: false });
  expect((await saveQuickNote(SAID)).label).toMatch(guessed);
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  const { unsaved } = await saveQuickNote(SAID);
  expect(unsaved).toEqual(['Buy milk.']);
  expect(api().provider.chat.calls).toHaveLength(asked);
  expect(listReminders()).toMatchObject([{ text: expect.stringContaining('call Ben') }]);
});
