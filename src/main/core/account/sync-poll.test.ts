import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { nextSyncMs, readSyncAnswer, type SyncAnswer, syncPath } from '../../../shared/account/sync.ts';
import { forgetCredentials, save } from './credentials.ts';
import { registerSyncClient, syncSoon, unregisterSyncClient } from './sync-poll.ts';

useFakeHost();
const signIn = () => save({ token: 't', expiresAt: null, account: { id: '1', email: 'a@b' } });
const LINKED = { telegram: { linked: true, pending: 2 } };

let replies: Response[];
let asked: { second: number; path: string; etag: string | null }[];
let heard: (SyncAnswer | null)[];

// Hours pass in these tests, so the clock and the network are both played.
beforeEach(() => {
  vi.useFakeTimers();
  const start = Date.now();
  [replies, asked, heard] = [[], [], []];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const { url, headers } = new Request(input, init);
    asked.push({
      second: (Date.now() - start) / 1000,
      path: url.replace(/.*\/api/, ''),
      etag: headers.get('if-none-match'),
    });
    return replies.shift() ?? Response.json(LINKED, { headers: { etag: 'v1' } });
  });
  signIn();
  registerSyncClient({ name: 'claude', onSync: () => Promise.reject(new Error('broken client')) });
  registerSyncClient({
    name: 'telegram',
    onSync: async (answer) => void heard.push(answer),
    params: () => ({ telegramEnabled: true, device: 'abc-123' }),
    watching: () => true,
  });
});

afterEach(() => {
  for (const name of ['claude', 'telegram']) unregisterSyncClient(name);
  vi.useRealTimers();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const status = (code: number, headers = {}) => new Response(null, { status: code, headers });

it('backs off after failures, reuses an unchanged answer, and forgets it while signed out', async () => {
  replies = [status(500), status(500), status(500), Response.json(LINKED, { headers: { etag: 'v1' } })];
  replies.push(status(304, { 'x-dorvane-next': '90000' }));
  await pass(300);
  forgetCredentials();
  await pass(100);
  signIn();
  await pass(290);

  expect(asked.map(({ second }) => second)).toEqual([20, 50, 110, 230, 290, 680]);
  expect(asked.map(({ etag }) => etag)).toEqual([null, null, null, null, 'v1', null]);
  expect(asked[0]?.path).toBe('/sync?tg=1&device=abc-123');
  expect(heard).toMatchObject([LINKED, { ...LINKED, next: 90_000 }, LINKED]);
});

it('lets clients poll for themselves for six hours after a 404', async () => {
  replies = [status(404)];
  await pass(6 * 3600);
  expect([asked.length, heard.length, heard.some(Boolean)]).toEqual([1, 360, false]);
  await pass(20);
  expect(heard.at(-1)).toMatchObject(LINKED);
});

it('stays stopped when its last client leaves during a poll', async () => {
  unregisterSyncClient('claude');
  registerSyncClient({ name: 'telegram', onSync: async () => unregisterSyncClient('telegram') });
  syncSoon(0);
  await pass(3600);
  expect(asked.map(({ second }) => second)).toEqual([0.25]);
});

it.each([
  [{ signedIn: false, failures: 4 }, 300_000],
  [{ failures: 4, serverNextMs: 900_000 }, 240_000],
  [{ failures: 2000 }, 600_000],
  [{ busy: true, serverNextMs: 1000 }, 5000],
  [{ serverNextMs: 3_600_000 }, 1_800_000],
  [{ lastActivityAt: 1e9 - 600_000 }, 15_000],
  [{ lastActivityAt: 1e9 - 7_200_000 }, 30_000],
  [{ watching: false, lastActivityAt: 1e9 }, 1_800_000],
])('waits, given %o, for %i ms', (facts, delay) => {
  expect(nextSyncMs({ now: 1e9, lastActivityAt: 0, busy: false, watching: true, ...facts })).toBe(delay);
});

it('trusts nothing of an answer or a device id that has the wrong shape', () => {
  expect(
    readSyncAnswer({ telegram: { linked: 'true', pending: -3 }, claude: { pending: 2.7 } }, '45000'),
  ).toEqual({
    telegram: { linked: false, pending: 0 },
    claude: { active: false, pending: 2 },
    next: 45_000,
  });
  expect(syncPath(null, 'a'.repeat(65))).toBe('/api/sync');
});
