// Calls to connected services, through the real local API to a stand-in for the service.
import { expect, test } from 'vitest';
import { startRecorder } from '../../../../../test/support/connections/service-recorder.ts';
import { setServerVariables } from '../../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { signOut } from '../../../core/account/sign-in/sign-out.ts';
import { MAYBE_DONE, SAID_MAYBE_DONE } from '../../../core/net/network-reason.ts';
import { isConnected } from '../connected-set.ts';
import { githubFetch } from '../github/github-fetch.ts';
import { serviceCall } from './service-call.ts';

const TOKEN = 'xoxp-secret-token';
const api = useLocalApi();

const connectSlack = () =>
  setServerVariables(api().host.app.paths.userData, {
    DORVANE_SLACK_KEY: TOKEN,
    DORVANE_NOTION_KEY: 'ntn-secret',
  });

test('a call carries the token of its own service, and brings back the status and reason of that service', async () => {
  const recorder = await startRecorder(['slackApi', 'notionApi'], ({ url }) =>
    url.startsWith('/notionApi')
      ? { status: 404, body: { error: { message: 'No such page.' } }, headers: { 'set-cookie': 'a=b' } }
      : { body: { ok: true } },
  );
  connectSlack();

  const posted = await serviceCall('slack', {
    method: 'POST',
    path: '/chat.postMessage',
    query: { as: ['a', 'b'] },
    body: { text: 'Salaam 👋' },
  });
  expect(posted).toMatchObject({ status: 200, ok: true, body: { ok: true }, notConnected: false });
  const missing = await serviceCall('notion', { path: '/pages/1' });
  expect(missing).toMatchObject({ status: 404, ok: false, notConnected: false, message: 'No such page.' });
  expect(missing.headers).not.toHaveProperty('set-cookie');

  expect(recorder.requests).toMatchObject([
    {
      method: 'POST',
      url: '/slackApi/chat.postMessage?as=a&as=b',
      authorization: `Bearer ${TOKEN}`,
      body: { text: 'Salaam 👋' },
    },
    { method: 'GET', url: '/notionApi/pages/1', authorization: 'Bearer ntn-secret', body: '' },
  ]);
  expect([isConnected('slack'), isConnected('notion')]).toEqual([true, true]);
});

test('a write whose answer a gateway has lost may have gone through, and a read is only to be tried again', async () => {
  await startRecorder(['slackApi', 'githubApi'], () => ({ status: 504, body: {} }));
  connectSlack();
  const path = '/chat.postMessage';
  const answers = [
    await serviceCall('slack', { method: 'POST', path }),
    await githubFetch({ method: 'POST', path }, 'token'),
    await serviceCall('slack', { path }),
    await serviceCall('slack', { method: 'POST', path }, undefined, true),
    await githubFetch({ method: 'GET', path }, 'token'),
  ];
  expect(answers.map(({ message = '' }) => message.includes(MAYBE_DONE))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  // A page shows it in the user's language.
  expect(answers[0]).toMatchObject({ said: { values: { 1: SAID_MAYBE_DONE } } });
});

test('behind the page of a network to sign in on, only a write may have gone through', async () => {
  const page = { headers: { 'content-type': 'text/html' }, body: '<p>Sign in</p>' };
  await startRecorder(['slackApi'], () => page);
  connectSlack();
  const search = (onlyReads: boolean) =>
    serviceCall('slack', { method: 'POST', path: '/search' }, undefined, onlyReads);
  const [read, write] = [await search(true), await search(false)];
  expect([read, write].map(({ ok, message = '' }) => [ok, message.includes(MAYBE_DONE)])).toEqual([
    [false, false],
    [false, true],
  ]);
});

test('a redirect is not followed, and a large answer is cut', async () => {
  const stranger = await startRecorder([]);
  await startRecorder(['slackApi'], ({ url }) =>
    url.endsWith('/large')
      ? { body: 'é'.repeat(5 * 1024 * 1024) }
      : { status: 307, headers: { location: `${stranger.origin}/steal` } },
  );
  connectSlack();

  expect(await serviceCall('slack', { path: '/moved' })).toMatchObject({ status: 307, ok: false });
  expect(stranger.requests).toEqual([]);
  const { truncated, body } = await serviceCall('slack', { path: '/large' });
  expect([truncated, body]).toEqual([true, 'é'.repeat(4 * 1024 * 1024)]);
});

test('a call that cannot be made says why, and only the caller ends it by force', async () => {
  expect(await serviceCall('slack', { path: '/x' })).toMatchObject({
    status: 0,
    notConnected: true,
    message: 'Slack has to be set up first, on the Integrations page.',
  });
  expect(isConnected('slack')).toBe(false);

  connectSlack();
  const slow = await startRecorder(['slackApi'], () => new Promise(() => {}));
  expect(await serviceCall('slack', { path: '/../auth' })).toMatchObject({ status: 0, notConnected: false });
  expect(await serviceCall('slack', { operation: 'steal' })).toMatchObject({
    status: 0,
    notConnected: false,
  });
  expect(slow.requests).toEqual([]);

  const caller = new AbortController();
  const stopped = serviceCall('slack', { path: '/slow' }, caller.signal);
  await expect.poll(() => slow.requests.length).toBe(1);
  caller.abort();
  await expect(stopped).rejects.toThrow(/abort/i);

  await api().stop();
  expect(await serviceCall('slack', { path: '/x' })).toMatchObject({
    status: 0,
    notConnected: false,
    message: expect.stringMatching(/^Dorvane's server could not be reached: ./),
  });
  signOut();
  expect(await serviceCall('slack', { path: '/x' })).toMatchObject({
    notConnected: true,
    message: 'Not signed in to Dorvane.',
  });
});
