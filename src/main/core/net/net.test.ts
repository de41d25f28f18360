import { Agent, getGlobalDispatcher, setGlobalDispatcher } from 'undici';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';
import { outsideAddress } from './addresses.ts';
import { trustSystemCertificates } from './certificates.ts';
import { HostCache, toAddress } from './connect/host-cache.ts';
import { racingConnector } from './connect/racing-connector.ts';
import { heedNetworkDate, onDateAgreed } from './network-date.ts';
import { createPool } from './pool.ts';
import { ALWAYS_DIRECT, applySystemProxy, proxyFromPac } from './proxy.ts';
import { linkEstimate, noteTransfer, resetTransfers, waitBudgetMs } from './transfer-budget.ts';
import { installApiVersionHeader } from './version-header.ts';
import { createWarmer } from './warmer.ts';

afterEach(() => vi.useRealTimers());

describe('proxy', () => {
  it.each([
    ['SOCKS5 a:1; proxy b:2', 'http://b:2', 'system proxy b:2'],
    ['HTTPS b:2; DIRECT', 'https://b:2', 'system proxy b:2 (https)'],
    ['PROXY; DIRECT; PROXY b:2', null, 'the system says direct'],
    ['socks5 a:1', null, 'a SOCKS proxy, which this cannot use; going direct'],
    ['x'.repeat(100), null, `unrecognised proxy answer "${'x'.repeat(60)}"; going direct`],
    [' ', null, 'no answer; going direct'],
  ])('reads %j', (answer, proxy, why) => expect(proxyFromPac(answer)).toEqual({ proxy, why }));

  it('prefers the environment, and keeps loopback direct', async () => {
    const [resolve, apply] = [vi.fn(), vi.fn(() => true)];
    await applySystemProxy(resolve, '', { http_proxy: 'http://p:1', NO_PROXY: 'intranet' }, apply);
    expect(resolve).not.toHaveBeenCalled();
    const NO_PROXY = `intranet,${ALWAYS_DIRECT}`;
    expect(apply).toHaveBeenCalledWith({ HTTP_PROXY: 'http://p:1', HTTPS_PROXY: 'http://p:1', NO_PROXY });
  });

  it.each([
    [{}, 'could not apply the system proxy (no answer); going direct'],
    [{ HTTPS_PROXY: 'http://me:secret@bad host' }, 'proxy "http://bad host" is not a URL; going direct'],
    [{ HTTPS_PROXY: 'http://p:1' }, 'this runtime cannot route fetch through a proxy; going direct'],
  ])('goes direct given %o', async (env, why) => {
    const resolve = () => Promise.reject(new Error('no answer'));
    expect(await applySystemProxy(resolve, '', env, () => undefined)).toEqual({ proxy: null, why });
  });
});

it('adds only the certificates that are new', () => {
  const setDefaultCACertificates = vi.fn();
  const trust = (system: string[]) =>
    trustSystemCertificates({
      getCACertificates: (store) => (store === 'system' ? system : ['a']),
      setDefaultCACertificates,
    });
  expect([trust(['a']), trust(['b', 'a']), trustSystemCertificates({})]).toEqual([
    { added: 0 },
    { added: 1 },
    null,
  ]);
  expect(setDefaultCACertificates.mock.calls).toEqual([[['a', 'b']]]);
});

it('points one outside address, or all of them, elsewhere', () => {
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', 'http://127.0.0.1:5');
  vi.stubEnv('DORVANE_ADDRESS_DNS_CLOUDFLARE', 'http://127.0.0.1:6/dns');
  expect(outsideAddress('dnsGoogle')).toBe('http://127.0.0.1:5/8.8.8.8/resolve');
  expect(outsideAddress('dnsCloudflare')).toBe('http://127.0.0.1:6/dns');
});

