import { existsSync, readFileSync } from 'node:fs';
import { request } from 'node:http';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { apiOrigin } from '../../net/addresses.ts';
import { jsonRequest } from '../../net/answers.ts';
import { dataPath } from '../../store/data-folder.ts';
import { pkceChallenge } from '../../store/digest.ts';
import { authHeader } from '../api-call.ts';
import { account, credentials, hasAgreed } from '../credentials.ts';
import { deviceInfo } from '../device.ts';
import { registerAccount, stopAccount } from '../register.ts';
import { beginSignIn, completeSignIn, pollSignIn, signInAddress } from './flow.ts';
import { cancelSignIn, pendingSignIn } from './pending.ts';
import { readAuthUrl, readPollAnswer } from './rules.ts';
import { signOut } from './sign-out.ts';
import { handleAuthCode } from './watch.ts';

const api = useLocalApi({ signedIn: false });
const MINUTE = 60_000;

beforeEach(registerAccount);
afterEach(() => {
  stopAccount();
  cancelSignIn();
  vi.useRealTimers();
});

const startPage = () => signInAddress('google');
const approve = async () => (await beginSignIn())!;

it('signs in once when the poll and the callback race, and records the agreement', async () => {
  const code = await approve();
  const [polled, handedOver] = await Promise.all([pollSignIn(), completeSignIn(code)]);

  expect(polled).toMatchObject({ ok: true, message: `Signed in as ${account()!.email}.` });
  expect(handedOver).toEqual({
    ok: true,
    message: `Already signed in as ${account()!.email}.`,
    account: account(),
  });
  expect(hasAgreed()).toBe(true);
  for (const file of ['credentials.json', 'local-api/account.json']) {
    expect(readFileSync(dataPath(file), 'latin1')).not.toContain(credentials()!.token);
  }
});

it('refuses a wrong verifier, a wrong code, another device, a long request and a second use', async () => {
  const code = await approve();
  const genuine = { code, verifier: pendingSignIn()!.verifier, device: deviceInfo() };
  const status = async (path: string, change = {}) =>
    (await fetch(apiOrigin() + path, jsonRequest({ ...genuine, ...change }))).status;

  expect(await status('/api/auth/token', { verifier: 'x'.repeat(86) })).toBe(400);
  expect(await status('/api/auth/poll', { verifier: 'x'.repeat(86) })).toBe(202);
  expect(await status('/api/auth/token', { code: undefined })).toBe(400);
  expect(await status('/api/auth/token', { device: { id: 'another' } })).toBe(403);
  expect(await status('/api/auth/poll', { device: { id: 'another' } })).toBe(403);
  expect(await status('/api/auth/poll', { more: 'x'.repeat(64 * 1024) })).toBe(413);
  const headers = { 'content-encoding': 'gzip' };
  const unpacksLong = { method: 'POST', headers, body: gzipSync('['.repeat(2 ** 20)) };
  expect((await fetch(`${apiOrigin()}/api/auth/poll`, unpacksLong)).status).toBe(400);
  expect((await fetch(startPage().replace('device=', 'device=x'), { method: 'POST' })).status).toBe(403);
  const theirs = new URL(startPage());
  theirs.searchParams.set('challenge', pkceChallenge('a verifier of another user'));
  expect((await fetch(theirs, { method: 'POST' })).status).toBe(403);
  expect(await status('/api/auth/token')).toBe(200);
  expect(await status('/api/auth/token')).toBe(400);
});

it.each([{ host: 'rebound.example' }, { origin: 'https://other.example' }, { origin: 'null' }])(
  'approves nothing for a page elsewhere: %o',
  async (headers) => {
    const status = await new Promise((resolve) =>
      request(startPage(), { method: 'POST', headers }, (response) =>
        resolve(response.resume().statusCode),
      ).end(),
    );
    expect(status).toBe(403);
    expect(await pollSignIn()).toBeUndefined();
  },
);

it('revokes the token at sign-out', async () => {
  await completeSignIn(await approve());
  const headers = authHeader();
  const status = async () => (await fetch(`${apiOrigin()}/api/me`, { headers })).status;
  expect(await status()).toBe(200);

  signOut();
  expect(account()).toBeNull();
  expect(existsSync(dataPath('credentials.json'))).toBe(false);
  await expect.poll(status).toBe(401);
});

it('stays signed in for this run when the system cannot encrypt', async () => {
  api().host.encryption.available = false;
  expect(await completeSignIn(await approve())).toMatchObject({ ok: true });
  expect(hasAgreed()).toBe(true);
  expect(existsSync(dataPath('credentials.json'))).toBe(false);
});

it('keeps the sign-in open after a failed redemption, and says why it failed', async () => {
  const dorvane = api().host.openPage();
  const errors: string[] = [];
  dorvane.account.onError((message) => errors.push(message));

  await handleAuthCode('stale');
  await approve();
  await handleAuthCode('wrong');
  await api().stop();
  await handleAuthCode('any');

  expect(errors).toEqual([
    'That sign-in link has already been used. Sign in again.',
    expect.stringContaining('does not match'),
    'Dorvane could not reach its server. Check your connection and try again.',
  ]);
  expect(pendingSignIn()).not.toBeNull();
});

it('names the button that a hosted service has', async () => {
  vi.stubEnv('DORVANE_API_ORIGIN', 'https://api.example.com');
  expect(await completeSignIn('stale')).toEqual({
    ok: false,
    message: 'That sign-in link has already been used. Press Sign in with Google again.',
  });
});

it('reuses the challenge for nine minutes, and tells the user when ten have passed', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const dorvane = api().host.openPage();
  const errors: string[] = [];
  dorvane.account.onError((message) => errors.push(message));

  for (const wait of [0, 9 * MINUTE - 1, 1]) {
    vi.setSystemTime(Date.now() + wait);
    await dorvane.account.signIn('apple');
  }
  const [first, second, third] = api().host.shell.openedUrls;
  expect(second).toBe(first);
  expect(third).not.toBe(first);

  vi.setSystemTime(Date.now() + 10 * MINUTE);
  await expect.poll(() => errors).toEqual(['The sign-in timed out. Try again.']);
});

it('needs no browser for the local account, and says so when any other cannot be opened', async () => {
  api().host.shell.openExternal = () => Promise.reject(new Error('no browser'));
  const dorvane = api().host.openPage();
  expect(await dorvane.account.signIn('apple')).toEqual({
    ok: false,
    message: 'Dorvane could not open your browser. Try again.',
  });

  expect(await dorvane.account.signIn('google')).toEqual({ ok: true });
  expect(hasAgreed()).toBe(true);
});

describe('rules', () => {
  it.each([
    ['dorvane://auth?code=abc', 'abc'],
    ['dorvane:///auth?code=abc', 'abc'],
    ['dorvane://auth/?code=abc', 'abc'],
    ['dorvane://auth?code=', null],
    ['dorvane://reminder/auth?code=abc', null],
    ['https://auth?code=abc', null],
    ['--background', null],
  ])('reads %s as %s', (text, code) => expect(readAuthUrl(text)).toBe(code));

  it.each([
    [200, { token: 't' }, 'signed-in'],
    [200, {}, 'retry'],
    [404, { pending: true }, 'pending'],
    [401, null, 'unsupported'],
    [403, [], 'refused'],
    [500, { token: 't' }, 'retry'],
  ])('takes a poll answer %i %j as %s', (status, body, verdict) =>
    expect(readPollAnswer(status, body)).toBe(verdict),
  );
});
