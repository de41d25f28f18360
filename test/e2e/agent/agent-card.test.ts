// The agent card's page in its real window. Its pictures are left in screenshots/card.
import { AxeBuilder } from '@axe-core/playwright';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import { pcmToWav } from '../../../src/shared/audio/wav.ts';
import { runOf, sampleDesks } from '../../support/agent/sample-desks.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { SETTLED_IN, UI_LANGUAGES } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { scriptCard, showDesk } from '../../support/e2e/scripted-card.ts';
import { silence } from '../../support/e2e/sound.ts';
import { expect, type LaunchOptions, test } from '../../support/e2e/test.ts';

/** How far from the card's left edge the pointer takes hold of it. */
const GRABBED_AT = 212;

async function openCard(
  launch: (options: LaunchOptions) => Promise<RunningApp>,
  settings: SettingsPatch = {},
) {
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, showAgentAlways: true, ...settings },
  });
  const card = await app.page('notch');
  await scriptCard(card);
  return { app, card };
}

for (const uiLanguage of UI_LANGUAGES) {
  test(`the window fits the card in every phase, in ${uiLanguage}`, async ({ launch, desktop }) => {
    test.slow();
    const { app, card } = await openCard(launch, { uiLanguage });
    await card.evaluate('document.fonts.ready');

    async function look(name: string): Promise<void> {
      await expect(async () => {
        const shell = (await card.locator('.receipt-shell').boundingBox())!;
        expect((await desktop.windowBounds('notch'))?.height).toBe(
          Math.max(76, Math.ceil(shell.height) + 24),
        );
        expect(await card.evaluate('innerHeight')).toBeGreaterThan(shell.height);
      }).toPass();
      await card.screenshot({
        path: `screenshots/card/${name}.${uiLanguage}.png`,
        omitBackground: true,
        animations: 'disabled',
      });
    }

    await look('resting');
    for (const [name, runs] of Object.entries(sampleDesks(uiLanguage))) {
      await showDesk(
        card,
        runs.map((run) => ({ ...run, id: `${name}-${run.id}` })),
      );
      await expect(card.locator('.receipt-shell')).toHaveAttribute('data-phase', runs[0]!.phase);
      await look(name);
      const chevron = card.getByRole('button', { name: /Show the details|إظهار التفاصيل/ });
      if (await chevron.isVisible()) {
        await chevron.dispatchEvent('click');
        await expect(card.locator('.receipt-shell')).toHaveAttribute('data-open', 'true');
        const history = card.locator('button[aria-expanded=false]');
        if (name !== 'verifying' && (await history.isVisible())) await history.dispatchEvent('click');
        await look(`${name}-open`);
      }
      const { violations } = await new AxeBuilder({ page: card }).setLegacyMode().analyze();
      expect(violations.filter(({ impact }) => impact === 'critical' || impact === 'serious')).toEqual([]);
    }

    await showDesk(card, []);
    await pairScriptedHelper(app);
    await card.evaluate('dorvane.agent.listen()');
    await expect(card.getByRole('status')).toHaveText(/stop talking to send|توقف عن الكلام للإرسال/);
    await look('listening');

    await card.getByRole('button', { name: /Discard|تجاهل/ }).dispatchEvent('click');
    await showDesk(card, [runOf({ phase: 'done', result: 'It is done.' })]);
    const followUp = /^(Ask a follow-up|اسأل سؤالًا آخر)/;
    await card.getByRole('button', { name: followUp }).dispatchEvent('click');
    await expect(card.getByRole('status')).toHaveText(/^(Listening|جارٍ الاستماع)/);
    await expect(card.getByRole('textbox', { name: followUp })).toBeVisible();
    await look('listening-on');
  });
}

