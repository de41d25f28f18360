// The real hook, real keys and another program's field.
import path from 'node:path';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, test } from '../../support/e2e/test.ts';

const DELIVERING_PROGRAM = path.join(import.meta.dirname, 'fixtures/delivering-program.ts');
const CTRL_HELD = '[ctrlhold] Ctrl held on its own';
const HOTKEY_PRESSED = '[dictation] hotkey — starting';

const timesLogged = (app: RunningApp, line: string) => app.output.split(line).length - 1;
const logged = (app: RunningApp, line: string) => expect.poll(() => app.output).toContain(line);

async function doorOf(app: RunningApp): Promise<(route: string, body?: string) => Promise<unknown>> {
  const origin = await until('the door', () => /^door (\S+)$/m.exec(app.output)?.[1]);
  return async (route, body) => (await fetch(origin + route, { method: 'POST', body })).json();
}

// Signed out, so that a key is reported but no dictation gets under way.
test('hears the hotkey and held keys but no Ctrl+C, and follows a changed binding', async ({
  launch,
  desktop,
  openEditor,
}) => {
  const app = await launch();
  const page = await app.page();
  await app.hearsKeys();
  await openEditor();

  // Held for longer than a hold takes. Events arrive in order, so the hotkey shows that these have been heard.
  await desktop.xdotool(
    'keydown',
    'ctrl+c',
    'sleep',
    1.2,
    'keyup',
    'c',
    'keyup',
    'ctrl',
    'key',
    'ctrl+space',
  );
  await logged(app, HOTKEY_PRESSED);
  expect(app.output).not.toMatch(/Ctrl held on its own|"c" held/);

  for (const [key, line] of [
    ['Control_R', CTRL_HELD],
    ['c', '[longpress] "c" held — dictating'],
  ] as const) {
    await desktop.xdotool('keydown', key);
    await logged(app, line);
    await desktop.xdotool('keyup', key);
  }

  // Each key above loads the page again, which asks to sign in.
  await expect(async () => {
    await page.evaluate('void (window.captured = dorvane.shortcuts.capture())');
    await page.evaluate('dorvane.settings.get()');
    await desktop.xdotool('key', 'ctrl+alt+j');
    expect(await page.evaluate('window.captured')).toBe('ctrl+alt+j');
  }).toPass();
  await page.evaluate('dorvane.settings.set({ hotkey: "ctrl+alt+j" })');
  await desktop.xdotool('key', 'ctrl+space', 'ctrl+alt+j', 'ctrl+alt+j', 'shift+space');
  await logged(app, 'saw space ctrl=false');
  expect(timesLogged(app, HOTKEY_PRESSED)).toBe(3);
});

test('pastes English and Arabic into another program, and gives the clipboard back', async ({
  launch,
  desktop,
  openEditor,
}) => {
  const app = await launch({
    main: DELIVERING_PROGRAM,
    args: ['--background'],
    settings: { clipboardRestore: true },
  });
  const ask = await doorOf(app);
  const editor = await openEditor();
  await desktop.copy('what I had copied');

  expect(await ask('/deliver', 'Hello there.\n')).toMatchObject({
    ok: true,
    method: 'nut-js (ctrl/cmd+v) + Enter',
    clipboardRestored: true,
  });
  await expect.poll(() => editor.text()).toBe('Hello there.\n');
  await expect.poll(() => desktop.clipboardText()).toBe('what I had copied');
  await ask('/deliver', 'أهلاً بك، ٣ مرات');
  await expect.poll(() => editor.text()).toBe('Hello there.\nأهلاً بك، ٣ مرات');
  await expect.poll(() => desktop.clipboardText()).toBe('what I had copied');

  await editor.page.locator('textarea').selectText();
  expect(await ask('/selection')).toBe(await editor.text());
  expect(await desktop.clipboardText()).toBe('what I had copied');

  // A browser's own copy can be given back too.
  await desktop.xdotool('key', 'ctrl+c');
  await expect.poll(() => desktop.clipboardText()).toContain('Hello');
  expect(await ask('/deliver', 'Replaced')).toMatchObject({ clipboardRestored: true });

  await logged(app, "it is this app's own injection echoing back");
  expect(app.output).not.toContain(CTRL_HELD);
});

