import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import https from 'node:https';
import net from 'node:net';
import { Agent, request } from 'undici';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { dataPath } from '../../store/data-folder.ts';
import { createPool } from '../pool.ts';
import { AddressBook } from './address-book.ts';
import { type Address, HostCache, orderAddresses, toAddress } from './host-cache.ts';
import { type ConnectRecord, describeConnects } from './ledger.ts';
import { dohLookup, PublicDns } from './public-dns.ts';
import { type ConnectorOptions, racingConnector } from './racing-connector.ts';

useFakeHost();

const HOST = 'api.dorvane.test';
const [GOOD, SILENT, CLOSED] = ['127.0.0.1', '127.0.0.2', '127.0.0.3'];
/** A pre-shared key gives a real handshake without a certificate. */
const KEY = Buffer.alloc(32, 1);

/** One port: HTTPS on GOOD, a listener that never says a word on SILENT, and nothing on CLOSED. */
async function startHosts() {
  const good = https.createServer({ pskCallback: () => KEY }, (_request, response) => response.end('hello'));
  await once(good.listen(0, GOOD), 'listening');
  const port = asNumber(asRecord(good.address()).port);
  const unanswered: net.Socket[] = [];
  const silent = net.createServer((socket) => unanswered.push(socket.on('error', () => {}).resume()));
  await once(silent.listen(port, SILENT), 'listening');
  onTestFinished(() => {
    good.close().closeAllConnections();
    silent.close();
  });

  const records: ConnectRecord[] = [];
  async function get(system: string[] | Error, options: Partial<ConnectorOptions> = {}): Promise<string> {
    const hosts = new HostCache(async () =>
      system instanceof Error ? Promise.reject(system) : system.map(toAddress),
    );
    const tls = { pskCallback: () => ({ psk: KEY, identity: 'test' }), checkServerIdentity: () => undefined };
    const onRecord = (record: ConnectRecord) => records.push(record);
    const dispatcher = createPool(
      Agent,
      racingConnector({ hosts, tls, onRecord, raceAfterMs: 20, ...options }),
    );
    onTestFinished(() => dispatcher.destroy());
    return (await request(`https://${HOST}:${port}/`, { dispatcher })).body.text();
  }
  return { get, records, unanswered };
}

/** Two resolvers: one that never answers, and one that gives `addresses`. */
async function publicDnsGiving(...addresses: string[]): Promise<PublicDns> {
  const Answer = [{ type: 5, data: 'alias.' }, ...addresses.map((data) => ({ type: 1, data }))];
  const resolver = await serveOnLoopback(({ url }, response) => {
    if (url === `/quick?name=${HOST}&type=A`) response.end(JSON.stringify({ Status: 0, Answer }));
  });
  onTestFinished(resolver.close);
  const endpoints = ['/slow', '/quick'].map((path) => ({
    url: resolver.origin + path,
    accept: '*/*',
    secondary: false,
  }));
  return new PublicDns(dohLookup({ endpoints, timeoutMs: 60_000 }));
}

describe('a connect', () => {
  it('races a first address that never answers, and closes the loser', async () => {
    const { get, records, unanswered } = await startHosts();
    expect(await get([SILENT, GOOD], { maxAttempts: 2 })).toBe('hello');
    expect(records).toMatchObject([{ host: HOST, attempts: 2, winner: 2, address: GOOD, dns: 'lookup' }]);
    await expect.poll(() => unanswered.map(({ destroyed }) => destroyed)).toEqual([true]);
    expect(describeConnects(records, Infinity)).toMatch(
      /^connect \d+ms \(1 opened, 1 raced, 1 while speaking\)$/,
    );
  });

  it('moves on at once from a refusal, and fails with the last error when all refuse', async () => {
    const { get, records } = await startHosts();
    expect(await get([CLOSED, GOOD], { raceAfterMs: 60_000 })).toBe('hello');
    await expect(get([CLOSED])).rejects.toMatchObject({ code: 'ECONNREFUSED' });
    expect(records[1]).toMatchObject({ attempts: 4, winner: 0, address: '' });
  });

  it('times out as the HTTP client would', async () => {
    const { get } = await startHosts();
    await expect(get([SILENT], { timeoutMs: 150 })).rejects.toMatchObject({
      name: 'ConnectTimeoutError',
      code: 'UND_ERR_CONNECT_TIMEOUT',
    });
  });

  it('takes the first public answer for our own host, and tries that address first on the next run', async () => {
    vi.stubEnv('DORVANE_DOMAIN', 'Dorvane.test');
    const { get, records } = await startHosts();
    const file = dataPath('net-addresses.json');
    const options = { publicDns: await publicDnsGiving(GOOD), publicAfterMs: 30 };

    await get([SILENT], { ...options, book: new AddressBook(file) });
    await get([SILENT], { ...options, book: new AddressBook(file), raceAfterMs: 60_000 });

    expect(records).toMatchObject([{ via: 'public' }, { via: 'remembered', attempts: 1 }]);
    expect(JSON.parse(readFileSync(file, 'utf8')).hosts[HOST]).toMatchObject({
      addresses: [GOOD],
      public: true,
    });
  });

  it("asks public DNS about no other host, and reports the system's error when it cannot help", async () => {
    const { get } = await startHosts();
    const lookup = vi.fn(() => Promise.reject(new Error('public failure')));
    for (const domain of ['ane.test', 'dorvane.test']) {
      vi.stubEnv('DORVANE_DOMAIN', domain);
      await expect(get(new Error('system failure'), { publicDns: new PublicDns(lookup) })).rejects.toThrow(
        'system',
      );
    }
    expect(lookup).toHaveBeenCalledOnce();
  });
});

describe('what is remembered', () => {
  it('serves a stale answer at once, and lets a late lookup fill the cache', async () => {
    let now = 0;
    const lookups: PromiseWithResolvers<Address[]>[] = [];
    const lookup = () => lookups[lookups.push(Promise.withResolvers()) - 1]!.promise;
    const cache = new HostCache(lookup, { now: () => now, timeoutMs: 5 });

    await expect(cache.resolve(HOST)).rejects.toMatchObject({ code: 'ETIMEOUT' });
    const joined = cache.resolve(HOST);
    lookups[0]?.resolve([toAddress(GOOD)]);
    expect((await joined).source).toBe('lookup');
    expect([(await cache.resolve(HOST)).source, lookups.length]).toEqual(['cache', 1]);

    now = 120_001;
    expect((await cache.resolve(HOST)).source).toBe('stale');
    lookups[1]?.reject(new Error('offline'));
    expect(await cache.refresh(HOST)).toEqual([toAddress(GOOD)]);
  });

  it('saves a repeated win once a day, and forgets what is old or withdrawn', () => {
    let now = 0;
    const file = dataPath('net-addresses.json');
    const reloaded = () => new AddressBook(file, () => now).get(HOST);
    const book = new AddressBook(file, () => now);

    for (now of [0, DAY_MS]) book.won(HOST.toUpperCase(), GOOD, true);
    expect(reloaded()?.at).toBe(0);
    now = 31 * DAY_MS;
    expect(reloaded()).toBeUndefined();
    book.won(HOST, GOOD, true);
    expect(reloaded()?.at).toBe(now);
    book.refreshed(HOST, [toAddress(CLOSED)]);
    expect(reloaded()).toBeUndefined();
  });

  it('interleaves the families, IPv4 first', () => {
    const ordered = orderAddresses(['::1', '::2', '::3', GOOD].map(toAddress));
    expect(ordered.map(({ address }) => address)).toEqual([GOOD, '::1', '::2', '::3']);
  });
});
