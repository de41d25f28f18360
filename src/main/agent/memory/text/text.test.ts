// The rules that everything else in the memory stands on: what counts as a word, and what is never written down.
import { expect, test } from 'vitest';
import { classify } from './classify.ts';
import { oneLine, similarity, tokenise } from './measures.ts';

test('words are compared without their endings, and filler does not count', () => {
  expect(tokenise("The user's co-founder likes Figma dashboards")).toEqual([
    'user',
    'co',
    'founder',
    'like',
    'figma',
    'dashboard',
  ]);
  expect(tokenise('status bus class companies gas')).toEqual(['status', 'bus', 'class', 'company', 'gas']);
  expect(tokenise('سَارة تدير متجر أحمد')).toEqual(tokenise('ساره تدير متجر احمد'));
  expect(tokenise('Café Zoë’s')).toEqual(['cafe', 'zoe']);
  expect(similarity('is the a', 'of it')).toBe(0);
});

test('a long text is cut at a word near the limit', () => {
  expect(oneLine(`${'a'.repeat(150)}\n ${'b'.repeat(49)}`)).toBe(`${'a'.repeat(150)}…`);
  expect(oneLine(`${'a'.repeat(90)} ${'b'.repeat(109)}`)).toBe(`${'a'.repeat(90)} ${'b'.repeat(69)}…`);
});

// Put together here, so that no scanner takes the examples for keys.
const TAIL = 'a1B2c3D4e5F6g7H8i9J0k1L2m3N4o5P6';
const BIG_TAIL = TAIL.toUpperCase();

test.each([
  ['My password is hunter2', 'a password'],
  ['The PIN is 4471', 'a PIN'],
  ['his api_key and SecretKey', 'an API key'],
  ['ssh-key on the laptop', 'a private key'],
  ['-----BEGIN RSA PRIVATE KEY-----', 'a private key'],
  ['the seed phrase is in the safe', 'a wallet recovery phrase'],
  ['a one-time code and backup codes', 'a two-factor code'],
  ['the cvv on the back', 'a card number'],
  ['IBAN of the company', 'bank details'],
  [`sk-${TAIL}`, 'an API token'],
  [`sk-ant-api03-${TAIL}`, 'an API token'],
  [`pk_live_${TAIL}_more`, 'an API token'],
  [`ghp_${TAIL}`, 'a GitHub token'],
  [`AKIA${BIG_TAIL.slice(0, 16)}`, 'an AWS key'],
  [`AIza${TAIL}`, 'a Google API key'],
  [`xoxb-${TAIL}`, 'a Slack token'],
  [`eyJ${TAIL}.${TAIL}.x`, 'a JSON web token'],
  ['pay with 4111 1111 1111 1111 today', 'a card number'],
  ['the password for the therapy portal', 'a password'],
  ['كلمة السر بتاعة البيت 1234', 'a password'],
  ['رقم حسابي في البنك', 'bank details'],
])('%j is never kept', (text, kind) => {
  expect(classify(text)).toEqual({ drop: true, dropped: kind, sensitive: null });
});

test.each([
  ['Put a pin on the map', null],
  ['كلمة سريعة قبل الاجتماع', null],
  ['The order number is 411111111111', null],
  ['He was diagnosed last year', 'health'],
  ['She is non-binary', 'sexuality'],
  ['Fasts in Ramadan', 'religion'],
  ['Voted last week', 'politics'],
  ['The court case is in May', 'legal'],
  ["Her driver's license runs out", 'identity'],
  ['My salary went up', 'finances'],
  ['earns £50k', 'finances'],
  ['We track campaign revenue and salaries of the team', null],
  ['She lives at the old mill', 'location'],
  ['flat 12', 'location'],
  ['12 Park road', 'location'],
  ['12 Park Road', null],
  ['SW1A 1AA', 'location'],
])('%j is about %s', (text, sensitive) => {
  expect(classify(text)).toEqual({ drop: false, dropped: null, sensitive });
});
