import { expect, test } from 'vitest';
import { hasArabic, normalizeArabic, normalizeForMatch } from './arabic.ts';
import { aroundOtherDirection, aroundPaths, ownDirection, wordsDirection } from './direction.ts';
import { firstName } from './person-name.ts';
import { directionOf, greetingLine, physicalSide, templateParts } from './interface-text.ts';
import { modeLabel } from './labels.ts';
import { detectionIsAllowed, resolveChoice, transcribeLanguage, type LanguageSetting } from './languages.ts';
import { afterDictation, cleanPin, withPin } from './pin.ts';
import { decodedInTheWrongScript, dominantScript, looksLikeForeignScript } from './scripts.ts';

test.for<[LanguageSetting | undefined, string, string[]]>([
  [undefined, 'auto', ['en']],
  [{ languages: [], primary: 'ar' }, 'auto', ['en']],
  [{ mode: 'pinned', languages: ['ar', 'ar', 'xx', 'en', 'fr', 'de'] }, 'auto', ['ar', 'en', 'fr']],
  [{ mode: 'pinned', primary: 'ar', secondary: 'ar' }, 'pinned', ['ar']],
])('the choice in %j', ([setting, mode, languages]) => {
  expect(resolveChoice(setting)).toEqual({ mode, languages });
});

test('a pin tells the recogniser its language and accepts any detection; a malformed one does nothing', () => {
  const language = { languages: ['en'], translateMode: true };
  const choiceWith = (languagePin: unknown) => resolveChoice(withPin({ language, languagePin }).language);
  expect([{ code: 'ar' }, { code: 'xx' }, 'ar'].map(choiceWith).map(transcribeLanguage)).toEqual([
    'ar',
    '',
    '',
  ]);
  expect(
    [' English ', 'Arabic', ''].map((detected) => detectionIsAllowed(detected, choiceWith(null))),
  ).toEqual([true, false, true]);
  expect(detectionIsAllowed('Welsh', choiceWith({ code: 'ar' }))).toBe(true);
  expect(['once', 'forever'].map((scope) => afterDictation(cleanPin({ code: 'ar', scope })))).toEqual([
    null,
    { code: 'ar', scope: 'sticky' },
  ]);
});

test('the mode in words', () => {
  expect(modeLabel({ languages: ['en', 'ar'] }, null)).toBe('Auto: English + Arabic');
  expect(modeLabel({}, { code: 'ar', scope: 'once' }, 'ar')).toBe('العربي بس (الإملاء الجاي بس)');
});

test('scripts are judged by letters, and only from eight of them', () => {
  expect([
    decodedInTheWrongScript('ahlan wa sahlan', 'ar'),
    decodedInTheWrongScript('ahlan wa 12345', 'ar'),
    decodedInTheWrongScript('مرحبا بالعالم', 'es'),
  ]).toEqual([true, false, false]);
  expect(['abcd سلام', 'abcd مرحبا'].map((text) => looksLikeForeignScript(text, ['Latin']))).toEqual([
    false,
    true,
  ]);
  expect(['سلام abcd', 'abcd سلام', '123'].map(dominantScript)).toEqual(['Arabic', 'Latin', undefined]);
});

test.for([
  ['أَهْلاً', 'اهلا'],
  ['\u0627\u0653 \u0622', 'ا ا'],
  ['مـــدرسة مستشفى مؤمن سائل ماء', 'مدرسه مستشفي مومن سايل ماء'],
  ['٣٤ ۳۴ ٩0', '34 34 90'],
  ['\uFEFFOpen\u00A0 كروم،؟ ', 'open كروم,?'],
] as const)('%s folds to %s', ([text, folded]) => {
  expect(normalizeArabic(text)).toBe(folded);
});

test('the matching key drops punctuation, and only letters make a text Arabic', () => {
  expect(normalizeForMatch('Hi, إزيك؟ $5')).toBe('hi ازيك 5');
  expect(['۳۴؟', 'ـ'].map(hasArabic)).toEqual([false, true]);
});

test.each([
  ['Mary Ann Jones', 'Mary'],
  [' Omar', 'Omar'],
  ['Dr. Sara Ahmed', 'Dr. Sara'],
  ['Abd El Rahman Sayed', 'Abd El Rahman'],
  ['أبو حسن', 'أبو حسن'],
  ['عبد الله محمد حسين', 'عبد الله'],
  ['ام كلثوم', 'ام كلثوم'],
  ['منى عبد الله', 'منى'],
  ['أمل أبو زيد', 'أمل'],
  ['أبو', 'أبو'],
  ['', ''],
])('%j is called %j', (name, first) => {
  expect(firstName(name)).toBe(first);
});

test('interface texts follow the direction of the language', () => {
  expect(templateParts('{key} and {other}!')).toEqual([
    { slot: 'key' },
    { text: ' and ' },
    { slot: 'other' },
    { text: '!' },
  ]);
  expect(['ar-EG', 'UR', 'en', undefined].map((code) => physicalSide('start', directionOf(code)))).toEqual([
    'right',
    'right',
    'left',
    'left',
  ]);
  expect([greetingLine('Hello', 'Mona', 'ltr'), greetingLine('أهلا', 'منى', 'rtl')]).toEqual([
    'Hello, Mona.',
    'أهلا يا منى',
  ]);
});

test.each([
  ['Chrome لا يعمل على جهازي', 'rtl', '\u200fChrome لا يعمل على جهازي'],
  ['أحمد will send the whole report tomorrow', 'ltr', '\u200eأحمد will send the whole report tomorrow'],
  ['افتح Chrome', 'rtl', undefined],
  ['حفظت الملف في C:\\Users\\Mona\\Documents\\Reports\\summary.docx', 'rtl', undefined],
  ['Excel 2024:\n\nWord لا يفتح الملف', 'auto', 'Excel 2024:\n\n\u200fWord لا يفتح الملف'],
])('%j runs in the direction of most of its words', (text, direction, marked = text) => {
  expect([wordsDirection(text), ownDirection(text)]).toEqual([direction, marked]);
});

test.each<[text: string, pieces: string[]]>([
  ['لخّص الملف C:\\Docs\\a b.docx ثم أرسله', ['لخّص الملف ', 'C:\\Docs\\a b.docx', ' ثم أرسله']],
  ['ملفات (PDF) وWord.', ['ملفات (', 'PDF', ') و', 'Word', '.']],
  [
    'احذف «نشرة.txt» من ~/Documents/طقس.txt الآن',
    ['احذف «نشرة.', 'txt', '» من ', '~/Documents/طقس.txt', ' الآن'],
  ],
  ['أرسل Find 3 (or 4) venues إلى 14 شخصًا', ['أرسل ', 'Find 3 (or 4) venues', ' إلى 14 شخصًا']],
  [
    'Please rename the first folder to كلٌّ منا, and the other',
    ['Please rename the first folder to ', 'كلٌّ منا', ', and the other'],
  ],
  ['Nothing else here', ['Nothing else here']],
])('%j is cut around what runs against it', (text, pieces) => {
  expect(aroundOtherDirection(text, wordsDirection(text))).toEqual(pieces);
});

test('keeps a path whole among Arabic words', () => {
  expect(aroundPaths('أحذف ~/Documents/a.txt؟ 3/4')).toEqual(['أحذف ', '~/Documents/a.txt', '؟ 3/4']);
  expect(aroundPaths('في المجلد (~/Documents) نسخة')).toEqual(['في المجلد (', '~/Documents', ') نسخة']);
  expect(aroundPaths('Delete ~/a.txt?')).toEqual(['Delete ~/a.txt?']);
});
