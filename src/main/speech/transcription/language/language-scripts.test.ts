import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { SettingsPatch } from '../../../../shared/settings/settings.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { looksLikeWrongScript } from '../allowed-scripts.ts';
import { applyLanguageScripts } from './language-scripts.ts';

useFakeHost();

const GREETINGS = {
  ar: 'السلام عليكم يا جماعة',
  zh: '大家早上好我们现在开会',
  hi: 'नमस्ते सब लोग कैसे हैं',
};

/** The languages whose greeting may stand in a transcript. */
function allowedAfter(patch: SettingsPatch): string[] {
  setSettings(patch);
  applyLanguageScripts();
  const allowed = Object.entries(GREETINGS).filter(([, greeting]) => !looksLikeWrongScript(greeting));
  return allowed.map(([language]) => language);
}

test('the guard allows the enabled languages, or the pinned one alone', () => {
  expect(allowedAfter({ language: { languages: ['ar', 'zh'] } })).toEqual(['ar', 'zh']);
  expect(allowedAfter({ languagePin: { code: 'hi', scope: 'once' } })).toEqual(['hi']);
});
