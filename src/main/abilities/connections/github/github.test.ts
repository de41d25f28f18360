// GitHub's device sign-in against a stand-in for GitHub.
import { existsSync, readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { startRecorder } from '../../../../../test/support/connections/service-recorder.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isConnected } from '../connected-set.ts';
import {
  cancelGithubConnect,
  connectGithub,
  disconnectGithub,
  githubStatus,
  setGithubClientId,
} from './connection.ts';
import { beginDeviceFlow, type DeviceFlow, onPoll } from './device-flow.ts';
import { githubFetch } from './github-fetch.ts';
import { forgetReadConnection } from './stored-connection.ts';

const host = useFakeHost();
afterEach(() => {
  disconnectGithub();
  vi.useRealTimers();
});

const DEVICE = {
  device_code: 'device-1',
  user_code: 'ABCD-1234',
  verification_uri: 'https://github.com/login/device',
  interval: 1,
  expires_in: 900,
};

test('the sign-in waits, slows down when told, and its token survives a restart until GitHub ends it', async () => {
  const polls = [{ error: 'authorization_pending' }, { error: 'slow_down' }];
  let revoked = false;
  const github = await startRecorder(['githubSite', 'githubApi'], ({ url }) => {
    if (url.endsWith('/login/device/code')) return { body: DEVICE };
    if (url.endsWith('/login/oauth/access_token'))
      return { body: polls.shift() ?? { access_token: 'gho_secret', scope: 'repo,read:user' } };
    return revoked ? { status: 401, body: { message: 'Bad credentials' } } : { body: { login: 'nora' } };
  });
  const opened: string[] = [];
  host().shell.openExternal = async (url) => void opened.push(url);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const onChange = vi.fn();

  expect((await connectGithub(onChange)).error).toEqual(
    said('GitHub is not set up for this copy of Dorvane yet.'),
  );
  setGithubClientId('Iv1.abcdef');
  const { pending } = await connectGithub(onChange);
  expect(pending).toEqual({ userCode: 'ABCD-1234', verificationUri: DEVICE.verification_uri });
  expect(opened).toEqual([`${github.origin}/githubSite/login/device`]);

  const polled = () => github.requests.filter(({ url }) => url.endsWith('access_token')).length;
  const pollAfter = async (ms: number, count: number) => {
    await vi.advanceTimersByTimeAsync(ms - 1);
    expect(polled()).toBe(count - 1);
    await vi.advanceTimersByTimeAsync(1);
    await vi.waitFor(() => expect(polled()).toBe(count));
    // The answer is read before the next wait begins.
    await new Promise(setImmediate);
  };
  await pollAfter(5000, 1);
  await vi.waitFor(() => expect(vi.getTimerCount()).toBeGreaterThan(0));
  await pollAfter(5000, 2);
  await vi.waitFor(() => expect(vi.getTimerCount()).toBeGreaterThan(0));
  await pollAfter(10_000, 3);
  vi.useRealTimers();
  await vi.waitFor(() => expect(onChange).toHaveBeenCalledOnce());
  expect(onChange.mock.lastCall?.[0]).toMatchObject({ connected: true, login: 'nora', pending: null });
  expect(readFileSync(dataPath('github.bin')).toString()).not.toContain('gho_secret');

  forgetReadConnection();
  expect(githubStatus()).toMatchObject({ connected: true, login: 'nora' });
  expect(await githubFetch({ method: 'GET', path: '/user' })).toMatchObject({ ok: true, status: 200 });
  expect(github.requests.at(-1)?.authorization).toBe('Bearer gho_secret');

  revoked = true;
  expect(await githubFetch({ method: 'GET', path: '/user' }, 'another')).toMatchObject({
    status: 401,
    notConnected: false,
    message: 'Bad credentials',
  });
  expect(isConnected('github')).toBe(true);
  expect(await githubFetch({ method: 'GET', path: '/user' })).toMatchObject({
    status: 401,
    notConnected: true,
  });
  expect([isConnected('github'), existsSync(dataPath('github.bin'))]).toEqual([false, false]);
  expect(disconnectGithub().message).toEqual(said('{label} was not connected.', { label: 'GitHub' }));
});

test('a code that is cancelled connects nothing', async () => {
  await startRecorder(['githubSite'], () => ({ body: DEVICE }));
  setGithubClientId('Iv1.abcdef');
  await connectGithub(() => {});
  cancelGithubConnect();
  expect(githubStatus()).toMatchObject({ pending: null, connected: false });
});

test.for([
  [null, 'waiting', 10_000],
  [{ error: 'authorization_pending' }, 'waiting', 5000],
  [{ error: 'slow_down' }, 'waiting', 10_000],
  [{ error: 'slow_down', interval: 7 }, 'waiting', 7000],
  [{ error: 'slow_down', interval: 3 }, 'waiting', 5000],
  [{ error: 'access_denied' }, 'GitHub access was declined, so nothing was connected.'],
  [{ error: 'expired_token' }, 'The GitHub code expired before it was entered. Press Connect again.'],
  [{ error: 'foo' }, 'GitHub refused to start the connection (foo)'],
  [{}, 'GitHub refused to start the connection.'],
] as const)('a poll that answers %o gives "%s"', ([answer, outcome, nextPollAt]) => {
  const next = onPoll(beginDeviceFlow(DEVICE, 0), answer, 0);
  expect(next.phase === 'failed' ? fillPlaceholders(next.message) : next.phase).toBe(outcome);
  if (nextPollAt) expect(next).toMatchObject({ nextPollAt });
});

test('only the fifth silence in a row ends the flow, and no other site can show the code', () => {
  let flow: DeviceFlow = beginDeviceFlow({ ...DEVICE, verification_uri: 'https://github.com.evil.test/' }, 0);
  expect(asString(asRecord(flow).verificationUri)).toBe('https://github.com/login/device');
  for (const answer of [null, null, null, null, { error: 'authorization_pending' }, null, null, null, null])
    flow = onPoll(flow, answer, 0);
  expect(flow.phase).toBe('waiting');
  const ends = (at: number) => onPoll(flow, null, at);
  expect(ends(0)).toMatchObject({ message: { text: expect.stringContaining('stopped answering') } });
  expect(ends(900_000)).toMatchObject({ message: { text: expect.stringContaining('expired') } });
});
