import { expect, test } from 'vitest';
import { formatShortDictation } from './short-dictation.ts';

test.each([
  ['weather in cairo.', 'search', 'weather in cairo', ['no closing stop in search']],
  ['Wait...', 'terminal', 'Wait', ['no closing stop in terminal']],
  ['see you tomorrow.\n', 'chat', 'see you tomorrow\n', ['no closing stop in chat']],
  ['best pizza near me.', undefined, 'best pizza near me', ['no closing stop in unknown']],
  ['Sam@Example.com.', 'email', 'Sam@example.com', ['address lower case', 'no stop after an address']],
  [' send the report. ', 'browser', ' send the report. ', []],
  ['bash ./Deploy.sh', 'chat', 'bash ./Deploy.sh', []],
  ['Write to sam@example.com. Thanks.', 'browser', 'Write to sam@example.com. Thanks.', []],
  ['https://Example.com', 'chat', 'https://example.com', ['address lower case']],
  ['see you tomorrow.', 'notes', 'see you tomorrow.', []],
  ['one two three four five six seven.', 'chat', 'one two three four five six seven.', []],
  ['اشوفك بكره.', 'chat', 'اشوفك بكره.', []],
] as const)('fits %j to %s', (dictated, surface, text, changes) => {
  expect(formatShortDictation(dictated, surface)).toEqual({ text, changes });
});
