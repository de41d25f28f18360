import { expect, test } from 'vitest';
import { accentIndex } from './accent.ts';
import { withWholeNumbers } from './whole-numbers.ts';

test('the accent is the word that is asked for, else the last of a plain phrase in which none is longer', () => {
  const accented = (text: string, accent?: string) => {
    const words = withWholeNumbers(text).split(' ');
    return words[accentIndex(words, accent, true)]?.replaceAll('\u00A0', ' ');
  };
  for (const [text, accent, word] of [
    ['Every drop counts', '', 'counts'],
    ['Drop counts', '', undefined],
    ['With many thanks to', '', undefined],
    ['Come and eat with us :)', '', undefined],
    ['Bread, milk, bananas', '', undefined],
    ['Lina and Alexandra', '', undefined],
    ['Only 20 euros, not 30 euros', '', undefined],
    ['نراكم في المهرجان', '', 'المهرجان'],
    ['لينا وعمر وسلمى', '', undefined],
    ['أنا ويارا وكريم', 'ويارا', 'ويارا'],
    ['Our AI-powered desk', 'ai', 'AI-powered'],
    ['On Monday, 9 to 11', '', undefined],
    ['On Monday, 9 to 11', '11', '9 to 11'],
    ['In 15 minutes, or in 5 minutes', '5', '5 minutes'],
  ] as const)
    expect([text, accented(text, accent)]).toEqual([text, word]);
});
