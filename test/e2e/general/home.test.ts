// Home and the growth pages, in the built program.
import { readFileSync } from 'node:fs';
import { upsertTranscript } from '../../../src/main/core/store/data/history.ts';
import { localDayKey } from '../../../src/shared/basics/time.ts';
import { addDays, localNoonOf } from '../../../src/shared/grow/days.ts';
import { done, answerSideCalls } from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { celebrateEverything, seedLongUse, setGoalAsked } from '../../support/progress.ts';
import { transcript } from '../../support/dictation/transcripts.ts';

const SETTLED = { signedIn: true, settings: SETTLED_IN };

function dictated(daysAgo: number, correctedText: string): void {
  const time = daysAgo === 0 ? new Date() : localNoonOf(addDays(localDayKey(new Date()), -daysAgo));
  upsertTranscript(
    transcript(`said-${daysAgo}`, { timestamp: time.toISOString(), correctedText, wordCount: 5 }),
  );
}

test('an edit on Home is saved, teaches the dictionary, and can be taken back', async ({ launch }) => {
  const [first, fixed] = ['Send it to Jonathon today.', 'Send it to Jonatan today.'];
  const page = await (await launch({ ...SETTLED, seed: () => dictated(0, first) })).page();
  const stored = () => page.evaluate('dorvane.history.list().then(([entry]) => entry.correctedText)');
  async function edit(text: string, key: string) {
    await page.getByRole('button', { name: 'Edit transcript' }).click();
    await page.getByRole('textbox', { name: 'Edit transcript' }).fill(text);
    await page.keyboard.press(key);
  }

  await edit(fixed, 'Control+Enter');
  await expect(page.getByText(/learned jonathon -> Jonatan/i)).toBeVisible();
  expect(await page.evaluate('dorvane.lexicon.snapshot().then(JSON.stringify)')).toContain('Jonatan');
  await edit('Never mind.', 'Escape');
  await expect(page.getByText(fixed)).toBeVisible();
  expect(await stored()).toBe(fixed);
  await edit(first, 'Control+Enter');
  await expect.poll(stored).toBe(first);

  await expect(page.getByRole('button', { name: 'Next day' })).toBeDisabled();
  await page.getByRole('button', { name: 'Previous day' }).click();
  await expect(page.getByText('Nothing recorded on this day.')).toBeVisible();
});

test('a first day: a goal is picked, and a typed task earns XP and joins the list', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  provider.chat.always(done('It is Lisbon.'));
  const settings = { ...SETTLED_IN, tour: undefined };
  const page = await (await launch({ ...SETTLED, settings, seed: () => setGoalAsked(false) })).page();
  const box = page.getByPlaceholder('Tell Dorvane what to do');
  await box.focus();
  await page.evaluate('dorvane.settings.set({ tour: { done: true } })');
  await expect(page.getByText('New here? Take the tour')).toHaveCount(0);
  await box.pressSequentially('What');
  await expect(box).toHaveValue('What');
  await box.blur();
  // It waits for the next visit, as somebody may be reading by now.
  await page.getByRole('link', { name: 'Notes', exact: true }).click();
  await expect(page.locator('main[data-route="notes"]')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await page
    .getByRole('dialog')
    .getByRole('radio', { name: /Serious/ })
    .check();
  await page.getByRole('button', { name: 'Set goal' }).click();
  await expect(page.getByTitle('Open your progress')).toContainText('of 30');

  await box.fill('What is the capital of Portugal?');
  await page.keyboard.press('Enter');
  await expect(page.getByText('+15 XP')).toBeVisible();
  await expect(page.getByRole('listitem').filter({ hasText: 'capital of Portugal' })).toContainText(
    'It is Lisbon.',
  );
});

test('what Home offers goes with its page, and the tour is offered once', async ({ launch }) => {
  const settings = { ...SETTLED_IN, tour: undefined };
  const page = await (await launch({ ...SETTLED, settings, seed: () => setGoalAsked(false) })).page();
  const goal = page.getByRole('dialog', { name: 'Pick a daily goal' });
  const invitation = page.getByRole('dialog', { name: 'A quick tour' });
  await expect(invitation).toBeVisible();
  await page.evaluate("location.hash = '#/notes'");
  await expect(invitation).toBeHidden();

  await page.evaluate("location.hash = '#/home'");
  await expect(goal).toBeVisible();
  await expect(invitation).toBeHidden();
  await page.evaluate("location.hash = '#/notes'");
  await expect(goal).toBeHidden();
});