it("marks only the product API's requests with the version, and reports a demand for a newer one", async () => {
  const server = await serveOnLoopback(({ url = '', headers }, response) => {
    if (url.includes('old'))
      response.writeHead(426).end(url.endsWith('named') ? '{"minAppVersion":"2.0.0"}' : '');
    else response.end(headers['x-dorvane-version']);
  });
  onTestFinished(server.close);
  const demands: unknown[] = [];
  const api = `${server.origin}/api`;
  onTestFinished(
    installApiVersionHeader(
      () => api,
      '1.2.3',
      (minimum) => demands.push(minimum),
    ),
  );
  const text = async (input: string | Request) => (await fetch(input)).text();

  expect(await text(`${api}/x`)).toBe('1.2.3');
  expect(await text(new Request(`${api}/x`, { headers: { 'x-dorvane-version': 'mine' } }))).toBe('mine');
  expect(await text(`${api}-other/x`)).toBe('');
  expect(await text(`${api}/old-named`)).toContain('2.0.0');
  await text(`${api}/old`);
  await expect.poll(() => demands).toEqual(['2.0.0', null]);
});

it('takes the date from the answers of others, and not from those of this computer', async () => {
  let date = new Date();
  const server = await serveOnLoopback((_request, response) =>
    response.setHeader('Date', date.toUTCString()).end(),
  );
  onTestFinished(server.close);
  const hosts = new HostCache(async () => [toAddress('127.0.0.1')]);
  const [before, pool] = [getGlobalDispatcher(), createPool(Agent, racingConnector({ hosts }))];
  setGlobalDispatcher(pool);
  onTestFinished(async () => {
    setGlobalDispatcher(before);
    await pool.destroy();
  });
  const agreed = vi.fn();
  onTestFinished(onDateAgreed(agreed));
  onTestFinished(heedNetworkDate());

  const outside = `http://mail.test:${server.port}/`;
  await fetch(server.origin);
  date = new Date(Date.now() - 400 * DAY_MS);
  await fetch(outside);
  expect(agreed).not.toHaveBeenCalled();
  date = new Date();
  await fetch(outside);
  expect(agreed).toHaveBeenCalledOnce();
});

it('warms two connections while the user is active, and none without an origin', () => {
  vi.useFakeTimers();
  const fetched = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'));
  let origin = '';
  const warmer = createWarmer(() => origin);
  const state = () => [fetched.mock.calls.length, warmer.active()];

  warmer.preconnect();
  expect(state()).toEqual([0, false]);
  origin = 'http://127.0.0.1:5';
  warmer.preconnect();
  warmer.preconnect();
  expect(state()).toEqual([2, true]);
  vi.advanceTimersByTime(600_000);
  expect(state()).toEqual([2 + 7 * 2, false]);
});

describe('transfer budgets', () => {
  const KIB = 1024;
  beforeEach(resetTransfers);

  it('starts from the usual rate', () => {
    expect([waitBudgetMs('whole', 100 * KIB), waitBudgetMs('whole', KIB * KIB)]).toEqual([15_000, 31_744]);
  });

  it('learns the latency and the rate, and gives a failing link the ceiling', () => {
    noteTransfer(1000, 500, true);
    noteTransfer(10 * KIB, 1500, true);
    noteTransfer(10 * KIB, 2500, true);
    noteTransfer(KIB, Infinity, false);
    noteTransfer(KIB, 0, false, Date.now() - 600_001);
    expect(linkEstimate()).toEqual({ samples: 3, slowMs: 2500, msPerKb: 200, failing: 0 });
    expect(waitBudgetMs('attempt', 20 * KIB)).toBe(9000);

    for (let count = 0; count < 3; count++) noteTransfer(KIB, 0, false);
    expect(waitBudgetMs('retry', 0)).toBe(15_000);
    for (let count = 0; count < 24; count++) noteTransfer(KIB, 10, true);
    expect(linkEstimate()).toMatchObject({ samples: 24, failing: 0 });
  });
});
