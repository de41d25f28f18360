// The Voice shortcuts page in the real program, and a shortcut from its editor to being spoken.
import type { Page } from '@playwright/test';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { spoken, writeWav } from '../../support/e2e/sound.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';

const SIGNED_IN = { signedIn: true, settings: { ...SETTLED_IN, transcription: 'cloud' } } as const;

async function shortcutsPage(app: RunningApp): Promise<Page> {
  const page = await app.page('main-window');
  await showRoute(page, 'voice-shortcuts');
  return page;
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a shortcut made in the editor runs when it is spoken, after a restart', async ({
  launch,
  desktop,
  provider,
  openEditor,
}) => {
  const first = await launch(SIGNED_IN);
  const page = await shortcutsPage(first);
  await page.getByLabel('Phrase to say').fill('find the ticket {text}');
  await button(page, 'Open link').click();
  await button(page, 'Add command').click();
  await expect(page.getByRole('alert')).toHaveText('Step 1: the link has to start with https://');
  await page.getByLabel('Open link').fill('https://tickets.test/?q={text}');
  await expect(page.getByRole('alert')).toHaveCount(0);
  await button(page, 'Add command').click();
  await expect(page.getByText('tickets.test/?q={text}')).toBeVisible();
  await first.quit();

  provider.speech.always('Find the ticket printer jam');
  const microphone = writeWav(
    test.info().outputPath('microphone.wav'),
    spoken('find the ticket printer jam'),
  );
  const speaker = await Speaker.at(await launch({ ...SIGNED_IN, microphone }), desktop);
  const editor = await openEditor();
  await editor.focus();
  await speaker.dictate(2);
  await expect.poll(() => desktop.opened()).toEqual(['https://tickets.test/?q=printer%20jam']);
  expect(await editor.text()).toBe('');
});

test('steps are recorded, dragged, edited and tried', async ({ launch }) => {
  const page = await shortcutsPage(await launch(SIGNED_IN));
  await page.getByLabel('Phrase to say').fill('tidy up');
  await page.keyboard.press('Enter');
  await button(page, 'Press keys').click();
  await button(page, 'Click, then press the keys').click();
  await page.keyboard.press('Meta+K');
  const rows = page.locator('main ol > li');
  await button(page, 'Wait').dragTo(rows.first(), { targetPosition: { x: 200, y: 5 } });
  await expect(rows).toContainText(['Wait', 'SuperK']);
  const { height } = (await rows.last().boundingBox())!;
  await button(page, 'Drag to reorder')
    .first()
    .dragTo(rows.last(), { targetPosition: { x: 200, y: height - 5 } });
  await button(page, 'Add command').click();
  await expect(page.getByRole('listitem').filter({ hasText: '“tidy up”' })).toContainText(
    'Super+KWait 500 ms',
  );

  // Without the Windows helper the Windows key cannot be pressed, and the row says so.
  await button(page, 'Try it').click();
  await expect(page.getByText('It did not run: the keys for that could not be pressed.')).toBeVisible();
  await page.getByRole('switch', { name: 'Turn this off' }).click();
  await expect(page.getByRole('switch', { name: 'Turn this on' })).toBeVisible();
  await button(page, 'Edit').click();
  await expect(rows).toHaveCount(2);
  await button(page, 'Cancel').click();
  await button(page, 'Delete').click();
  await expect(page.getByText('No voice commands.')).toBeVisible();
});

test('a routine keeps its apps and its schedule', async ({ launch }) => {
  const page = await shortcutsPage(await launch(SIGNED_IN));
  await page.getByRole('tab', { name: 'Agent routines' }).click();
  await expect(button(page, 'Add routine')).toBeDisabled();
  await button(page, 'Plan my day').click();
  await page.getByLabel('Also run it on a schedule').selectOption('weekly');
  for (const day of ['Tue', 'Thu', 'Fri']) await button(page, day).click();
  const time = page.getByRole('group', { name: 'Time', exact: true });
  await time.getByLabel('Hour').selectOption('7');
  await time.getByLabel('Minute').selectOption('30');
  await button(page, 'Add routine').click();
  await expect(page.getByRole('listitem').filter({ hasText: '“plan my day”' })).toContainText(
    'Google CalendarGmailMon, Wed at 7:30 AM',
  );
});
