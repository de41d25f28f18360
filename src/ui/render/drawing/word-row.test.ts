import { expect, test } from 'vitest';
import { splitWords } from '../../../shared/text/strings.ts';
import { foreignRuns } from './word-row.ts';

test.each([
  ['اشترينا iPhone 15 من Google Maps, Inc. امبارح', ['iPhone 15', 'Google Maps, Inc.']],
  ['اتصلوا على +20 100 123 4567 أو زوروا', ['+20 100 123 4567']],
  ['فيلم Tom & Jerry - حلو', ['Tom & Jerry']],
  ['في 2024 Google أعلنت', []],
  ['سنة 2023، 2024 و2025', []],
  ['We say صباح الخير to 40 people', ['صباح الخير']],
  ['They sold عندنا 40 كيكة and left', ['عندنا 40 كيكة']],
  ['Open 24 hours', []],
])('what reads the other way in "%s"', (text, runs) => {
  const words = splitWords(text);
  const found = foreignRuns(words, /^\p{Script=Arabic}/u.test(text));
  expect(found.map((places) => places.map((at) => words[at]).join(' '))).toEqual(runs);
});
