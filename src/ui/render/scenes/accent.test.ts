import { expect, test } from 'vitest';
import { accentIndex, withWholeAccent } from './accent.ts';
import { withWholeNumbers } from './whole-numbers.ts';

test('the accent is what the plan names, with what has to stay on its line', () => {
  const accented = (text: string, accent?: string) => {
    const words = withWholeAccent(withWholeNumbers(text), accent).split(' ');
    return words[accentIndex(words, accent)]?.replaceAll('\u00A0', ' ');
  };
  for (const [text, accent, word] of [
    ['Every drop counts', '', undefined],
    ['Every drop counts', 'drop', 'drop'],
    ['أنا ويارا وكريم', 'ويارا', 'ويارا'],
    ['Our AI-powered desk', 'ai', 'AI-powered'],
    ['On Monday, 9 to 11', '11', '9 to 11'],
    ['In 15 minutes, or in 5 minutes', '5', '5 minutes'],
    ['The best flat white in town', 'Flat white', 'flat white'],
  ] as const)
    expect([text, accented(text, accent)]).toEqual([text, word]);
});
