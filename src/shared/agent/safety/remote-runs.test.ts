// The policy for runs that were started from afar.
import { expect, it } from 'vitest';
import { confirmationsSkipped, waitingReport } from './remote-runs.ts';

it('skips confirmations only for an unattended run outside the security level', () => {
  const runs = [{}, { unattended: true, approvals: 'level' }, { unattended: true }];
  expect(runs.map(confirmationsSkipped)).toEqual([false, false, true]);
});

it("reports a waiting card's title on one short line", () => {
  expect(waitingReport({ title: 'word\n'.repeat(60) })).toEqual({
    state: 'waiting_approval',
    text: 'word '.repeat(40),
  });
});
