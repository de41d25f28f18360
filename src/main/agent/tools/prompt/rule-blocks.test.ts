import { expect, test } from 'vitest';
import { ruleBlocksFor } from './rule-blocks.ts';

const blocksFor = (...args: Parameters<typeof ruleBlocksFor>) =>
  ruleBlocksFor(...args)
    .map((block) => /agent-block-(\w+)@1/.exec(block)?.[1])
    .join(' ');

test.each([
  ['Delete the old files', 'permission'],
  ['Send it every Monday', 'later'],
  ['do it tomorrow morning at 9am', 'later'],
  ['Ask Claude Code to look', 'coding'],
  ['Ask Claude about it', 'assistants'],
  ['Tidy budget.xlsx and play a song', 'media editing office'],
  ['رتب التقرير بكرة الساعة ٩', 'documents editing later'],
  ['Help me promote my little bakery', 'replicate'],
  ['عايز حملة لمطعمي', 'replicate'],
  ['How much did my company spend on ads', ''],
  ['Display the totals', ''],
])('%s', (request, blocks) => {
  expect(blocksFor(request)).toBe(blocks);
});

test('tags choose blocks too, and the background block comes last, in background work only', () => {
  expect(blocksFor('open it', ['calendar'], { background: true })).toBe('google background');
  expect(blocksFor('open it', ['calendar'], { background: false })).toBe('google');
});
