// What an outside assistant is told of its run.
import { expect, it } from 'vitest';
import { waitingReport } from './remote-runs.ts';

it("reports a waiting card's title on one short line", () => {
  expect(waitingReport({ title: 'word\n'.repeat(60) })).toEqual({
    state: 'waiting_approval',
    text: 'word '.repeat(40),
  });
});
