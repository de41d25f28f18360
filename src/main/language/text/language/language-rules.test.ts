import { expect, it } from 'vitest';
import type { LanguageCode } from '../../../../shared/language/languages.ts';
import { languageRules, languagesInPlay } from './language-rules.ts';

it.each<[string, LanguageCode[], LanguageCode[]]>([
  ['هنعمل الاجتماع بكرة meeting', ['ar', 'fr', 'en'], ['fr', 'ar']],
  ['only English here', ['ar', 'en'], ['en']],
  ['صباح الخير', ['en'], ['ar']],
  ['привет всем', ['de'], ['de']],
  ['123', [], ['en']],
])('finds the languages of "%s"', (text, languages, expected) => {
  expect(languagesInPlay(text, { languages })).toEqual(expected);
});

it('writes no rules for English alone, and each language’s own for the rest', () => {
  expect([languageRules([]), languageRules(['en']), languageRules(['xx'])]).toEqual(['', '', '']);
  expect(languageRules(['en', 'ar'])).toMatch(
    /^This dictation mixes English and Arabic,.*\n\nEnglish:\n[^]*\n\nArabic:\n.*\. ، ؟[^]*no letter case/,
  );
  expect(languageRules(['ja'])).toMatch(/^This dictation is in Japanese\.[^]*without spaces between words/);
});
