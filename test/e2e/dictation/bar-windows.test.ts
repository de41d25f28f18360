// The bar, the language picker and the transcript clipboard on a desktop. Their pictures go to screenshots/.
import type { Page } from '@playwright/test';
import { upsertTranscript } from '../../../src/main/core/store/data/history.ts';
import { emptyMeetView, NOT_SAVED } from '../../../src/shared/meetings/view.ts';
import { HOUR_MS } from '../../../src/shared/basics/time.ts';
import { centreOf } from '../../../src/shared/geometry/rect.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import { barSkins } from '../../../src/ui/dictation/bar/skins.ts';
import { ScriptedBar } from '../../support/e2e/bar.ts';
import { until } from '../../support/e2e/processes.ts';
import { scriptBridge, takeOver } from '../../support/e2e/scripted-bridge.ts';
import { spoken, writeWav } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { transcript } from '../../support/dictation/transcripts.ts';

const THREE_LANGUAGES: SettingsPatch = { language: { languages: ['en', 'ar', 'fr'] } };

async function picture(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: `screenshots/${name}.png`, omitBackground: true, animations: 'disabled' });
}

function change(page: Page, patch: SettingsPatch): Promise<unknown> {
  return page.evaluate(`dorvane.settings.set(${JSON.stringify(patch)})`);
}