test('letters answer only while the card has been given the keyboard, and never send a blank draft', async ({
  launch,
  desktop,
  openEditor,
}) => {
  const { card } = await openCard(launch);
  const editor = await openEditor();
  await editor.focus();
  await showDesk(card, sampleDesks('en').send!);
  const draft = card.getByRole('textbox', { name: 'Message' });
  const send = card.getByRole('button', { name: 'Send Y' });

  await expect(card.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  await card.keyboard.press('y');
  await draft.click();
  await expect(send).toBeEnabled();
  await editor.focus();
  await expect(send).toHaveCount(0);
  await desktop.xdotool('type', 'yes');
  await expect.poll(editor.text).toBe('yes');

  await draft.click();
  await draft.fill(' ');
  await draft.blur();
  await expect(send).toBeDisabled();
  await card.keyboard.press('y');

  await draft.clear();
  await draft.pressSequentially('yes, any day');
  await draft.blur();
  await card.keyboard.press('Control+y');
  await card.keyboard.press('y');
  expect(await card.evaluate('answers')).toEqual([['card', true, 'yes, any day']]);
});

test('the real pointer peeks at the card and drags it, and from the lower half it grows upwards', async ({
  launch,
  desktop,
}) => {
  const { card } = await openCard(launch);
  await showDesk(card, [runOf({ status: 'Reading' })]);
  await expect.poll(() => desktop.windowBounds('notch')).toEqual({ x: 490, y: 8, width: 460, height: 76 });

  await expect(async () => {
    await desktop.xdotool('mousemove', 700, 44, 'sleep', 0.1, 'mousemove', 702, 46);
    await expect(card.locator('.receipt-shell')).toHaveAttribute('data-open', 'true', { timeout: 1000 });
  }).toPass();
  await expect(card.getByRole('textbox')).toHaveCount(0);

  await card.evaluate('addEventListener("pointerdown", () => (window.pressed = true), true)');
  await desktop.xdotool('mousedown', 1);
  await expect.poll(() => card.evaluate('window.pressed')).toBe(true);
  for (const [x, y] of [
    [600, 300],
    [402, 700],
  ] as const) {
    await desktop.xdotool('mousemove', x, y);
    await expect.poll(() => desktop.windowBounds('notch')).toMatchObject({ x: x - GRABBED_AT });
  }
  await desktop.xdotool('mouseup', 1);
  await expect(card.locator('.receipt-root')).toHaveAttribute('data-side', 'bottom');
  const dropped = (await desktop.windowBounds('notch'))!;
  expect(dropped.x).toBe(402 - GRABBED_AT);

  await showDesk(card, sampleDesks('en').send!);
  await expect.poll(async () => (await desktop.windowBounds('notch'))!.height).toBeGreaterThan(300);
  const grown = (await desktop.windowBounds('notch'))!;
  expect(grown.y + grown.height).toBe(dropped.y + dropped.height);
});

test('a result makes way once it was read, shows again under the pointer, and leaves the other clocks going', async ({
  launch,
}) => {
  const { card } = await openCard(launch);
  await card.clock.install();
  await card.clock.pauseAt(Date.now() + 1000);
  const startedAt = await card.evaluate<number>('Date.now()');
  const shell = card.locator('.receipt-shell');
  const finished = runOf({ id: 'finished', phase: 'done', task: 'Tidy the shelf', result: 'It is tidy.' });
  const aside = () => shell.getAttribute('data-resting');

  await showDesk(card, [finished, runOf({ id: 'second', task: 'Read on', startedAt })]);
  await card.getByTitle('1 other task running').dispatchEvent('click');
  await card.clock.runFor(30_000);
  await expect(card.locator('time').filter({ hasText: '30s' })).toBeVisible();
  expect(await aside()).toBe('false');

  await card.getByRole('button', { name: 'Hide the details' }).dispatchEvent('click');
  await showDesk(card, [{ ...finished, id: 'alone' }]);
  await card.clock.runFor(5000);
  expect(await aside()).toBe('false');
  await card.clock.runFor(10_000);
  await expect(shell).toHaveAttribute('data-resting', 'dot');
  await card.screenshot({ path: 'screenshots/card/done-aside.en.png', omitBackground: true });
  await shell.hover();
  await expect(card.getByRole('status')).toHaveText('Tidy the shelf');
});

test('a spoken reply can be paused and hushed, and the wake word is told while it sounds', async ({
  launch,
}) => {
  const { card } = await openCard(launch);
  const speakingNow = () => card.evaluate('dorvane.wake.status().then((status) => status.speakingNow)');
  await showDesk(card, sampleDesks('en').done!);
  await card.evaluate(`pushAudio('${Buffer.from(pcmToWav(silence(25))).toString('base64')}')`);
  await expect.poll(speakingNow).toBe(true);

  await card.getByRole('button', { name: 'Pause the voice' }).dispatchEvent('click');
  await expect.poll(speakingNow).toBe(false);
  await card.getByRole('button', { name: 'Carry on' }).dispatchEvent('click');
  await expect.poll(speakingNow).toBe(true);
  await card.getByRole('button', { name: 'Stop talking' }).dispatchEvent('click');
  await expect(card.getByRole('group', { name: 'Voice controls' })).toHaveCount(0);
  await expect.poll(speakingNow).toBe(false);
});