test('types into a field of its own, but not into a password field', async ({ launch, desktop }) => {
  const app = await launch({ main: DELIVERING_PROGRAM });
  const [ask, page] = await Promise.all([doorOf(app), app.page()]);
  await page.evaluate(() => {
    document.body.insertAdjacentHTML(
      'afterbegin',
      '<textarea id="own"></textarea><input id="secret" type="password">',
    );
  });
  await desktop.xdotool(
    'windowactivate',
    '--sync',
    await until('the window', () => desktop.windowId('main-window')),
  );

  await page.locator('#own').focus();
  // On a busy machine the page can be too slow for the probe, and the text then goes to the clipboard.
  await expect
    .poll(() => ask('/deliver', 'مرحبا\n'))
    .toMatchObject({ method: 'Dorvane field (insertText) + Enter' });
  await expect(page.locator('#own')).toHaveValue('مرحبا\n');

  // The page knows where the caret stands, whatever was clicked.
  for (const [before, after] of [
    ['Dirty Dore thing', ''],
    ['', 'Dirty Dore thing'],
    ['(', ')'],
  ] as const) {
    await page.locator('#own').fill(before + after);
    await page
      .locator('#own')
      .evaluate((field: HTMLTextAreaElement, at) => field.setSelectionRange(at, at), before.length);
    await ask('/deliver', 'Door thing');
    const space = /\w$/.test(before) ? ' ' : '';
    await expect(page.locator('#own')).toHaveValue(`${before}${space}Door thing${after}`);
  }

  await page.locator('#secret').focus();
  expect(await ask('/deliver', 'hunter2')).toMatchObject({
    clipboardOnly: true,
    reason: 'dorvane-has-focus',
  });
  await expect(page.locator('#secret')).toHaveValue('');
});

test('the shortcut sheet shows the keys as they are set', async ({ launch }) => {
  const page = await (
    await launch({
      signedIn: true,
      settings: { ...SETTLED_IN, hotkey: 'meta+f9', hotkeyMode: 'hold', agentOffWithoutHelper: true },
    })
  ).page();
  await showRoute(page, 'settings/keys');
  await page.getByRole('button', { name: 'Show all', expanded: false }).click();
  await expect(page.getByRole('region', { name: 'Dictate' })).toContainText('HoldSuperF9Push-to-talk');
  await expect(page.getByRole('region', { name: 'Agent' })).toContainText(
    'Once your browser is connected: Hold X',
  );
  await expect(page.getByRole('region', { name: 'Tools' })).not.toContainText('Right-click');
});

test('the Space of a shortcut neither presses a button of the page in front nor scrolls it', async ({
  launch,
  desktop,
}) => {
  const app = await launch({ signedIn: true, settings: SETTLED_IN });
  await app.hearsKeys();
  const page = await app.page();
  await showRoute(page, 'settings/keys');
  await page.addStyleTag({ content: 'body { min-block-size: 3000px }' });
  const offset = () => page.evaluate(() => scrollY);

  // The others come up first, and Space goes on repeating.
  const hold = ['keydown', 'ctrl+alt+space', 'sleep', 0.4, 'keyup', 'ctrl', 'keyup', 'alt', 'sleep', 0.5];
  await page.evaluate(() => (document.activeElement as HTMLElement | null)?.blur());
  await desktop.xdotool(...hold, 'keyup', 'space');
  expect(await offset()).toBe(0);

  const toggle = page.getByRole('switch').first();
  const before = await toggle.getAttribute('aria-checked');
  await toggle.focus();
  await desktop.xdotool('key', 'ctrl+alt+space');
  expect(await toggle.getAttribute('aria-checked')).toBe(before);

  await desktop.xdotool('key', 'space');
  await expect(toggle).not.toHaveAttribute('aria-checked', before!);
  await page.evaluate(() => (document.activeElement as HTMLElement | null)?.blur());
  await desktop.xdotool('key', 'space');
  await expect.poll(offset).toBeGreaterThan(0);
});
