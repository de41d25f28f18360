import { expect, it } from 'vitest';
import { looksLikeHumming } from './humming.ts';

it.each([
  ['la la la', true],
  ['da da', true],
  ['I think it goes da da da', true],
  ['hmmmm laaaa', true],
  ['no no no', false],
  ['da da and then it goes up', false],
  ['la', false],
])('"%s" is humming: %s', (text, isHum) => {
  expect(looksLikeHumming(text)).toBe(isHum);
});
