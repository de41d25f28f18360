import { expect, test } from 'vitest';
import { stripForeignScripts } from './foreign-scripts.ts';
import { isAllHallucination, isStockCaption, stripHallucinations } from './hallucinations.ts';

test.each([
  'Thank you for watching.',
  'Sous-titrage Société Radio-Canada',
  'Sous-titres réalisés par la communauté d’Amara.org',
  'Untertitel der Amara.org-Community',
  'Subtitles by the Amara.org community',
  '[Music] (applause) [BLANK_AUDIO] ♪ la la ♪',
  "Please don't forget to subscribe to my channel!",
  'Subs by www.zeoranger.co.uk',
  'Spellings used in this recording: Dorvane, Quillet.',
  'ترجمة نانسي قنقر',
  'لا تنسوا الاشتراك في القناة',
  'شكرا لكم على المشاهدة',
  'موسيقى.',
])('nothing is left of %s', (text) => {
  expect(isAllHallucination(text)).toBe(true);
});

test.each([
  ['Please send the report by Friday. Thank you for watching.', 'Please send the report by Friday.'],
  ['Speaker 1: we start now', 'we start now'],
  ['Es geht los. Musik. Gut', 'Es geht los. Gut'],
  ['and then we go and then we go and then we go and then we go home', 'and then we go home'],
  ['no, no, no, no', 'no'],
  ['12/03/2024 2024', '12/03/2024'],
  ['in 2023 2023 2023', 'in 2023'],
])('%s is cut to %s', (text, left) => {
  expect(stripHallucinations(text).text).toBe(left);
});

test.each([
  'the music was loud',
  'Musik ist mein Leben',
  'موسيقى جميلة جدا',
  'Can you send me the report by Friday? Thanks.',
  'Got it. Thank you very much!',
  "I'll see you in the next video call.",
  'Subscribe to our channel for updates.',
  'Subscribe.',
  'أخويا اشترك في قناة رياضية جديدة.',
  'Subs by Anna are on the bench today.',
  'This one is full. See you in the next one.',
  'Never, never, never give up.',
  'Row the boat, row the boat, row the boat. Row the boat. And the river runs on. And the river runs on. And the river runs on.',
  'thanks for watching the children',
  'no, no',
  'the code is 5 5 5 5',
  'dial nine nine nine',
  'wait dot dot dot',
  'one\n\ntwo',
])('%j stays', (text) => {
  expect(stripHallucinations(text)).toEqual({ text, removed: [] });
});

test('a stock caption is the whole text', () => {
  expect(['you', 'Bye bye!', '...', 'شكرا لكم', '(soft music)'].every(isStockCaption)).toBe(true);
  expect(['thank you John', '', 'music please'].some(isStockCaption)).toBe(false);
});

test('only the alphabets that are not allowed are cut', () => {
  expect(stripForeignScripts('hello привет, мир world مرحبا', new Set(['Latin', 'Arabic']))).toEqual({
    text: 'hello world مرحبا',
    removed: ['привет, мир'],
  });
});
