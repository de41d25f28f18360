import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { connect } from 'node:net';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { seedProviders, seedSignIn } from '../../../../../test/support/local-api/data-folder.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { startScriptedProvider } from '../../../../../test/support/local-api/scripted-provider.ts';
import { apiOrigin } from '../../net/addresses.ts';
import { jsonRequest } from '../../net/answers.ts';
import { proxyInForce, startNetwork } from '../../net/register.ts';
import { dataPath } from '../../store/data-folder.ts';
import { call } from '../api-call.ts';
import { account, credentials } from '../credentials.ts';
import { refreshAccount } from '../operations.ts';
import { localSetUp, speechReachable, startLocalApi, stopLocalApi } from './process.ts';

const host = useFakeHost();
afterEach(stopLocalApi);

async function signedInWithProvider() {
  seedSignIn(dataPath(), host().encryption);
  const provider = await startScriptedProvider();
  onTestFinished(() => provider.close());
  provider.chat.always('ok');
  return provider;
}

const chatStatus = () =>
  call('/api/agent', jsonRequest({ messages: [] })).then(
    ({ status }) => status,
    () => 0,
  );

it("takes the secrets out of every child's environment, and comes back signed in after a crash", async () => {
  const provider = await signedInWithProvider();
  vi.stubEnv('DORVANE_LLM_URL', provider.url);
  vi.stubEnv('DORVANE_LLM_KEY', 'key-from-the-environment');
  vi.stubEnv('DORVANE_SLACK_KEY', 'token-from-the-environment');
  vi.stubEnv('DORVANE_GOOGLE_CLIENT_SECRET', 'secret-from-the-environment');
  vi.stubEnv('DORVANE_ASR_URL', undefined);
  await startLocalApi();

  expect(execFileSync(process.execPath, ['-p', 'process.env']).toString()).not.toContain(
    'from-the-environment',
  );
  expect(await (await call('/api/integrations')).json()).toMatchObject({
    google: { toSet: ['DORVANE_GOOGLE_CLIENT_ID'] },
    connectors: { slack: { connected: true }, notion: { connected: false } },
  });
  expect([await chatStatus(), localSetUp()]).toEqual([200, { speech: false, language: true }]);

  host().network.online = false;
  expect(speechReachable()).toBe(false);
  vi.stubEnv('DORVANE_ASR_URL', provider.url);
  expect(speechReachable()).toBe(true);
  host().network.online = true;

  host().workers.spawned[0]?.kill();
  await expect.poll(() => host().workers.spawned.length).toBe(2);
  await expect.poll(chatStatus).toBe(200);
  expect(provider.chat.calls.at(-1)?.headers.authorization).toBe('Bearer key-from-the-environment');
});

it('lends a sign-in while the keyring is locked, anew after a crash, and none once it opens', async () => {
  const provider = await signedInWithProvider();
  vi.stubEnv('DORVANE_LLM_URL', provider.url);
  const { encryption, workers } = host();
  writeFileSync(dataPath('sealing.key'), encryption.encrypt(Buffer.alloc(32, 1).toString('base64')));
  encryption.isLocked = true;
  await startLocalApi();
  const lent = credentials()?.token;
  expect([account()?.name, await chatStatus()]).toEqual(['Nora', 200]);

  workers.spawned[0]?.kill();
  await expect.poll(() => credentials()?.token).not.toBe(lent);
  expect([(await refreshAccount())?.name, await chatStatus()]).toEqual(['Nora', 200]);
  const again = credentials()?.token;

  encryption.isLocked = false;
  await expect.poll(() => credentials()?.token).not.toBe(again);
  await expect.poll(chatStatus).toBe(200);
});

it('ends the keys of assistants once another program has the address that they are sent to', async () => {
  await signedInWithProvider();
  await startLocalApi();
  const keys = async () => (await (await call('/api/mcp/tokens')).json()).tokens;
  await call('/api/mcp/tokens', jsonRequest({ label: 'Laptop', scopes: ['read'] }));
  const port = Number(new URL(apiOrigin()).port);
  stopLocalApi();
  await startLocalApi();
  expect([new URL(apiOrigin()).port, (await keys()).length]).toEqual([String(port), 1]);

  stopLocalApi();
  const stranger = await vi.waitFor(() => serveOnLoopback(() => {}, port));
  onTestFinished(() => stranger.close());
  await startLocalApi();
  expect(await keys()).toEqual([]);
  expect(host().notifications.shown).toMatchObject([{ title: 'Connect your assistants again' }]);
});

it('starts nothing for a hosted API', async () => {
  vi.stubEnv('DORVANE_API_ORIGIN', 'http://127.0.0.1:1234/');
  await startLocalApi();
  expect([apiOrigin(), host().workers.spawned, localSetUp()]).toEqual(['http://127.0.0.1:1234', [], null]);
});

// Last, because a proxy stays in force for the rest of the process.
it("sends outside calls of both processes through the system's proxy, and reaches the local API directly", async () => {
  const provider = await signedInWithProvider();
  const providerPort = Number(new URL(provider.url).port);
  const proxied: string[] = [];
  // Whatever host it is asked for, this proxy goes to the provider.
  const proxy = await serveOnLoopback((incoming, outgoing) => {
    const { hostname, pathname } = new URL(incoming.url!);
    proxied.push(hostname);
    const options = { host: '127.0.0.1', port: providerPort, path: pathname, method: incoming.method };
    incoming.pipe(request(options, (answer) => answer.pipe(outgoing.writeHead(answer.statusCode!))));
  });
  proxy.server.on('connect', ({ url }, socket) => {
    proxied.push(url!.replace(/:\d+$/, ''));
    const onward = connect(providerPort, '127.0.0.1', () => socket.write('HTTP/1.1 200 OK\r\n\r\n'));
    socket.pipe(onward).pipe(socket);
    onTestFinished(() => void socket.destroy());
  });
  onTestFinished(() => proxy.server.close().closeAllConnections());

  for (const name of ['HTTPS_PROXY', 'HTTP_PROXY', 'NO_PROXY', 'DORVANE_LLM_URL']) {
    for (const spelling of [name, name.toLowerCase()]) vi.stubEnv(spelling, undefined);
  }
  host().network.resolveProxy = async (url?: string) =>
    url?.includes('127.0.0.1') ? 'DIRECT' : `PROXY 127.0.0.1:${proxy.port}`;
  seedProviders(dataPath(), { url: 'http://provider.invalid/v1' });
  await startNetwork();
  await proxyInForce();
  await startLocalApi();

  expect(await chatStatus()).toBe(200);
  expect((await fetch('http://outside.invalid/')).status).toBe(404);
  await expect(fetch('http://[::1]:2/')).rejects.toThrow();
  expect(proxied).toEqual(['provider.invalid', 'outside.invalid']);
});
