import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { plainModelFailure } from '../../model/failures.ts';
import { closingWords } from './closing-words.ts';

useFakeHost();

test.each([
  ...['stalled', 'serverOutdated'].map((flag) => plainModelFailure({ [flag]: true })),
  ...['the internet connection dropped', 'could not be reached', 'refused this', ''].map((error) =>
    plainModelFailure({ error }),
  ),
  "No language model is set. Set DORVANE_LLM_URL, DORVANE_LLM_KEY and DORVANE_LLM_MODEL in server.env in Dorvane's data folder.",
])('"%s" is put in the language of the interface', (sentence) => {
  expect(closingWords(sentence)).toBe(sentence);
  setSettings({ uiLanguage: 'ar' });
  expect(closingWords(sentence)).toMatch(ARABIC_CHARACTER);
});
