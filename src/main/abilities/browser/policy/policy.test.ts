import { expect, onTestFinished, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { initDorvaneCore, shutdownDorvaneCore } from '../pages/run-coordinators.ts';
import {
  endAction,
  getSessionId,
  getTelemetryFiles,
  readRecent,
  recordAction,
  startAction,
} from './input-telemetry.ts';
import { getAgentHeaders, getAllPolicies, getSitePolicy, setUserPolicies } from './site-policy.ts';

useFakeHost();

test.each([
  ['https://secure.CHASE.com/login', 'refuse'],
  ['https://www.chase.com./', 'refuse'],
  ['https://notchase.com', 'native'],
  ['https://chase.com.example.org', 'native'],
  ['mail.google.com', 'declared-agent'],
  ['about:blank', 'native'],
])('%s is under the mode %s', (address, mode) => {
  expect(getSitePolicy(address).mode).toBe(mode);
});

test("a user's policy replaces the row of its domain, but not a narrower one", () => {
  expect(getAgentHeaders('openai.com')).toHaveProperty('X-Dorvane-Agent');
  onTestFinished(() => setUserPolicies([]));
  setUserPolicies([{ ...getSitePolicy('openai.com'), mode: 'extension' }]);
  expect(['api.openai.com', 'chat.openai.com'].map((site) => getSitePolicy(site).mode)).toEqual([
    'extension',
    'declared-agent',
  ]);
  expect(getAllPolicies()).toHaveLength(17);
});

test('runs that overlap share a session, which is written when the last ends and leaves signals to the quit', () => {
  const signalHooks = () => process.listenerCount('SIGINT') + process.listenerCount('SIGTERM');
  const before = signalHooks();
  const start = (taskId: string) => initDorvaneCore({ taskId, url: 'about:blank', pageState: 'starting' });
  start('one');
  const session = getSessionId();
  start('two');
  shutdownDorvaneCore('one');
  const click = { taskId: 'two', action: 'click', target: '1,2', domain: 'a.test', sitePolicy: 'native' };
  endAction(startAction(click), false, 'missed', 1);
  recordAction({ ...click, success: true, durationMs: 40, endTime: 100 });
  expect([getSessionId(), readRecent(), signalHooks()]).toEqual([session, [], before]);
  shutdownDorvaneCore('two');
  expect(readRecent()).toMatchObject([
    { task_id: 'two', success: false, error: 'missed', recovery_count: 1 },
    { task_id: 'two', success: true, start_time: 60, end_time: 100 },
  ]);
  expect(getTelemetryFiles()).toHaveLength(1);
});
