// The tools that ask public services, against a server that plays them all.
import type { IncomingMessage, ServerResponse } from 'node:http';
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { USERNAME_SITES } from '../handles/sites.ts';
import { classifyProfile, cleanHandle } from '../handles/profiles.ts';
import { usernameCheck } from '../handles/username-check.ts';
import { archive } from './archive.ts';
import { captureDate, parseAvailable, parseCdx, spreadOut } from './captures.ts';
import { CertificateLog } from './certificate-log.ts';
import { domainLookup } from './domain-lookup.ts';
import { normaliseDomain, parseRdap } from './domain-record.ts';
import { fetchJson, fetchText } from './fetch-text.ts';

type Answer = string | { status: number; body?: string; headers?: Record<string, string> } | null;

/** By "host/path" and query. Null never ends its body. */
let answer: (address: string, request: IncomingMessage) => Answer | Promise<Answer>;
let open = new Set<ServerResponse>();
let mostOpen = 0;
let origin = '';

beforeEach(async () => {
  open = new Set();
  mostOpen = 0;
  const server = await serveOnLoopback(async (request, response) => {
    open.add(response);
    mostOpen = Math.max(mostOpen, open.size);
    response.on('close', () => open.delete(response));
    const given = await answer(request.url?.slice(1) ?? '', request);
    if (given === null) return void response.write('{"begun":');
    const {
      status,
      body = '',
      headers = {},
    } = typeof given === 'string' ? { status: 200, body: given } : given;
    response.writeHead(status, headers).end(body);
  });
  ({ origin } = server);
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', origin);
  return () => server.close();
});

const signal = () => new AbortController().signal;

