import { expect, test } from 'vitest';
import { incognitoCommand } from './incognito-command.ts';

test.for([
  [
    'on',
    [
      'Go incognito.',
      'Incognito',
      ' turn on  the incognito mode!',
      'وضع التخفي',
      'شغّل الوضع الخفي',
      'شغّل على وضع التصفح الخفي؟',
      'فعلالتخفي',
    ],
  ],
  [
    'off',
    ['incognito mode off', 'please leave incognito', 'اخرج من وضع التخفي', 'أوقف الوضع الخفي', 'ألغِ الخفي.'],
  ],
  [null, ['go incognito now', 'what is incognito', 'incognito?', '', undefined]],
] as const)('hears %s', ([answer, texts]) => {
  for (const text of texts) expect(incognitoCommand(text), text).toBe(answer);
});
