// Notes said with the note key, and alarms that ring over everything.
import type { Page } from '@playwright/test';
import { addNoteReturning, listNotes } from '../../../src/main/personal/notes/store/notes.ts';
import { promoteNote } from '../../../src/main/personal/notes/store/promote.ts';
import { DAY_MS } from '../../../src/shared/basics/time.ts';
import type { Note } from '../../../src/shared/notes/note.ts';
import type { Reminder } from '../../../src/shared/notes/reminder.ts';
import { SCREEN } from '../../support/e2e/desktop.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { joined, silence, spoken, writeWav } from '../../support/e2e/sound.ts';
import { HOTKEY, Speaker } from '../../support/e2e/speaker.ts';
import { expect, type LaunchOptions, test } from '../../support/e2e/test.ts';

const NOTE_KEY = 'ctrl+alt+n';
const AGENT_KEY = 'ctrl+alt+space';
const ENGLISH =
  'Buy milk. New note, call the plumber. Remind me to pay the rent tomorrow at 5. Wake me up at 7 tomorrow.';
const ARABIC = 'اشتري عيش. ملاحظة تانية، كلم السباك. فكرني أدفع الإيجار بكرة. صحيني بكرة الساعة 8 الصبح.';

const notesOf = (page: Page) => page.evaluate<Note[]>('dorvane.notes.list()');
const remindersOf = (page: Page) => page.evaluate<Reminder[]>('dorvane.reminders.list()');

function launchOptions(): LaunchOptions {
  const sentence = spoken('this is what i have to say to you today my friend');
  const speech = joined([silence(0.5), sentence, sentence]);
  return {
    signedIn: true,
    settings: {
      ...SETTLED_IN,
      transcription: 'cloud',
      correctionMode: 'instant',
      language: { languages: ['en', 'ar'] },
    },
    microphone: writeWav(test.info().outputPath('microphone.wav'), speech),
  };
}

test('one breath becomes notes, a reminder and an alarm, which outlive a kill', async ({
  launch,
  desktop,
  openEditor,
  provider,
}) => {
  const app = await launch(launchOptions());
  const speaker = await Speaker.at(app, desktop);
  const editor = await openEditor();
  await editor.focus();

  async function sayNote(words: string): Promise<void> {
    provider.speech.always(words);
    await desktop.xdotool('key', NOTE_KEY);
    // Long enough for that many words to be believed.
    await speaker.speakFor(5);
    await desktop.xdotool('key', NOTE_KEY);
    await speaker.finished();
  }

  const page = await app.page();
  for (const [times, words] of [ENGLISH, ARABIC].entries()) {
    await sayNote(words);
    // The note that a reminder was made from stays among the notes.
    await expect.poll(async () => (await notesOf(page)).length).toBe(3 * (times + 1));
    expect((await remindersOf(page)).map(({ alarm }) => alarm === true)).toEqual(
      Array.from({ length: times + 1 }, () => [false, true]).flat(),
    );
  }
  expect(await editor.text()).toBe('');

  const stored = [await notesOf(page), await remindersOf(page)];
  await page.evaluate('dorvane.incognito.set(true)');
  await sayNote('The door code is four nine one.');
  await expect.poll(() => desktop.clipboardText()).toBe('The door code is four nine one.');
  expect([await notesOf(page), await remindersOf(page)]).toEqual(stored);

  await app.quit('SIGKILL');
  const again = await (await launch(launchOptions())).page();
  expect([await notesOf(again), await remindersOf(again)]).toEqual(stored);

  // What the button of a toast does.
  const { id = '' } = (await remindersOf(again)).find(({ alarm }) => !alarm) ?? {};
  await launch({ args: [`dorvane://reminder/${id}/done`] });
  await expect
    .poll(async () => (await remindersOf(again)).find((reminder) => reminder.id === id)?.status)
    .toBe('done');
});

test('an alarm covers a full-screen window and leaves it the keyboard until Escape or a spoken "stop"', async ({
  launch,
  desktop,
  openEditor,
  provider,
}) => {
  provider.speech.always('stop');
  const app = await launch(launchOptions());
  const speaker = await Speaker.at(app, desktop);
  const page = await app.page();
  const editor = await openEditor();
  await editor.focus();
  await desktop.run('wmctrl', '-r', ':ACTIVE:', '-b', 'add,fullscreen');

  const ring = () =>
    page.evaluate(`dorvane.alarms.add({ label: 'Up', dueAt: Date.now() + 500, repeat: 'daily' })`);
  const isShown = () => desktop.isShown('alarm');
  await ring();
  await expect.poll(isShown).toBe(true);
  expect(await desktop.windowBounds('alarm')).toEqual({ x: 0, y: 0, ...SCREEN });
  await (await app.page('alarm')).getByRole('button', { name: 'Stop' }).waitFor();
  await expect.poll(() => desktop.colourAt({ x: 20, y: SCREEN.height - 20 })).toBe('1D2023');
  const alarm = await app.page('alarm');
  await alarm.evaluate('void dorvane.alarm.onDuck((duck) => (window.ducked = duck))');
  await desktop.xdotool('key', HOTKEY);
  await speaker.speakFor(2);
  // A page that asks only now which alarm rings is told once more.
  await expect.poll(() => alarm.evaluate('window.ducked')).toBe(true);
  await desktop.xdotool('key', HOTKEY);
  await expect.poll(isShown).toBe(false);
  expect((await remindersOf(page))[0]).toMatchObject({ history: [{ action: 'fired' }] });

  await page.evaluate(`dorvane.alarms.list().then(([{ id }]) => dorvane.alarms.cancel(id))`);
  await ring();
  await expect.poll(isShown).toBe(true);
  await desktop.xdotool('type', 'on ');
  await expect.poll(editor.text).toBe('on ');
  expect(await isShown()).toBe(true);
  await desktop.xdotool('key', AGENT_KEY);
  await expect.poll(editor.hasFocus).toBe(false);
  await desktop.xdotool('key', 'Escape');
  await expect.poll(isShown).toBe(false);
  expect((await remindersOf(page))[0]?.snoozedUntil).toBeGreaterThan(Date.now());
});

