import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { SettingsPatch } from '../../../../shared/settings/settings.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { currentAllowedScripts } from '../allowed-scripts.ts';
import { applyLanguageScripts } from './language-scripts.ts';

useFakeHost();

function scriptsAfter(patch: SettingsPatch): string[] {
  setSettings(patch);
  applyLanguageScripts();
  return [...currentAllowedScripts()];
}

test('the guard allows the enabled languages, or the pinned one alone', () => {
  expect(scriptsAfter({ language: { languages: ['ar', 'zh'] } })).toEqual(['Latin', 'Arabic', 'Han']);
  expect(scriptsAfter({ languagePin: { code: 'hi', scope: 'once' } })).toEqual(['Latin', 'Devanagari']);
});
