import { expect, test } from 'vitest';
import { writeSpokenAddresses } from './addresses.ts';
import { writeSpokenFileNames } from './file-names.ts';
import { expandSnippets } from './snippets.ts';

test.each([
  ['Package dot json is next to vite dot config dot t s', 'package.json is next to vite.config.ts'],
  ['readme dot md', 'README.md'],
  ['check the dot env file', 'check the .env file'],
  ['config dot jason', 'config.json'],
  ['open mywidget dot tsx', 'open MyWidget.tsx'],
  ['افتح index dot t s x بسرعة', 'افتح index.tsx بسرعة'],
  ['a red dot appeared', 'a red dot appeared'],
])('writes the file name in %j', (spoken, written) => {
  expect(writeSpokenFileNames(spoken, ['MyWidget.tsx']).text).toBe(written);
});

test.each([
  ['visit Example Dot Com', 'visit Example.Com'],
  ['write to John dot Smith at example dot co dot uk', 'write to john.smith@example.co.uk'],
  ['write to info at north dash bank dot co dot uk', 'write to info@north-bank.co.uk'],
  ['my email is Sara 90 at example dot com', 'my email is sara90@example.com'],
  ['I paid 50 at example dot com', 'I paid 50 at example.com'],
  ['we met at example dot com', 'we met at example.com'],
  ['the team at example dot com', 'the team at example.com'],
  ['sign up at example dot com', 'sign up at example.com'],
  ['sam at sign Example dot com', 'sam@example.com'],
  ['sam@example. com', 'sam@example.com'],
  ['example.com.com', 'example.com'],
  ['ابعت على info at example dot com النهارده', 'ابعت على info@example.com النهارده'],
  ['the dot com era and the at sign', 'the dot com era and the at sign'],
  ['Mail sam@example.com. It is urgent.', 'Mail sam@example.com. It is urgent.'],
  ['My email is J-O-H-N at example.com.', 'My email is john@example.com.'],
  ['write to J O H N dot smith at example dot com', 'write to john.smith@example.com'],
])('writes the address in %j', (spoken, written) => {
  expect(writeSpokenAddresses(spoken).text).toBe(written);
});

test('lists what was written', () => {
  expect(writeSpokenFileNames('see a1 dot p y').changes).toEqual(['a1 dot p y -> a1.py']);
  expect(writeSpokenAddresses('see x dot com.com').changes).toEqual([
    'x dot com → x.com',
    'x.com.com → x.com',
  ]);
});

const SNIPPETS = Object.entries({
  sig: 'Best,\nNadia',
  address: 'SHORT',
  'my address': '12 Nile St, sig',
  عنواني: 'شارع النيل',
  blank: ' ',
}).map(([triggerPhrase, expansionText]) => ({ triggerPhrase, expansionText }));

test.each([
  ['Sig. sig', 'Best,\nNadia Best,\nNadia', ['sig']],
  ['send it to my, address', 'send it to 12 Nile St, sig', ['my address']],
  ['Send it to my address. Sig.', 'Send it to 12 Nile St, sig. Best,\nNadia', ['my address', 'sig']],
  ['ده عنواني، تعالى', 'ده شارع النيل، تعالى', ['عنواني']],
  ['ده عُنوانى، تعالى', 'ده شارع النيل، تعالى', ['عنواني']],
  ['a blank signature', 'a blank signature', []],
])('expands the snippets in %j', (spoken, text, applied) => {
  expect(expandSnippets(spoken, SNIPPETS)).toMatchObject({ text, applied });
});
