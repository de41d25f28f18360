// Remote tool servers, with a peer made with the official SDK.
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { startSdkServer } from '../../../../../test/support/mcp/sdk-server.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { said } from '../../../../shared/language/said.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { toolTimeout } from '../../../agent/tools/registry.ts';
import { registerMcp } from '../register.ts';
import { callMcpTool } from '../servers/call.ts';
import { findMcpTool, mcpTools } from '../servers/offers.ts';
import { startMcpServers, stopMcpServers } from '../servers/servers.ts';
import { loadSecrets, saveSecrets } from '../connectors/secrets.ts';

const host = useFakeHost();
let peer: Awaited<ReturnType<typeof startSdkServer>>;
let page: PageBridge;

beforeEach(() => {
  registerMcp();
  page = host().openPage();
  // The browser that agrees at once.
  host().shell.openExternal = async (url) => void fetch(url);
});
afterEach(async () => {
  await stopMcpServers();
  await peer.close();
});

async function addPeer(options?: Parameters<typeof startSdkServer>[0]) {
  peer = await startSdkServer(options);
  const { connectors, id = '' } = await page.mcpConnectors.add({ url: peer.url, name: 'Peer' });
  return { id, connector: connectors.at(-1)! };
}

test('a server is added by its address, and its tools follow their switches without a new connection', async () => {
  const { id, connector } = await addPeer();
  expect(connector).toMatchObject({ name: 'peer', state: 'connected', version: '2.0.0', auth: 'oauth' });
  expect(await page.mcpConnectors.add({ url: `${peer.url}#again` })).toMatchObject({
    ok: false,
    message: said('That server is already connected.'),
  });
  expect(mcpTools().map(({ name, asks }) => [name, asks])).toEqual([
    ['mcp.peer.look', false],
    ['mcp.peer.wipe', true],
    ['mcp.peer.work', false],
  ]);
  // Its own limits decide, not the run loop's minute.
  expect(toolTimeout('mcp.peer.work')).toBe(null);

  await page.mcpConnectors.setTool({ id, tool: 'wipe', ask: false });
  await page.mcpConnectors.setTool({ id, tool: 'look', enabled: false });
  expect([findMcpTool('mcp.peer.wipe')?.asks, findMcpTool('mcp.peer.look')]).toEqual([true, undefined]);

  peer.expireSessions();
  expect(await callMcpTool('mcp.peer.wipe', {})).toEqual({ ok: true, text: 'wipe is done' });
  const stop = new AbortController();
  const onProgress = vi.fn(() => stop.abort());
  expect(await callMcpTool('mcp.peer.work', {}, { signal: stop.signal, onProgress })).toEqual({
    ok: false,
    text: 'FAILED: Stopped.',
  });
  expect(onProgress).toHaveBeenCalledWith({ progress: 1, total: 4, message: 'A quarter is done' });
  await vi.waitFor(() => expect(peer.events).toEqual(['wipe', 'work', 'cancelled']));

  await page.mcpConnectors.remove(id);
  expect([getSettings().mcpServers, mcpTools()]).toEqual([[], []]);
});

test('a sign-in is renewed once for all who wait, and one that was ended asks for the user', async () => {
  const { id, connector } = await addPeer({ signIn: true });
  expect(connector).toMatchObject({ state: 'needs_sign_in', error: null, signedIn: false });
  expect(await page.mcpConnectors.signIn({ id })).toMatchObject({
    ok: true,
    connectors: [{ state: 'connected' }],
  });

  const secrets = loadSecrets(id)!;
  saveSecrets(id, { ...secrets, tokens: { ...secrets.tokens!, expires_at: Date.now() + 59_000 } });
  const calls = [1, 2].map(() => callMcpTool('mcp.peer.look', {}));
  expect(await Promise.all(calls)).toMatchObject([{ ok: true }, { ok: true }]);
  expect(peer.signIns.refreshes).toBe(1);
  const sealed = readFileSync(dataPath('mcp-connectors.sealed'), 'latin1');
  expect(peer.signIns.given.filter((token) => sealed.includes(token))).toEqual([]);

  peer.signIns.end({ all: true });
  expect(await callMcpTool('mcp.peer.look', {})).toEqual({
    ok: false,
    text: 'FAILED [SIGN_IN]: peer needs the user to sign in again (Integrations → Custom connectors). Tell them in one sentence.',
  });
  expect([await page.mcpConnectors.list(), mcpTools()]).toMatchObject([[{ state: 'needs_sign_in' }], []]);

  // The client that is registered already serves again.
  expect(await page.mcpConnectors.signIn({ id })).toMatchObject({ ok: true });
  await page.mcpConnectors.signOut(id);
  expect(await page.mcpConnectors.signIn({ id })).toMatchObject({ ok: true });
  expect(peer.signIns.registered).toBe(1);
});

