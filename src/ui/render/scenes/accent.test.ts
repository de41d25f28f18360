import { expect, test } from 'vitest';
import { accentIndex } from './accent.ts';

test('an accent that nobody asked for singles out neither one of several nor half a name', () => {
  const accented = (text: string, accent?: string) => {
    const words = text.split(' ');
    return words[accentIndex(words, accent, true)];
  };
  for (const [text, word] of [
    ['Every drop counts', 'counts'],
    ['EVERY DROP COUNTS', 'COUNTS'],
    ['Drop counts', undefined],
    ['Lina, Omar and me', undefined],
    ['Fast, safe, simple', undefined],
    ['Meet Lina Costa', undefined],
    ['Friday at 8 pm', undefined],
    ['The Christmas play of 4b', undefined],
    ['أنا ويارا وكريم', undefined],
    ['شقة في مدينة نصر؟', undefined],
  ] as const)
    expect([text, accented(text)]).toEqual([text, word]);
  expect(accented('أنا ويارا وكريم', 'ويارا')).toBe('ويارا');
  expect(accented('Our AI-powered desk', 'ai')).toBe('AI-powered');
});
