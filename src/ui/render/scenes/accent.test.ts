import { expect, test } from 'vitest';
import { accentIndex } from './accent.ts';

test('the accent is the word that is asked for, else the last of three or more', () => {
  const accented = (text: string, accent?: string) => {
    const words = text.split(' ');
    return words[accentIndex(words, accent, true)];
  };
  for (const [text, accent, word] of [
    ['Every drop counts', '', 'counts'],
    ['Lina, Omar and Sara', '', 'Sara'],
    ['شقة في مدينة نصر؟', '', 'نصر؟'],
    ['Drop counts', '', undefined],
    ['أنا ويارا وكريم', 'ويارا', 'ويارا'],
    ['Our AI-powered desk', 'ai', 'AI-powered'],
  ] as const)
    expect([text, accented(text, accent)]).toEqual([text, word]);
});
