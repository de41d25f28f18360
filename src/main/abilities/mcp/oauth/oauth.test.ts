// The parts of a sign-in that a well-behaved server never shows. A whole one is in remote-servers.test.ts.
import { afterEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { parseWwwAuthenticate } from './challenge.ts';
import {
  authServerMetadataUrls,
  canonicalResource,
  discover,
  protectedResourceMetadataUrls,
  readAuthServer,
} from './discover.ts';
import { openLoopback, portOf } from './loopback-redirect.ts';
import { registrationRequest } from './registration.ts';
import { readCallback } from './sign-in.ts';
import { needsRefresh, refreshTokens, revokeTokens, tokenSetFrom } from './tokens.ts';

useFakeHost();
afterEach(() => vi.unstubAllEnvs());

const SERVER = 'https://Tools.example/mcp/?a=1#b';
const endpoints = {
  authorization_endpoint: 'https://sign.example/authorize',
  token_endpoint: 'https://sign.example/token',
};

/** A fetch that knows these documents and no others. */
const web = (documents: Record<string, unknown>) => ({
  fetchImpl: async (address: string) =>
    address in documents ? Response.json(documents[address]) : new Response('', { status: 404 }),
});

test('a challenge is read with its quoted values', () => {
  expect(parseWwwAuthenticate('Bearer Error="a \\"b\\"", scope = "x y",plain=z')).toEqual({
    scheme: 'bearer',
    params: { error: 'a "b"', scope: 'x y', plain: 'z' },
  });
  expect([parseWwwAuthenticate('Basic'), parseWwwAuthenticate(''), parseWwwAuthenticate(null)]).toEqual([
    { scheme: 'basic', params: {} },
    null,
    null,
  ]);
});

test('metadata is looked for in the order of the standards', () => {
  expect(canonicalResource(SERVER)).toBe('https://tools.example/mcp');
  const wellKnown = 'https://tools.example/.well-known/oauth-protected-resource';
  expect(protectedResourceMetadataUrls(SERVER, 'http://evil.example/m')).toEqual([
    `${wellKnown}/mcp`,
    wellKnown,
  ]);
  expect(authServerMetadataUrls('https://sign.example/a/')).toEqual([
    'https://sign.example/.well-known/oauth-authorization-server/a',
    'https://sign.example/.well-known/openid-configuration/a',
    'https://sign.example/a/.well-known/openid-configuration',
  ]);
  expect(authServerMetadataUrls('https://sign.example')).toHaveLength(2);
});

test("another server's metadata, and endpoints that are not secure, are not used", () => {
  const read = (more = {}) => readAuthServer({ ...endpoints, ...more }, 'https://sign.example');
  expect(read({ issuer: 'https://sign.example/' })).toMatchObject({ issuer: 'https://sign.example' });
  expect(read({ issuer: 'https://other.example' })).toBe(null);
  expect(read({ authorization_endpoint: 'http://sign.example/authorize' })).toBe(null);
  expect(read({ registration_endpoint: 'http://sign.example/r' })).not.toHaveProperty(
    'registration_endpoint',
  );
});

test.each([
  [{}, 'no_metadata'],
  [
    {
      'https://tools.example/.well-known/oauth-protected-resource': {
        resource: 'https://other.example/mcp',
        authorization_servers: [],
      },
    },
    'resource_mismatch',
  ],
  [
    {
      'https://tools.example/.well-known/openid-configuration': {
        ...endpoints,
        code_challenge_methods_supported: ['plain'],
      },
    },
    'no_pkce',
  ],
])('discovery that cannot go on ends with a code (%#)', async (documents, code) => {
  await expect(discover(SERVER, null, web(documents))).rejects.toMatchObject({ code });
});

test.each([
  ['error=access_denied&state=s', 'The sign-in was cancelled.'],
  ['error=x&error_description=Too+late', 'The server refused the sign-in (Too late).'],
  ['code=c&state=other', 'The sign-in answer did not match the request. Try again.'],
  ['code=c', 'The sign-in answer did not match the request. Try again.'],
  ['code=c&state=s&iss=https://evil.example', 'The sign-in answer came from a different server. Try again.'],
  ['state=s', 'The sign-in answer had no code. Try again.'],
])('the redirect "%s" is refused', (query, message) => {
  expect(() => readCallback(new URLSearchParams(query), 's', 'https://a.example')).toThrow(message);
});

test('tokens keep what the server leaves out, and are renewed a minute early', async () => {
  const before = { access_token: 'a', token_type: 'Bearer' as const, refresh_token: 'r', scope: 'x' };
  expect(tokenSetFrom({ access_token: 'b', expires_in: '3600' }, 1000, before)).toEqual({
    ...before,
    access_token: 'b',
    expires_at: 3_601_000,
  });
  expect(tokenSetFrom({ access_token: 'b', expires_in: 0 }, 0)).not.toHaveProperty('expires_at');
  expect(() => tokenSetFrom({ access_token: 'b', token_type: 'DPoP' }, 0)).toThrow('sent a "DPoP" token');
  expect([59_000, 61_000].map((expires_at) => needsRefresh({ ...before, expires_at }, 0))).toEqual([
    true,
    false,
  ]);
  expect(needsRefresh(before, Infinity)).toBe(false);

  const authServer = { issuer: '', ...endpoints };
  const client = {
    client_id: 'a b',
    client_secret: 'ü',
    redirect_uri: '',
    token_endpoint_auth_method: 'client_secret_basic',
  };
  const fetchImpl = vi.fn(async () => Response.json({ error: 'invalid_grant' }, { status: 400 }));
  const renewal = refreshTokens({ authServer, client, resource: 'https://a', tokens: before, fetchImpl });
  await expect(renewal).rejects.toMatchObject({
    code: 'invalid_grant',
    message: 'The server did not accept the sign-in (invalid_grant).',
  });
  expect(fetchImpl).toHaveBeenCalledWith(
    endpoints.token_endpoint,
    expect.objectContaining({
      headers: expect.objectContaining({ authorization: `Basic ${btoa('a+b:%C3%BC')}` }),
      body: 'grant_type=refresh_token&refresh_token=r&resource=https%3A%2F%2Fa',
    }),
  );

  const ends = 'https://sign.example/revoke';
  fetchImpl.mockResolvedValue(new Response(''));
  await revokeTokens({
    authServer: { ...authServer, revocation_endpoint: ends },
    client,
    tokens: before,
    fetchImpl,
  });
  expect(fetchImpl).toHaveBeenLastCalledWith(ends, expect.objectContaining({ body: 'token=r' }));
});

test('the server for the redirect takes the answer to its own sign-in, on the wanted port when that is free', async () => {
  const first = await openLoopback('s');
  expect(portOf(first.redirectUri)).toBe(first.port);
  const second = await openLoopback('s', first.port, { timeoutMs: 100 });
  expect(second.port).not.toBe(first.port);
  await expect(second.next).rejects.toMatchObject({ code: 'timeout' });

  expect((await fetch(first.redirectUri, { method: 'POST' })).status).toBe(404);
  for (const forged of ['', '?error=access_denied', '?code=c&state=other'])
    expect(await (await fetch(first.redirectUri + forged)).text()).toContain('<h1>Not connected</h1>');
  const page = await fetch(`${first.redirectUri}?error=access_denied&state=s`);
  expect([page.headers.get('cache-control'), await page.text()]).toEqual([
    'no-store',
    expect.stringContaining('<h1>Not connected</h1>'),
  ]);
  expect((await first.next).get('error')).toBe('access_denied');
  await expect(fetch(first.redirectUri)).rejects.toThrow();
});

test('a registration names a site only where there is one', () => {
  expect(registrationRequest('http://127.0.0.1:1/callback')).not.toHaveProperty('client_uri');
  vi.stubEnv('DORVANE_API_ORIGIN', 'https://dorvane.example');
  expect(registrationRequest('http://127.0.0.1:1/callback')).toMatchObject({
    client_uri: 'https://dorvane.example',
  });
});