test('the news of a written meeting makes way once it was read, shows again under the pointer, and ends with a dictation', async ({
  launch,
}) => {
  const bar = await ScriptedBar.of(await launch({ signedIn: true }));
  const { page } = bar;
  const dismiss = `dorvane.meet.dismissWrap = async () => pushMeeting(${JSON.stringify(emptyMeetView())});`;
  await scriptBridge(page, takeOver('meet.onView', 'pushMeeting') + dismiss);
  await page.locator('[data-hovered]').waitFor();
  await page.clock.install();
  const meeting = { ...emptyMeetView(), phase: 'ready', meetingId: 'm', status: '2 tasks' };
  await page.evaluate(`pushMeeting(${JSON.stringify(meeting)})`);
  const open = page.getByRole('button', { name: 'Open' });
  await expect(open).toBeVisible();
  await page.clock.runFor(20_000);
  await expect(open).toBeHidden();
  await picture(page, 'bar-meeting-aside');
  await page.getByText('Meeting ended').hover();
  await expect(open).toBeVisible();
  await picture(page, 'bar-meeting-ready');
  await bar.tell('onStatus', { text: 'Writing it down', phase: 'working' });
  await bar.shows('working');
  await bar.tell('onStatus', { text: 'Typed 5 words', phase: 'done' });
  await page.clock.runFor(20_000);
  await bar.shows('idle');

  // What went wrong stays until it is closed.
  const failed = { ...emptyMeetView(), phase: 'ready', meetingId: 'm', status: NOT_SAVED };
  await page.evaluate(`pushMeeting(${JSON.stringify(failed)})`);
  await bar.tell('onStatus', { text: 'Writing it down', phase: 'working' });
  await bar.shows('working');
  await bar.tell('onStatus', { text: 'Typed 5 words', phase: 'done' });
  await page.clock.runFor(30_000);
  await expect(page.getByText('Not saved')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await bar.shows('idle');
});

test('every state of the bar fits its words', async ({ launch }) => {
  test.slow();
  const microphone = writeWav(
    test.info().outputPath('speech.wav'),
    spoken('all of us are here all year long'),
  );
  const app = await launch({
    microphone,
    loopMicrophone: true,
    settings: { ...THREE_LANGUAGES, barScale: 1.75 },
  });
  const bar = await ScriptedBar.of(app);
  const { page } = bar;
  // Results stay up until the next message, however slow the machine.
  await page.evaluate(`{
    const later = setTimeout;
    window.setTimeout = (action, ms) => later(action, ms > 1000 ? 600000 : ms);
  }`);
  async function look(name: string, text: string | RegExp): Promise<void> {
    await expect(page.getByRole('group')).toContainText(text);
    await picture(page, `bar-${name}`);
    const isCutOff = (element: Element) =>
      element.scrollWidth > element.clientWidth + 1 || element.scrollHeight > element.clientHeight + 2;
    for (const part of await page.locator('[data-state], [data-state] [dir]').all()) {
      expect.soft(await part.evaluate(isCutOff), name).toBe(false);
    }
  }

  await look('idle', '');
  await bar.startRecording();
  await bar.hear(1.2);
  await look('listening', /00:\d\d/);
  for (const { id, surface } of barSkins.toReversed()) {
    await change(page, { barTheme: id });
    await expect(page.locator(`[style*="--bar-graphite: ${surface}"]`)).toBeVisible();
    await picture(page, `bar-skin-${id}`);
  }
  await bar.tell('onHandsFreeWarning', '1 minute left — hands-free stops at 20 minutes');
  await look('listening-warning', '1 minute left');
  await bar.stopRecording();
  await look('working', 'Writing it down');
  await bar.tell('onStatus', { text: 'Transcribing that again as Arabic…', phase: 'working' });
  await look('working-message', 'Transcribing');
  await bar.tell('onLanguage', 'ar');
  await bar.tell('onFinal', 'all of us are here');
  await look('done', 'Typed 5 wordsENFR');
  await bar.tell('onInsertResult', { ok: true, method: 'held', offerPaste: true });
  await look('done-paste', 'No text box was selected');
  await bar.tell('onInsertResult', { ok: true, clipboardOnly: true });
  await look('done-clipboard', "it's on your clipboard");
  await bar.tell('onStatus', {
    text: 'No audio was captured — try speaking longer or check your microphone',
    phase: 'failed',
  });
  await look('error', 'No audio was captured');

  await page.getByRole('button', { name: 'Close' }).click();
  await change(page, { languagePin: { code: 'ar', scope: 'once' } });
  await look('idle-pin', 'ع');
  await page.evaluate('dorvane.incognito.set(true)');
  await page.locator('[data-incognito-badge]').waitFor();
  await look('idle-incognito', 'ع');
  await bar.startRecording();
  await bar.hear(1);
  await look('listening-badges', 'ع');
  await bar.stopRecording();
  await bar.tell('onInsertResult', { ok: true, method: 'held', offerPaste: true });
  await look('done-crowded', 'Paste');
  await change(page, { uiLanguage: 'ar' });
  await expect(page.getByRole('group')).toContainText('لصق');
  await bar.tell('onInsertResult', { ok: true, clipboardOnly: true });
  await look('done-clipboard.ar', 'النص في الحافظة');
  const workOn = { note: 'أحفظ الملاحظة', command: 'أغيّر النص المحدَّد', code: 'أكتب الشيفرة' };
  for (const purpose of ['note', 'command', 'code'] as const) {
    await bar.startRecording(purpose);
    await look(`listening-${purpose}.ar`, /00:\d\d/);
    await bar.hear(1);
    await bar.stopRecording();
    await look(`working-${purpose}.ar`, workOn[purpose]);
  }

  await bar.startRecording();
  for (const language of ['ar', 'en'] as const) {
    await change(page, { uiLanguage: language });
    await bar.tell('onNotice', 'Earlier words were not typed. See Home.');
    await look(`listening-news-${language}`, /00:\d\d/);
  }
});

test('a click starts a dictation without taking the focus, and a drag only moves the bar', async ({
  launch,
  desktop,
  openEditor,
}) => {
  const app = await launch({ args: ['--background'] });
  const bar = await ScriptedBar.of(app);
  const editor = await openEditor();
  const pointAt = (x: number, y: number) =>
    desktop.xdotool('mousemove', String(Math.round(x)), String(Math.round(y)));
  const before = await until('the bar', () => desktop.windowBounds('pill'));
  const { x, y } = centreOf(before);
  await pointAt(x, y);
  await expect.poll(() => app.log()).toContain('it takes the mouse');

  await desktop.xdotool('mousedown', '1');
  for (const step of [12, 24, 60]) {
    await pointAt(x - step, y - step);
    await expect
      .poll(() => desktop.windowBounds('pill'))
      .toMatchObject({ x: before.x - step, y: before.y - step });
  }
  await desktop.xdotool('mouseup', '1');
  await expect
    .poll(() => bar.page.evaluate('dorvane.settings.get()'))
    .toMatchObject({ barPosition: { x: before.x - 60, y: before.y - 60, edge: 'bottom' } });
  await bar.page.locator('[data-dragging="false"]').waitFor();
  expect(await bar.page.evaluate('microphones.length')).toBe(0);

  await desktop.xdotool('click', '1');
  await bar.shows('listening');
  expect(await editor.hasFocus()).toBe(true);
});

for (const uiLanguage of ['en', 'ar'] as const) {
  test(`the language picker pins a language from the keyboard in "${uiLanguage}"`, async ({
    launch,
    desktop,
  }) => {
    const app = await launch({
      signedIn: true,
      args: ['--background'],
      settings: { ...THREE_LANGUAGES, uiLanguage },
    });
    const pill = await app.page('pill');
    await app.hearsKeys();
    await desktop.xdotool('key', 'ctrl+alt+g');
    const picker = await app.page('language-panel');
    await expect(picker.getByRole('option')).toHaveCount(9);
    await expect(picker.getByRole('option').last()).toBeInViewport({ ratio: 1 });
    await expect(picker.getByRole('option').first()).toHaveAttribute('aria-selected', 'true');
    await picture(picker, `language-picker-open.${uiLanguage}`);

    await desktop.xdotool('key', 'Tab');
    await expect(picker.getByRole('switch')).toBeChecked();
    await desktop.xdotool('key', '3');
    await expect(pill.locator('[data-scope="once"]')).toHaveText('ع');
    await expect.poll(() => desktop.isShown('language-panel')).toBe(false);
  });
}

test('the clipboard finds a dictation and pastes it where the user was typing', async ({
  launch,
  desktop,
  openEditor,
}) => {
  const texts = [
    'Remember to water the garden.',
    'Yes.',
    'الاجتماع الساعة تسعة الصبح في المكتب الجديد.',
    'Thanks for the quick turnaround on this. I have read the draft twice, and apart from the second chart, which still shows the figures of last quarter, it is ready to go out to the whole team on Monday morning.',
    'We should buy three new computers for the office.',
    'Please call the bank before the end of the week.',
  ];
  const seed = () =>
    texts.forEach((text, index) => {
      const timestamp = new Date(Date.now() - (texts.length - 1 - index) ** 3 * 0.4 * HOUR_MS).toISOString();
      upsertTranscript(
        transcript(`t${index}`, { correctedText: text, wordCount: text.split(' ').length, timestamp }),
      );
    });
  const app = await launch({ signedIn: true, args: ['--background'], seed });
  await app.hearsKeys();
  const editor = await openEditor();
  await desktop.xdotool('key', 'ctrl+alt+shift+v');
  const clipboard = await app.page('clipboard');
  await expect(clipboard.getByRole('searchbox')).toBeFocused();
  await picture(clipboard, 'clipboard-list');

  await desktop.xdotool('type', 'COMPUTERS');
  const entries = clipboard.getByTitle('Paste this where you were typing');
  await expect(entries).toHaveCount(1);
  await entries.click();
  await expect.poll(() => editor.text()).toBe(texts[4]);
  expect(await desktop.isShown('clipboard')).toBe(false);

  await clipboard.evaluate(
    'dorvane.transcriptClipboard.paste = async () => ({ ok: true, clipboardOnly: true })',
  );
  await desktop.xdotool('key', 'ctrl+alt+shift+v');
  await expect(entries).toHaveCount(texts.length);
  await entries.first().click();
  await expect(clipboard.getByRole('alert')).toHaveText(
    'Could not paste it there — it is on your clipboard.',
  );
  await picture(clipboard, 'clipboard-notice');
});
