import { expect, test } from 'vitest';
import { accentIndex } from './accent.ts';
import { withWholeNumbers } from './whole-numbers.ts';

test('the accent is the word that is asked for, else the last of three or more that says something alone', () => {
  const accented = (text: string, accent?: string) => {
    const words = withWholeNumbers(text).split(' ');
    return words[accentIndex(words, accent, true)]?.replaceAll('\u00A0', ' ');
  };
  for (const [text, accent, word] of [
    ['Every drop counts', '', 'counts'],
    ['Lina, Omar and Sara', '', undefined],
    ['Bread, milk, eggs', '', undefined],
    ['Welcome home, Sara', '', 'Sara'],
    ['With many thanks to', '', undefined],
    ['لينا وعمر وسارة', '', undefined],
    ['عيد ميلاد سعيد لك', '', undefined],
    ['شقة في مدينة نصر؟', '', 'نصر؟'],
    ['Drop counts', '', undefined],
    ['أنا ويارا وكريم', 'ويارا', 'ويارا'],
    ['Our AI-powered desk', 'ai', 'AI-powered'],
    ['Tuesdays at 7', '', 'at 7'],
    ['On Monday, 9 to 11', '', '9 to 11'],
    ['Call 0100 555 0142', '', undefined],
    ['In 15 minutes, or in 5 minutes', '5', '5 minutes'],
  ] as const)
    expect([text, accented(text, accent)]).toEqual([text, word]);
});