test('a follow-up leads to its note, and a half-typed one outlives a look at another page', async ({
  launch,
}) => {
  const seed = () => {
    for (let day = 30; day > 0; day--)
      addNoteReturning(`Day ${day} of the trip`, 'typed', Date.now() - day * DAY_MS);
    const oldest = listNotes().at(-1)!;
    const links = [{ kind: 'note' as const, id: oldest.id, label: oldest.title }];
    addNoteReturning('What we forgot to pack', 'typed', Date.now(), { links });
  };
  const page = await (await launch({ signedIn: true, seed })).page();
  await showRoute(page, 'notes');
  const oldest = page.getByRole('heading', { name: 'Day 30 of the trip' });
  await expect(oldest).toHaveCount(0);
  await page.getByRole('button', { name: 'Follow-up to “Day 30 of the trip”' }).click();
  await expect(oldest).toBeInViewport();

  const box = page.getByRole('textbox', { name: 'New note' });
  await box.fill('Sun cream and');
  await showRoute(page, 'ask');
  await showRoute(page, 'notes');
  await expect(box).toHaveValue('Sun cream and');
});

test('the notice of a reminder goes with its "Done" on the page, and stays over no page that shows the same', async ({
  launch,
  desktop,
}) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  const isNoticed = () => expect.poll(() => desktop.isShown('notice'), { timeout: 20_000 });
  const remind = (text: string) =>
    page.evaluate(`dorvane.reminders.add({ text: '${text}', dueAt: Date.now() + 1000 })`);
  await remind('Call the bank');
  await isNoticed().toBe(true);
  await page.evaluate('dorvane.reminders.list().then(([{ id }]) => dorvane.reminders.done(id))');
  await isNoticed().toBe(false);

  await remind('Water the plants');
  await isNoticed().toBe(true);
  await showRoute(page, 'notes');
  await expect(page.getByText('Not marked done')).toBeVisible();
  await isNoticed().toBe(false);
  await expect(page.getByText('Water the plants')).toBeVisible();
});

test('once its reminder is over, a note is a note like any other, and can get one in incognito too', async ({
  launch,
}) => {
  const seed = () => {
    const { note } = addNoteReturning('Order new gloves');
    promoteNote(note!.id, 'reminder');
  };
  const page = await (await launch({ signedIn: true, seed })).page();
  await showRoute(page, 'notes');
  await expect(page.getByText('now a reminder')).toBeVisible();
  // As from the button of its toast.
  await page.evaluate('dorvane.reminders.list().then(([{ id }]) => dorvane.reminders.done(id))');
  await expect(page.getByText('now a reminder')).toHaveCount(0);
  await expect(page.getByText('No reminder or routine is due.')).toBeVisible();
  await page.evaluate('dorvane.incognito.set(true)');
  await page.getByRole('button', { name: 'Remind me again' }).click();
  await expect(page.getByText('now a reminder · due: ')).toBeVisible();

  const field = page.getByLabel('New note');
  const save = () => page.getByRole('button', { name: 'Save', exact: true }).click();
  await field.fill('Remind me to call the clerk in 10 minutes');
  await save();
  await expect(page.getByText('call the clerk', { exact: true })).toBeVisible();
  await expect(field).toHaveValue('');
  await field.fill('The door code is 4912');
  await save();
  await expect(page.getByText('Notes are read-only in Incognito.', { exact: true })).toBeVisible();
  await expect(field).toHaveValue('The door code is 4912');

  await page.getByRole('button', { name: 'Follow up' }).click();
  await page.getByLabel('Write a follow-up note').fill('In blue');
  await page.getByRole('button', { name: 'Save', exact: true }).last().click();
  const refusal = page.getByRole('listitem').getByText('Notes are read-only in Incognito.');
  await expect(refusal).toBeVisible();
  await page.evaluate('dorvane.incognito.set(false)');
  await expect(refusal).toHaveCount(0);
});

test('what is coming up follows the notes and the routines, by the clock of the system', async ({
  launch,
  desktop,
}) => {
  desktop.env.LANG = 'en_GB.UTF-8';
  const page = await (
    await launch({ signedIn: true, seed: () => addNoteReturning('Order new gloves') })
  ).page();
  await showRoute(page, 'notes');
  const coming = page.locator('section', { has: page.getByRole('heading', { name: 'Coming up' }) });
  await page.getByRole('button', { name: 'Make this a reminder' }).click();
  await expect(coming).toContainText('Order new gloves');
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(coming).not.toContainText('Order new gloves');
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(coming).toContainText('Order new gloves');

  const routine = (time: string) =>
    `dorvane.agent.tasks.save({ id: 'sales', instruction: 'Sum up my sales', schedule: { kind: 'daily', time: '${time}' } })`;
  await page.evaluate(routine('18:15'));
  await expect(coming).toContainText('at 18:15');
  await page.evaluate(routine('19:45'));
  await expect(coming).toContainText('at 19:45');
  await showRoute(page, 'scheduled');
  await expect(page.getByText(/^Every day at 19:45 · next .+, 19:45$/)).toBeVisible();
});
