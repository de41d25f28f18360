import { writeFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { loadChoices, TOOL_ORDER_BLOCK, toolBlocksFor } from './stored-choices.ts';
import { codingChoice, readToolChoice } from './tool-choices.ts';

useFakeHost();

test.each([
  ['Always use PowerShell for this', 'use powershell for general'],
  ['use PowerShell', ''],
  ["Don't use Excel", 'avoid excel for spreadsheets'],
  ['never open the Chrome browser, always do it in the terminal', 'use cli for web, avoid chrome for web'],
  ['Use codex to fix the login bug', 'use codex for coding'],
  ['Tell Codex to add a page', 'use codex for coding'],
  ['خلي كودكس يضيف صفحة', 'use codex for coding'],
  ['لا تخلي كودكس يلمس الكود', 'avoid codex for coding'],
  ['never use Word', 'avoid word for documents'],
  ['always use Word', ''],
  ['Build it yourself', 'use quillet for coding'],
  ['Quillet is nice', ''],
  ["I don't want to use Codex for this", 'avoid codex for coding'],
  ['Never let Claude touch my code', 'avoid claude for coding'],
  ["I don't have Codex, and I can't use Claude here", ''],
  ['Stop Outlook from opening at startup', ''],
  ['Chrome does not open Gmail', ''],
  ['بلاش كروم', 'avoid chrome for general'],
  [`Don't use Excel ${'x'.repeat(2000)}`, ''],
])('%s', (request, choices) => {
  const read = readToolChoice(request).map(
    ({ use, tool, area }) => `${use ? 'use' : 'avoid'} ${tool} for ${area}`,
  );
  expect(read.join(', ')).toBe(choices);
});

test('choices are kept, replace each other by area, and come back for the work they concern', () => {
  writeFileSync(dataPath('toolprefs.json'), '{ broken');
  for (const words of ['hello', 'make a Word file of it']) expect(toolBlocksFor(words)).toEqual([]);
  expect(toolBlocksFor('list the old files with PowerShell')).toEqual([TOOL_ORDER_BLOCK]);
  const said = [
    'use codex',
    'always use claude code',
    'use VS Code',
    'use claude',
    'always use Google Sheets',
  ];
  [...said, 'never use Excel', 'always use PowerShell'].forEach(toolBlocksFor);

  expect(codingChoice(loadChoices())).toBe('claude');
  expect(toolBlocksFor('add up the budget')).toEqual([
    TOOL_ORDER_BLOCK,
    "THE PERSON'S OWN TOOL CHOICES (they said so; follow them over the usual order): for everything use PowerShell; for spreadsheets never use Excel; for spreadsheets use Google Sheets.",
  ]);
});
