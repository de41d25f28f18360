import { expect, it } from 'vitest';
import { dominantLanguage, languageRuns } from './language-runs.ts';
import { speechPieces } from './speech-pieces.ts';
import { needsSpokenForm, spokenForm } from './spoken-form.ts';

it.each([
  ['', 'en', []],
  ['123', 'en', ['en:123']],
  ['Hello مرحبا', 'en', ['en:Hello', 'ar:مرحبا']],
  ['Hello مرحبا', 'fa', ['en:Hello', 'fa:مرحبا']],
  ['Say (مرحبا) now', 'en', ['en:Say', 'ar:(مرحبا)', 'en:now']],
  ['Say «مرحبا» now', 'en', ['en:Say', 'ar:«مرحبا', 'en:» now']],
  ['hola привет', 'es', ['es:hola', 'ru:привет']],
  ['one λόγος two', 'en', ['en:one λόγος two']],
  ['你好 こんにちは 😀', 'en', ['zh:你好', 'ja:こんにちは 😀']],
])('cuts "%s", for a speaker of "%s", into runs', (text, primary, runs) => {
  expect(languageRuns(text, primary).map((run) => `${run.language}:${run.text}`)).toEqual(runs);
});

it('takes the language with the most letters, or the first of equals', () => {
  expect([
    dominantLanguage('ok مرحبا بكم'),
    dominantLanguage('abc دفع'),
    dominantLanguage('12', 'ar'),
  ]).toEqual(['ar', 'en', 'ar']);
});

it('cuts pieces at the ends of sentences alone', () => {
  const sixty = `${'word '.repeat(11)}end.`;
  expect(speechPieces(`${sixty} ${sixty} ${sixty}`).map(({ length }) => length)).toEqual([119, 59]);
  expect(speechPieces(`${sixty} ${sixty}`, 140, { isFirstAlone: true })).toHaveLength(2);
  expect(speechPieces('It grew by 2.5 million. Up .5 at a.com! “Did it?” she said.', 1)).toEqual([
    'It grew by 2.5 million.',
    'Up .5 at a.com!',
    '“Did it?”',
    'she said.',
  ]);
  expect(speechPieces('كيف حالك؟ بخير.', 1)).toEqual(['كيف حالك؟', 'بخير.']);
  expect(speechPieces('Dr. Ali is in. वह आया। वह गया।', 1)).toEqual(['Dr. Ali is in.', 'वह आया।', 'वह गया।']);
  expect(
    [speechPieces('?!'), speechPieces('  '), speechPieces('x'.repeat(300))].map((pieces) => pieces.length),
  ).toEqual([1, 0, 1]);
});

it.each([
  ['**Bold** start and [a link](https://a.com/b_(c)).', 'Bold start and a link.'],
  ['![A cat](cat.png) ~~old~~ `code` [ref][1]', 'A cat old code ref'],
  ['# Title\n> quoted\n- item\n---\n```js\nx\n```', 'Title quoted item x'],
  ['| Name | Age |\n|---|---|\n| Ann | 5 |', 'Name, Age, Ann, 5'],
  ['my_file_name, 2*3*4 and _this_', 'my file name, 2 3 4 and this'],
  ['See https://www.a.com/page?q=1.', 'See a.com.'],
  ['3×4 at 1920x1080, 0x1F', '3 by 4 at 1920 by 1080, 0x1F'],
  ['salt&amp;pepper 5 % 20°', 'salt and pepper 5 percent 20 degrees'],
  ['🎉 — *', ''],
])('speaks "%s" as "%s"', (written, said) => {
  expect(spokenForm(written)).toBe(said);
});

it('needs no spoken form for doubled spaces', () => {
  expect([needsSpokenForm('a  b ', 'a b'), needsSpokenForm('a *b*', 'a b')]).toEqual([false, true]);
});
