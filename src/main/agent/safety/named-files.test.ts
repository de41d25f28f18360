import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { namesFileToChange } from './named-files.ts';

useFakeHost();

test.each([
  ['Add milk to shopping list.txt', 'shopping list.txt', true],
  ['Add milk to the shopping list', 'Shopping-list.txt', true],
  ['Mend the letter to the bank', 'Letter to the bank.docx', true],
  ['Change the phone number in my CV', 'Nora Hassan CV 2026.docx', true],
  ['Write the shopping list into a file', 'Letter to the bank.docx', false],
  ['Write a summary of this page', 'mary.txt', false],
  ['Put 2027 into the table', '2027.xlsx', false],
  // Two files have the word.
  ['Change the rent in my budget', 'Budget 2026.xlsx', false],
  ['Change the rent in my budget 2026', 'Budget 2026.xlsx', true],
  ['Replace Bob with Rob in all files of my Recipes', 'Recipes/soup.txt', true],
  ['Put the budget 2026 in a new file', 'Budget 2026.xlsx', false],
  ['ضع قائمة المشتريات في ملف جديد', 'قائمة المشتريات.txt', false],
  ['أضف الحليب إلى قائمة المشتريات', 'قائمة المشتريات.txt', true],
])('"%s" lets %s be changed: %s', (said, file, isNamed) => {
  for (const name of ['Budget 2026.xlsx', 'Budget 2025.xlsx', file]) putFile(`Documents/${name}`);
  expect(namesFileToChange(said, inHome(`Documents/${file}`))).toBe(isNamed);
});