test('the day card waits for the first answer, and is made locally when that is bad', async ({
  launch,
  provider,
}) => {
  const answered = Promise.withResolvers<void>();
  provider.chat.always({ after: answered.promise, json: { quote: 'Short.' } });
  const page = await (
    await launch({ ...SETTLED, seed: () => dictated(1, 'Something from yesterday.') })
  ).page();
  const card = page.getByRole('region', { name: 'Your day' });
  await expect.poll(() => provider.chat.calls.length).toBe(1);
  await expect(card.getByLabel('Writing your day…')).toBeVisible();
  await expect(card).not.toContainText('you dictated');
  answered.resolve();
  await expect(card).toContainText('Yesterday you dictated 1 time.');
});

test('a pending moment plays once, on Progress, and keeps still for reduced motion', async ({ launch }) => {
  const page = await (await launch({ ...SETTLED, seed: () => dictated(0, 'Hello.') })).page();
  const overlay = page.getByRole('alertdialog');
  await expect(page.getByTitle('Open your progress')).toBeVisible();
  await expect(overlay).toBeHidden();

  await page.evaluate("location.hash = '#/progress'");
  await expect(page.locator('.grow-confetti').first()).toBeAttached();
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.clock.install();
  await page.reload();
  await expect(overlay).toHaveAccessibleName('You started a streak');
  expect(await overlay.locator('[data-state=now]').textContent()).toBe('1');
  await page.clock.runFor(2000);
  expect(await page.evaluate(() => document.getAnimations().length)).toBe(0);

  await expect(page.getByRole('button', { name: 'Nice' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(overlay).toBeHidden();
  await page.reload();
  await expect(page.getByText('Come back tomorrow to make it 2.')).toBeVisible();
  expect(await page.evaluate('dorvane.grow.get(false).then(({ moments }) => moments)')).toEqual([]);
});

test('the share card is saved as a 1200 x 630 picture', async ({ launch, provider }, info) => {
  provider.chat.always({ status: 400 });
  const seed = () => {
    seedLongUse(365);
    celebrateEverything();
  };
  const page = await (await launch({ ...SETTLED, seed })).page();
  await showRoute(page, 'progress');
  await page.getByRole('button', { name: 'Share' }).click();
  await page.waitForFunction(
    () => document.querySelector('canvas')?.getContext('2d')?.getImageData(0, 0, 1, 1).data[3],
  );
  await expect(page.getByRole('dialog').getByRole('link').first()).not.toHaveAttribute(
    'href',
    /127\.0\.0\.1/,
  );

  const saving = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save picture' }).click();
  const download = await saving;
  expect(download.suggestedFilename()).toMatch(/^dorvane-\d+-day-streak\.png$/);
  await download.saveAs(info.outputPath('card.png'));
  const png = readFileSync(info.outputPath('card.png'));
  expect([png.toString('latin1', 1, 4), png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([
    'PNG',
    1200,
    630,
  ]);
});

test("a hosted service's leaderboard shows the user's own place under the others", async ({ launch }) => {
  const page = await (await launch(SETTLED)).page();
  await showRoute(page, 'leaderboard');
  await expect(page.getByText('needs a hosted Dorvane service')).toBeVisible();

  await scriptBridge(
    page,
    `let hidden = false;
    dorvane.grow.hideFromBoard = async (next) => ((hidden = next), true);
    dorvane.grow.board = async () => ({ ok: true, board: { total: 2, rows: [{ rank: 1, level: 12, streak: 9, weekXp: 1250 }], me: { hidden } } });`,
  );
  const rows = page.getByRole('tabpanel').getByRole('listitem');
  await expect(rows).toHaveText([/A Dorvane user.*Level 12 · Talker.*9 days/, /–.*You/]);
  await page.getByRole('tab', { name: 'This week' }).click();
  await page.getByRole('checkbox').click();
  await expect(rows).toHaveText([/1,250 XP/, /hidden from others/]);
});