test('a call that the server forbids leaves its other tools as they are', async () => {
  await addPeer({ signIn: false, forbids: 'wipe' });
  expect(await callMcpTool('mcp.peer.wipe', {})).toEqual({
    ok: false,
    text: 'FAILED: peer refused this call: Only owners may do this',
  });
  expect(await callMcpTool('mcp.peer.look', {})).toMatchObject({ ok: true });
});

test.each([
  ['wipe', /may have gone through all the same/],
  ['look', /Check the address and your connection\.$/],
])('a lost answer leaves it open whether something was done, unless "%s" only reads', async (loses, text) => {
  await addPeer({ loses });
  expect(await callMcpTool(`mcp.peer.${loses}`, {})).toEqual({
    ok: false,
    text: expect.stringMatching(text),
  });
});

test('a server that was removed, or switched off, while its sign-in was open stays away', async () => {
  const { id } = await addPeer({ signIn: true });
  function signInDuring(change: () => Promise<unknown>) {
    host().shell.openExternal = async (url) => {
      await change();
      void fetch(url);
    };
    return page.mcpConnectors.signIn({ id });
  }
  const off = await signInDuring(() => page.mcpConnectors.toggle({ id, enabled: false }));
  expect([off.connectors, mcpTools()]).toMatchObject([[{ state: 'off', signedIn: true }], []]);
  const removed = await signInDuring(() => page.mcpConnectors.remove(id));
  expect(removed).toEqual({ ok: false, message: said('No such server.'), connectors: [] });
  expect([mcpTools(), loadSecrets(id)]).toEqual([[], null]);
});

test('a key is sent as the server wants it, and a wrong one is told', async () => {
  const { id } = await addPeer({ signIn: true });
  const [connector] = await page.mcpConnectors.setKey({ id, apiKey: ' no such key ' });
  expect(connector).toMatchObject({ auth: 'bearer', state: 'needs_sign_in', signedIn: true });
  expect(connector?.error).toEqual(said('The server did not accept this key.'));
  expect((await page.mcpConnectors.setKey({ id, apiKey: '' }))[0]).toMatchObject({
    auth: 'bearer',
    signedIn: false,
  });

  const headers: unknown[] = [];
  peer.server.prependListener('request', (request) => headers.push(request.headers));
  const own = await page.mcpConnectors.add({
    url: `${peer.url}?own`,
    auth: 'bearer',
    authHeader: 'X-Api-Key',
    apiKey: 'k1',
  });
  expect(own.connectors.at(-1)?.id).toBe(own.id);
  expect(headers[0]).toMatchObject({ 'x-api-key': 'k1' });
  expect(headers[0]).not.toHaveProperty('authorization');
});

test('a server that cannot be reached says so, and is connected once it can', async () => {
  peer = await startSdkServer();
  let isDown = true;
  peer.server.prependListener('request', ({ socket }) => {
    if (isDown) socket.destroy();
  });
  await startMcpServers([
    { id: 'a', name: 'gone', command: '', args: [], enabled: true, url: peer.url, auth: 'none' },
  ]);
  expect(await page.agent.mcp.status()).toEqual([
    {
      name: 'gone',
      running: false,
      tools: 0,
      error: said('Dorvane could not reach this server. Check the address and your connection.'),
    },
  ]);
  isDown = false;
  await vi.waitFor(() => expect(findMcpTool('mcp.gone.look')).toBeDefined(), { timeout: 20_000 });
});

test('another try takes the place of a sign-in that a server has turned down without a word', async () => {
  const { id } = await addPeer({ signIn: true });
  const opened: string[] = [];
  host().shell.openExternal = async (url) => void opened.push(url);
  const first = page.mcpConnectors.signIn({ id });
  await vi.waitUntil(() => opened.length === 1);
  const back = URL.parse(opened[0]!)!.searchParams.get('redirect_uri')!;
  // Any page can send this, so it ends nothing.
  await fetch(`${back}?error=access_denied`);

  host().shell.openExternal = async (url) => void fetch(url);
  expect(await page.mcpConnectors.signIn({ id })).toMatchObject({ ok: true });
  expect(await first).toMatchObject({ ok: true });
});
