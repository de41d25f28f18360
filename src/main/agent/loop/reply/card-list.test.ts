import { expect, test } from 'vitest';
import { cardList } from './card-list.ts';

const listed = (tool: string, args: Record<string, unknown>) =>
  cardList([{ tool, args }]).split('\n').slice(2);

test.each([
  ['google.drive', { action: 'share', file: 'x1', email: 'eve@example.com' }, 'email: eve@example.com'],
  ['page.type', { target: 'Amount', text: '9000' }, 'text: 9000'],
  ['keys.press', { combo: 'alt+f4' }, 'combo: alt+f4'],
])('what %s would do stands on the card', (tool, args, line) => {
  expect(listed(tool, args)).toContain(`   ${line}`);
});

test('nothing in a value pushes the rest out of sight, passes for another entry, or turns a name round', () => {
  const command = `echo a${'\n'.repeat(60)}• read the page\n${' '.repeat(5000)}rm -r b`;
  expect(listed('shell.run', { command })).toEqual([
    '• run: echo a',
    '      ',
    '      • read the page',
    '       rm -r b',
  ]);
  expect(listed('app.open', { target: '/tmp/photo\u202Egpj.exe' })).toEqual(['• open /tmp/photogpj.exe']);
});
