import { expect, test } from 'vitest';
import { aroundOtherWay, heldLeftToRight, heldRightToLeft, runsRtl } from './mixed-text.ts';

test.each([
  ['أحب C++، و .NET كثيراً.', ['أحب ', 'C++', '، و ', '.NET', ' كثيراً.']],
  ['نستخدم (C++ و C#) هنا', ['نستخدم (', 'C++', ' و ', 'C#', ') هنا']],
  ['كتب: "Please fill a few bottles." ثم', ['كتب: "', 'Please fill a few bottles.', '" ثم']],
  ['رقم +20 100 123 4567، بسعر 20 €', ['رقم ', '+20 100 123 4567', '، بسعر 20 €']],
  ['تستردون £2.50 عن كل واحدة', ['تستردون ', '£2.50', ' عن كل واحدة']],
  ['دورة S7-1200، 2022', ['دورة ', 'S7-1200', '، 2022']],
  ['العداد رقم 88 2041 وإرسال', ['العداد رقم ', '88 2041', ' وإرسال']],
  ['هاتف Nokia، +962 79 555 0123', ['هاتف ', 'Nokia', '، ', '+962 79 555 0123', '']],
  ['عمّان · +962 79 555 0123 · a@b.test', ['عمّان · ', '+962 79 555 0123', ' · ', 'a@b.test', '']],
])('keeps together what runs from left to right in "%s"', (text, pieces) =>
  expect(aroundOtherWay(text, true)).toEqual(pieces),
);

test('keeps Arabic words together in English, with their number', () => {
  expect(aroundOtherWay('Call Abu Karim (أبو كريم), شارع 12, Amman.', false)).toEqual([
    'Call Abu Karim (',
    'أبو كريم',
    '), ',
    'شارع 12',
    ', Amman.',
  ]);
});

test('leaves each half of a line in two languages its full stop', () => {
  expect(aroundOtherWay('Ich komme. / سأحضر.', false)).toEqual(['Ich komme. / ', 'سأحضر.', '']);
  expect(aroundOtherWay('سأحضر. / Ich komme.', true)).toEqual(['سأحضر. / ', 'Ich komme.', '']);
});

test('gives each paragraph its direction, and the one around it to a mere number', () => {
  const texts = [
    'Please fill a few bottles.',
    '12.30',
    'العمل مع Microsoft Visual Studio Code',
    'C++',
    'Excel، Word',
  ];
  expect(texts.map((text) => runsRtl(text, true))).toEqual([false, true, true, false, true]);
  expect(runsRtl('He said مرحبا to all of them', false)).toBe(false);
  const halves = ['Ich komme. / سأحضر.', 'Raum / الغرفة: 104', 'سأحضر. / Ich komme.', 'WhatsApp هو تطبيق'];
  expect(halves.map((text) => runsRtl(text, true))).toEqual([false, false, true, true]);
  expect(['C++', '.NET', 'Vienna'].map(heldLeftToRight)).toEqual(['C++\u200E', '\u200E.NET', 'Vienna']);
});

test('keeps a number behind foreign words, and such words from each other, by marks too', () => {
  const held = (text: string) => heldRightToLeft(aroundOtherWay(text, true)).join('');
  expect(held('دورة Excel، 2022')).toBe('دورة Excel\u200F، 2022');
  expect(held('في Berlin، Wien وغيرهما')).toBe('في Berlin\u200F، Wien وغيرهما');
});
