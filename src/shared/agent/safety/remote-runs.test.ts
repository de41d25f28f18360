// The policy for runs that were started from afar.
import { expect, it } from 'vitest';
import { approvalChannels, confirmationsSkipped, waitingReport } from './remote-runs.ts';

it('skips confirmations only for an unattended run outside the security level', () => {
  const runs = [{}, { unattended: true, approvals: 'level' }, { unattended: true }];
  expect(runs.map(confirmationsSkipped)).toEqual([false, false, true]);
});

it.each([
  ['telegram', false, ['telegram', 'card']],
  ['claude', true, ['card', 'claude', 'telegram']],
  ['schedule', false, ['card']],
  ['typed', true, ['card']],
])('asks about a run from %s (phone linked: %s) on %j', (origin, telegramLinked, channels) => {
  expect(approvalChannels(origin, { telegramLinked })).toEqual(channels);
});

it("reports a waiting card's title on one short line", () => {
  expect(waitingReport({ title: 'word\n'.repeat(60) })).toEqual({
    state: 'waiting_approval',
    text: 'word '.repeat(40),
  });
});
