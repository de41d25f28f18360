import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { SettingsPatch } from '../../../shared/settings/settings.ts';
import { asRecord } from '../../../shared/basics/records.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { registerSettingsHandlers } from './handlers.ts';

const host = useFakeHost();

beforeEach(registerSettingsHandlers);

it.each<[SettingsPatch, string[]]>([
  [{}, []],
  [{ pillPlacement: 'fixed', barTheme: undefined }, ['barAtRest', 'barAppearance']],
  [{ barPosition: undefined }, []],
  [{ meet: { calendarMeetings: true } }, ['calendarMeetings', 'meetingWatcher']],
  [{ meet: { joinAuto: false } }, ['meetingWatcher']],
  [{ meet: { keepAudio: true } }, []],
])('carries %j to %j, after the hotkeys', async (patch, expected) => {
  const ran: string[] = [];
  for (const name of [
    'meetingWatcher',
    'calendarMeetings',
    'barAppearance',
    'barAtRest',
    'hotkeys',
  ] as const) {
    onTestFinished(settingsEffects.fill(name, () => void ran.push(name)));
  }
  await host().openPage().settings.set(patch);
  expect(ran).toEqual(['hotkeys', ...expected]);
});

it('answers with the stored settings although one part failed to take them', async () => {
  const applyScripts = vi.fn();
  onTestFinished(settingsEffects.fill('languageScripts', applyScripts));
  onTestFinished(
    settingsEffects.fill('hotkeys', () => {
      throw new Error('no');
    }),
  );
  expect(await host().openPage().settings.set({ barScale: 1.25 })).toMatchObject({ barScale: 1.25 });
  expect(applyScripts).toHaveBeenCalledOnce();
});

it('counts corrections of known languages, and keeps the rest of the language setting', async () => {
  const { settings } = host().openPage();
  const { language } = await settings.set({ language: { mode: 'auto', languages: ['en', 'fr'] } });
  for (const code of ['AR ', 'ar', 'xx', '__proto__']) await settings.noteLanguageCorrection(code);
  expect(getSettings().language).toEqual({ ...language, corrections: { ar: 2 } });
});

it('reports the platform, and says when the desktop would not open something', async () => {
  const { platform } = host().openPage();
  expect(await platform.capabilities()).toMatchObject({
    os: 'linux',
    store: false,
    data: { data: host().app.paths.userData },
  });
  expect(await platform.openMicSettings()).toBe(false);
  vi.spyOn(host().shell, 'openPath').mockRejectedValue(new Error('no file manager'));
  expect(await platform.openData()).toBe(false);

  host().app.os = 'win32';
  expect(await platform.openMicSettings()).toBe(true);
  expect(host().shell.openedUrls).toEqual(['ms-settings:privacy-microphone']);
});

it('refuses a whole change that holds a wrong-typed value, and names it', async () => {
  const { settings } = host().openPage();
  const before = await settings.get();
  const patch = asRecord({
    barScale: 1.25,
    hotkey: 7,
    updateFeed: null,
    tour: 'done',
    language: { languages: 'en' },
  });
  await expect(settings.set(patch)).rejects.toThrow('hotkey, updateFeed, tour, language.languages.');
  expect(await settings.get()).toEqual(before);
});
