import { expect, it } from 'vitest';
import { lineAt } from '../../../../../test/support/meetings/wraps.ts';
import { groupTurns } from '../speakers/turns.ts';
import { foundInPlace } from './found-items.ts';

it('shows of a talk of hours only what was said around the things that were found', () => {
  const lines = Array.from({ length: 90 }, (_, at) =>
    lineAt(at * 1000, at * 1000 + 900, `line ${at} ${'and on '.repeat(90)}`, { speaker: `P${at % 2}` }),
  );
  const decisions = [{ turn: 50, quote: 'line 50', text: 'We take the barn.' }];
  const found = { tasks: [], decisions, open: [], key: [], news: [], unclear: [] };
  const shown = (count: number) =>
    foundInPlace(found, groupTurns(lines.slice(0, count)))
      .text.split('\n')
      .map((line) => /line \d+|….*|\(.*/.exec(line)?.[0]);
  expect(shown(52)).toHaveLength(53);
  const [before, behind] = [46, 51].map((from) => Array.from({ length: 5 }, (_, at) => `line ${from + at}`));
  expect(shown(90)).toEqual([
    '…',
    ...before!,
    '(1) decision: We take the barn.',
    ...behind!.slice(0, 4),
    '…',
  ]);
});
