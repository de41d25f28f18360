import { HOUR_MS, hourMinute, localDayKey, midnightAfter, MINUTE_MS } from '../../../shared/basics/time.ts';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../test/support/agent/replies.ts';
import { runTyped, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { answerConfirm } from '../../agent/runs/desk/confirmations.ts';
import { agentDesk } from '../../agent/runs/desk/desk.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { setSettings } from '../../core/store/settings.ts';
import { registerNoteHandlers } from './handlers.ts';
import { listNotes } from './store/notes.ts';
import { createReminder, findReminder, listReminders } from './store/reminders.ts';
import { noteTools } from './tools.ts';

const api = useAgent();

beforeEach(() => withTools(...noteTools));

/** What the model was told after it saved these words. */
async function save(text: string, kind = 'note', more: Record<string, unknown> = {}): Promise<string> {
  api().provider.chat.next(step('notes.save', { text, kind, ...more }), done());
  await runTyped(`Note this down for me: ${text}`);
  return toldToModel(api().provider);
}

/** What "tomorrow" comes to: before three in the morning people mean the day that has begun. */
const TOMORROW = new Date().getHours() < 3 ? 'today' : 'tomorrow';

it('sets a reminder or an alarm in a run, by the words that the user said', async () => {
  expect(await save('remind me to call the bank tomorrow at 5', 'reminder')).toMatch(
    new RegExp(`Reminder: call the bank, ${TOMORROW} 5:00.PM\\.`),
  );
  expect(listReminders()).toMatchObject([{ text: 'call the bank' }]);
  // No rule knows these words, but the model does.
  expect(await save('make some noise tomorrow at half seven', 'alarm')).toMatch(
    new RegExp(`Alarm: make some noise, ${TOMORROW} 7:30.AM\\.`),
  );
  expect(listReminders()).toHaveLength(2);
  expect(listNotes()).toHaveLength(1);
});

it('leaves the words that a model wrote for the day of the reminder', async () => {
  const when = `${localDayKey(midnightAfter(new Date(), 8))} 18:00`;
  const what = "Omar's birthday is tomorrow";
  await save('a nudge on the evening before his birthday', 'reminder', { what, when });
  await save(`a nudge that ${what}`, 'reminder', { what, when });
  const [written, said] = listReminders().map(({ text }) => text);
  expect([written, said]).toEqual([what, expect.stringMatching(/^Omar's birthday is \w+day$/)]);
});

it('takes the time that the model gives, once it fits its weekday and the words', async () => {
  const friday = midnightAfter(new Date(), ((5 - new Date().getDay() + 7) % 7) + 7);
  const when = (weekday: string, time: string) => ({ when: `${weekday} ${localDayKey(friday)} ${time}` });
  const say = (more: Record<string, unknown>) =>
    save(`I need a nudge about the bank on ${localDayKey(friday)} at 17:30`, 'reminder', {
      what: 'the bank',
      ...more,
    });
  expect(await say(when('Monday', '17:30'))).toContain('is a Friday, not a Monday');
  expect(await say({ when: 'Friday 2020-01-03 17:30' })).toContain('is past');
  expect(await say({ when: 'next Friday' })).toContain('"when" is written as');
  expect(await say(when('Friday', '07:30'))).toMatch(/nothing was set yet.*words read as Friday \S+ 17:30/);
  expect(listReminders()).toEqual([]);
  expect(await say({ ...when('Friday', '17:30'), repeat: 'weekly' })).toContain('nothing was set yet');
  expect(await say({ ...when('Friday', '07:30'), sure: true })).toContain('Reminder: the bank');
  expect(await say(when('Friday', '17:30'))).toContain('Reminder: the bank');
  const hours = listReminders().map(({ text, dueAt }) => `${text} ${hourMinute(dueAt)}`);
  expect(hours).toEqual(['the bank 07:30', 'the bank 17:30']);
  expect(await save('the eggs', 'alarm', { what: 'the eggs', inMinutes: 7 })).toContain('Alarm: the eggs');
  await save('the dough', 'reminder', { what: 'the dough', when: 'in 90 minutes' });
  const minutes = listReminders().map(({ dueAt }) => Math.round((dueAt - Date.now()) / MINUTE_MS));
  expect(minutes).toEqual(expect.arrayContaining([7, 90]));
  expect(await save('the bank', 'reminder', { what: 'the bank', when: '10:00' })).toContain(
    'is no such time',
  );
  expect(await save('the bank', 'reminder', { what: 'the bank', when: 'tomorrow at 10:00' })).toMatch(
    new RegExp(`the bank, ${TOMORROW} 10:00.AM`),
  );
});

it('lists what is set, and moves, skips or cancels just the one that is named', async () => {
  const tomorrow = midnightAfter(new Date(), 1).getTime() + 7 * HOUR_MS;
  const alarm = createReminder({ text: 'run', dueAt: tomorrow, repeat: 'daily', alarm: true });
  const reminder = createReminder({ text: 'call the dentist', dueAt: tomorrow });
  const call = async (args: Record<string, unknown>) => {
    api().provider.chat.next(step('notes.reminders', args), done());
    await runTyped('See to my reminders');
    return toldToModel(api().provider);
  };
  const list = await call({ action: 'list' });
  for (const { id, text } of [alarm, reminder])
    expect(list).toMatch(new RegExp(`${id.slice(0, 8)}: .*${text}`));

  expect(await call({ action: 'cancel', id: '' })).toContain('names none of those that are set');
  expect(await call({ action: 'skip', id: reminder.id })).toContain('comes only once');
  expect(await call({ action: 'change', id: reminder.id })).toContain('say what to change');
  await call({ action: 'change', id: reminder.id.slice(0, 8), inMinutes: 90 });
  expect(findReminder(reminder.id)).toMatchObject({ text: 'call the dentist', repeat: 'none' });
  expect(Math.round((findReminder(reminder.id)!.dueAt - Date.now()) / MINUTE_MS)).toBe(90);
  await call({ action: 'skip', id: alarm.id });
  expect(localDayKey(new Date(findReminder(alarm.id)!.dueAt))).toBe(
    localDayKey(midnightAfter(new Date(), 2)),
  );
  expect(await call({ action: 'cancel', id: alarm.id })).toContain('Cancelled');
  expect(listReminders()).toMatchObject([{ id: reminder.id }]);
});

it.each([
  ['a page', 'page.look'],
  ['a letter', 'files.look'],
])('asks before it cancels an alarm once the run has read %s', async (_what, tool) => {
  withTools(testTool(tool, { answers: 'content', paths: tool === 'files.look' ? ['path'] : 'none' }));
  const { id } = createReminder({ text: 'flight', dueAt: Date.now() + HOUR_MS, alarm: true });
  const look = step(tool, { path: '~/Downloads/letter.txt' });
  api().provider.chat.next(look, step('notes.reminders', { action: 'cancel', id }), done());
  const running = runTyped('What does the page say?');
  const confirm = await vi.waitUntil(() => agentDesk().runs.find((run) => run.confirm)?.confirm);
  expect(confirm.title).toContain('flight');
  answerConfirm(confirm.id, false);
  await running;
  expect(listReminders()).toHaveLength(1);
});

it('keeps a thought that a page recorded, and an alarm in its place', async () => {
  const { provider, host } = api();
  for (const undo of registerNoteHandlers()) onTestFinished(undo);
  const page = host.openPage();
  const say = (words: string) => {
    provider.speech.next(words);
    return page.notes.captureSpeech(new Uint8Array(2000), 'audio/webm');
  };
  expect(await say('Call the plumber')).toMatchObject([{ text: 'Call the plumber', source: 'voice' }]);
  expect(await say('Wake me up at 7 tomorrow')).toHaveLength(1);
  expect(listReminders()).toMatchObject([{ alarm: true }]);

  setSettings({ transcription: 'local' });
  const asked = provider.speech.calls.length;
  await say('Call the plumber again');
  expect(provider.speech.calls).toHaveLength(asked);
});

it('sets what a typed note asks for, and keeps its words as they are', async () => {
  for (const undo of registerNoteHandlers()) onTestFinished(undo);
  const page = api().host.openPage();
  const typed = 'Paint:\n- blue\nRemind me tomorrow at 10 to buy it.';
  await page.notes.add(typed);
  expect(listNotes()).toMatchObject([{ text: typed, source: 'typed', promotedTo: { kind: 'reminder' } }]);
  expect(listReminders()).toMatchObject([{ text: 'buy it', noteId: listNotes()[0]?.id }]);
  await page.notes.add('The shop opens every day at 9');
  expect(listReminders()).toHaveLength(1);
  await page.notes.add('Wake me up at 7. Remind me at 9 to call the bank.');
  expect(listNotes()[0]?.promotedTo).toMatchObject({ kind: 'reminder', known: ['alarm', 'reminder'] });
});

it('keeps a plain note, and sets a reminder without a time in an hour', async () => {
  expect(await save('The plumber is called Sam.')).toContain('Saved a note.');
  expect(await save('remind me to water the plants', 'reminder')).toMatch(
    /Reminder: water the plants, .*no time to come was understood\. .*notes\.reminders/,
  );
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  expect(await save('The door code is 4821.')).toContain('notes are read-only in Incognito');
  expect(listNotes()).toHaveLength(2);
});