describe('a request', () => {
  const ask = (options = {}) => fetchText(`${origin}/x`, { signal: signal(), timeoutMs: 500, ...options });

  it('has a limit on its time and its size, and gives redirects as they are when asked to', async () => {
    answer = () => null;
    expect(await ask()).toEqual({ ok: false, why: 'no answer within 1s' });
    answer = () => 'a'.repeat(1_000_001);
    expect(await ask({ maxBytes: 1_000_000 })).toEqual({ ok: false, why: 'the answer was larger than 1 MB' });
    answer = (address) =>
      address === 'x' ? { status: 301, headers: { location: '/there' } } : `at ${address}, ضيف`;
    expect(await ask({ redirect: 'manual' })).toMatchObject({ ok: true, status: 301 });
    expect(await ask()).toEqual({ ok: true, status: 200, body: 'at there, ضيف' });
    expect(await ask({ signal: AbortSignal.abort() })).toEqual({ ok: false, why: 'cancelled' });
    expect(await fetchText('http://127.0.0.1:1/', { signal: signal(), timeoutMs: 500 })).toMatchObject({
      why: expect.stringMatching(/^network error \(\w/),
    });
  });

  it('names the program, and its site only where there is one', async () => {
    const agents: unknown[] = [];
    answer = (_address, { headers }) => (agents.push(headers['user-agent']), '');
    vi.stubEnv('DORVANE_SITE_ORIGIN', undefined);
    await ask();
    vi.stubEnv('DORVANE_SITE_ORIGIN', 'https://dorvane.test');
    await ask();
    expect(agents).toEqual([
      'Dorvane/0.9 (desktop research assistant)',
      'Dorvane/0.9 (desktop research assistant; +https://dorvane.test)',
    ]);
  });

  it.each<[Answer, object]>([
    [{ status: 404 }, { ok: true, status: 404, json: undefined }],
    [
      { status: 404, body: '<p>no' },
      { ok: false, why: 'the service answered 404 with something that is not JSON', status: 404 },
    ],
    [
      { status: 502, body: '{}' },
      { ok: false, why: 'the service answered 502', status: 502 },
    ],
  ])('for JSON: %o', async (given, result) => {
    answer = () => given;
    expect(await fetchJson(`${origin}/x`, { signal: signal(), timeoutMs: 500 })).toEqual(result);
  });
});

describe('the archive', () => {
  const HEADER = ['timestamp', 'original', 'statuscode'];
  const rows = (...stamps: string[]) =>
    JSON.stringify([HEADER, ...stamps.map((at) => [at, 'http://a.test/', '200'])]);

  it('reads rows with and without names, and an availability answer', () => {
    expect(parseCdx([['20200102', 'http://a.test/'], ['2020', 'x'], 'junk'])).toEqual([
      { timestamp: '20200102', url: 'http://a.test/', status: '-' },
    ]);
    expect(
      parseCdx([
        ['statuscode', 'timestamp'],
        ['404', '20200102'],
      ]),
    ).toMatchObject([{ status: '404' }]);
    const closest = {
      timestamp: '20200102030405',
      url: 'http://web.archive.org/web/20200102030405if_/http://a.test/',
    };
    expect(parseAvailable({ archived_snapshots: { closest } })).toMatchObject({ url: 'http://a.test/' });
    expect(parseAvailable({ archived_snapshots: { closest: { ...closest, available: false } } })).toBeNull();
    expect(captureDate('20200102')).toBe('2020-01-02 00:00 UTC');
    expect(spreadOut([1, 2, 3, 4, 5, 6, 7, 8, 9, 10], 6)).toEqual([1, 3, 5, 6, 8, 10]);
  });

  it('shows the first, the last and the nearest capture', async () => {
    answer = (address) => {
      if (address.startsWith('archive.org/wayback/available')) return '{"archived_snapshots":{}}';
      if (address.includes('collapse=digest')) return rows('20010203', '20050101', '20100101');
      return address.includes('fastLatest') ? rows('20240102030405') : '[]';
    };
    const { text } = await archive({ url: 'a.test/x', date: '2003-05' }, toolContext());
    expect(text.replaceAll(origin, '').split('\n')).toEqual([
      'Wayback Machine (web.archive.org) for a.test/x:',
      'first capture: 2001-02-03 00:00 UTC (HTTP 200) — /web.archive.org/web/20010203/http://a.test/',
      'last capture:  2024-01-02 03:04 UTC (HTTP 200) — /web.archive.org/web/20240102030405/http://a.test/',
      'captures with different content: 3 — a page that never changed is captured often but counted once',
      'across the years:',
      '- 2001-02-03 (HTTP 200) /web.archive.org/web/20010203/http://a.test/',
      '- 2005-01-01 (HTTP 200) /web.archive.org/web/20050101/http://a.test/',
      '- 2010-01-01 (HTTP 200) /web.archive.org/web/20100101/http://a.test/',
      'nothing captured near 2003-05',
      expect.stringMatching(/^page\.read a snapshot/),
    ]);
  });

  it('never takes a refusal for an empty history', async () => {
    answer = () => ({ status: 429, body: '[]' });
    expect((await archive({ url: 'a.test' }, toolContext())).text).toMatch(
      /^FAILED: the Wayback Machine did not answer — the service answered 429\. HINT/,
    );
    answer = (address) => (address.includes('fastLatest') ? rows('20240102') : { status: 403 });
    const { text } = await archive({ url: 'a.test', date: '2003' }, toolContext());
    expect(text).toMatch(/^\(the full capture list did not load — the service answered 403;/);
    expect(text).toContain('closest to 2003: not available — the service answered 403');
    answer = () => '[]';
    expect((await archive({ url: 'a.test' }, toolContext())).text).toMatch(
      /has no captures of a\.test\.\nHINT/,
    );
    expect((await archive({ url: 'a.test', date: '2003-13' }, toolContext())).ok).toBe(false);
  });
});

describe('a domain', () => {
  it.each([
    ['https://www.Example.com:8080/a?b', 'example.com'],
    ['مثال.إختبار.', 'مثال.إختبار'],
    ['localhost', null],
    ['a.b', null],
    ['-a.com', null],
    ['192.168.0.1', null],
  ])('%s: %s', (text, domain) => expect(normaliseDomain(text)).toBe(domain));

  it('is shown by what each source says, and a source that fails says why', async () => {
    answer = (address) => {
      if (address.startsWith('rdap.org')) return { status: 404, body: '{}' };
      if (address.startsWith('web.archive.org')) return { status: 403, body: '[]' };
      return JSON.stringify([
        {
          not_before: '2020-05-01T00:00:00',
          issuer_name: 'C=US, O="Trust, Inc", CN=x',
          common_name: 'a.test',
        },
        {
          not_before: '2019-05-01T00:00:00',
          issuer_name: "C=US, O=Let's Encrypt",
          name_value: 'b.test\nc.test',
        },
        { not_before: 'soon' },
      ]);
    };
    expect(
      (await domainLookup({ url: 'http://a.test' }, toolContext())).text.split('\n').slice(0, 4),
    ).toEqual([
      'a.test:',
      'Registration (RDAP): not available — the registry has no record — it is not registered, or its registry does not offer RDAP',
      "First HTTPS certificate (crt.sh, certificate transparency logs): 2019-05-01, issued by Let's Encrypt for b.test — 3 certificates logged in all",
      'First Wayback Machine capture: not available — the service answered 403',
    ]);
    answer = () => ({ status: 500 });
    expect((await domainLookup({ domain: 'a.test' }, toolContext())).text).toMatch(
      /^FAILED: none of the registry, crt\.sh or the Wayback Machine answered for a\.test \(the service answered 500\)/,
    );
  });

  it('has a registration with dates, name servers and a registrar', () => {
    const events = [
      { eventAction: 'Registration', eventDate: '1995-08-14T04:00:00Z' },
      { eventAction: 'last changed', eventDate: '2024-01-01' },
    ];
    const vcardArray = [
      'vcard',
      [
        ['version', {}, 'text', '4.0'],
        ['fn', {}, 'text', ' Names Ltd '],
      ],
    ];
    const publicIds = [{ identifier: 376 }];
    const record = { status: ['active'], events, nameservers: [{ ldhName: 'NS1.A.TEST' }, {}] };
    expect(parseRdap({ ...record, entities: [{ roles: ['registrar'], vcardArray, publicIds }] })).toEqual({
      status: ['active'],
      nameservers: ['ns1.a.test'],
      created: '1995-08-14T04:00:00Z',
      updated: '2024-01-01',
      expires: undefined,
      registrar: 'Names Ltd',
    });
    expect(parseRdap({ entities: [{ roles: ['registrar'], publicIds }] }).registrar).toBe(
      'IANA registrar 376',
    );
  });

  it('has a certificate log that is read in pieces, wherever they end', () => {
    const entries = Array.from({ length: 9000 }, (_, at) => ({
      not_before: `${2025 - (at % 17)}-01-01`,
      common_name: `},{"${at}`,
    }));
    const text = ` ${JSON.stringify(entries)}`;
    const log = new CertificateLog();
    for (let at = 0; at < text.length; at += 9973) log.take(text.slice(at, at + 9973));
    expect(log.end()).toBe(true);
    expect(log.earliestCertificate()).toMatchObject({ date: '2009-01-01', name: '},{"16', count: 9000 });
    const broken = new CertificateLog();
    broken.take('[{"a":1},');
    expect(broken.end()).toBe(false);
  });
});

describe('a handle', () => {
  const check = async (args: object, context = toolContext()) =>
    (await usernameCheck({ username: '@@jane.doe', ...args }, context)).text;

  it('is read out of an address, and may not lead elsewhere', () => {
    const texts = [
      '@@jane',
      'https://x.test/u/@jane_d',
      'two words',
      'a'.repeat(41),
      'https://x.test/jane/',
      '..',
    ];
    expect(texts.map(cleanHandle)).toEqual(['jane', 'jane_d', null, null, null, null]);
  });

  it('is found, missing or unknown, by what each site answers', async () => {
    const asked: string[] = [];
    answer = (address) => {
      asked.push(address);
      if (address.includes('x.com')) return '{"reason":"taken"}';
      if (address.includes('pinterest')) return { status: 301 };
      if (address.includes('github')) return { status: 429 };
      if (address.includes('snapchat')) return 'Jane (@JANE.DOE)';
      if (address.includes('medium')) return 'Medium member since';
      return { status: 302, headers: { location: 'https://elsewhere.test/' } };
    };
    const sites = [
      'x (twitter)',
      'pinterest',
      'https://github.com/',
      'snapchat',
      'medium',
      'vimeo',
      'reddit',
      'imgur',
    ];
    vi.stubEnv('DORVANE_IMGUR_CLIENT_ID', '');
    expect((await check({ sites })).split('\n').slice(0, -1)).toEqual([
      'Public profiles at the exact handle "jane.doe" (7 sites asked):',
      'FOUND (3):',
      '- X (Twitter): https://x.com/jane.doe (the name is taken — the account may be suspended or private)',
      '- Snapchat: https://www.snapchat.com/@jane.doe',
      '- Medium: https://medium.com/@janedoe',
      'NOT FOUND (1): Pinterest',
      'UNKNOWN — blocked, rate-limited or did not answer (3):',
      '- GitHub (rate-limited): https://github.com/jane.doe',
      '- Imgur (not asked: DORVANE_IMGUR_CLIENT_ID is not set): https://imgur.com/user/jane.doe/about',
      '- Vimeo (answered 302): https://vimeo.com/jane.doe',
      'CHECK BY HAND — these sites cannot be checked without signing in or a browser, so no answer is given:',
      '- Reddit: https://www.reddit.com/user/jane.doe',
    ]);
    expect(asked).toContain('medium.com/@janedoe/about');
    expect(await check({ sites: ['nowhere'] })).toMatch(/^FAILED: none .* Known: TikTok, .*, Letterboxd$/);
  });

  it('is unknown where an answer shows both signs', () => {
    const site = USERNAME_SITES.find(({ name }) => name.startsWith('X '))!;
    const taken = '"reason":"taken"';
    expect(classifyProfile(site, 'jane', 200, `${taken} "reason":"available"`)).toBe('unknown');
    expect(classifyProfile(site, 'jane', 200, taken)).toBe('found');
  });

  test('is asked about on eight sites at a time, and Stop ends them all', async () => {
    const lines = consoleLines();
    answer = () => null;
    const stop = new AbortController();
    const checking = check({}, toolContext({ signal: stop.signal }));
    await expect.poll(() => open.size).toBe(8);
    stop.abort();
    expect(await checking).toBe('FAILED: cancelled');
    await expect.poll(() => open.size).toBe(0);
    answer = () => ({ status: 404 });
    await check({});
    expect(mostOpen).toBeLessThanOrEqual(8);
    expect(lines.join()).not.toContain('jane');
  });
});
