import { describe, expect, test } from 'vitest';
import type { PairingAttempt } from '../../../../shared/browser/helper-status.ts';
import { adviseOnPairing, decideConnect, type PairingFacts } from './decisions.ts';
import { extensionIdFromOrigin, parseIdList } from './extension-ids.ts';
import { issuePairing, type Ledger, parseLedger, SESSION_TTL_MS, verifyAndRotate } from './ledger.ts';

const ID = 'a'.repeat(32);
const HOLDER = { extensionId: ID, accountId: 'me', now: 1000 };

describe('the ledger', () => {
  test('accepts the newest token and the one presented last, and stores neither', () => {
    const issued = issuePairing(parseLedger({}), HOLDER);
    let ledger = issued.ledger;
    const present = (token: string) => {
      const verdict = verifyAndRotate(ledger, token, HOLDER);
      ledger = verdict.ledger;
      return verdict.ok ? verdict.next : verdict.reason;
    };
    const [lost, arrived] = [present(issued.token), present(issued.token)];
    expect(present(lost)).toBe('unknown-token');
    expect(present(arrived)).toHaveLength(47);
    expect(present(issued.token)).toBe('unknown-token');
    expect(JSON.stringify(ledger)).not.toContain(arrived);
  });

  test.each([
    [{ now: HOLDER.now + SESSION_TTL_MS }, 'expired', 0],
    [{ extensionId: 'b'.repeat(32) }, 'wrong-extension', 1],
    [{ accountId: null }, 'signed-out', 1],
    [{ accountId: 'you' }, 'other-account', 1],
  ])('refuses a good token with %o as %s', (change, reason, left) => {
    const { ledger, token } = issuePairing(parseLedger({}), HOLDER);
    expect(verifyAndRotate(ledger, token, { ...HOLDER, ...change })).toMatchObject({
      reason,
      ledger: { pairings: { length: left } },
    });
  });

  test('keeps the five newest pairings, one for each holder, and loads only sound ones', () => {
    const accounts = ({ pairings }: Ledger) => pairings.map(({ accountId }) => accountId).join('');
    const ledger = '1234563'
      .split('')
      .reduce((before, accountId) => issuePairing(before, { ...HOLDER, accountId }).ledger, parseLedger({}));
    expect(accounts(ledger)).toBe('24563');
    const [first, second, ...rest] = ledger.pairings;
    expect(
      accounts(
        parseLedger({ pairings: [{ ...first, previous: 7 }, { ...second, expiresAt: '1' }, null, ...rest] }),
      ),
    ).toBe('563');
  });
});

test('reads extension ids strictly', () => {
  const origins = [
    ` chrome-extension://${ID}/ `,
    `chrome-extension://${ID}/x`,
    `chrome-extension://${ID.toUpperCase()}`,
    `https://${ID}`,
  ];
  expect(origins.map(extensionIdFromOrigin)).toEqual([ID, null, null, null]);
  expect(parseIdList(`${ID}, ${'z'.repeat(32)}\n${ID}`)).toEqual([ID, ID]);
});

test.each([
  [{ allowed: [], armedUntil: 99 }, { reason: 'unknown-extension' }],
  [{ accountId: null, armedUntil: 99 }, { reason: 'signed-out' }],
  [{ armedUntil: 11, askInFlight: true }, { kind: 'approve-now' }],
  [{ armedUntil: 11, isOwnBrowser: false }, { kind: 'ask' }],
  [{ armedUntil: 10 }, { kind: 'ask' }],
  [{ askInFlight: true }, { reason: 'busy' }],
  [{ canAsk: false }, { reason: 'unasked' }],
  [{ canAsk: false, armedUntil: 11 }, { kind: 'approve-now' }],
  [{ timesDeclined: 1 }, { kind: 'ask' }],
  [{ timesDeclined: 2 }, { reason: 'declined' }],
  [{ timesDeclined: 2, armedUntil: 11 }, { kind: 'approve-now' }],
])('a request to connect with %o gives %o', (change, decision) => {
  const request = {
    origin: `chrome-extension://${ID}`,
    allowed: [ID],
    accountId: 'me',
    now: 10,
    armedUntil: 0,
    isOwnBrowser: true,
    askInFlight: false,
    canAsk: true,
    timesDeclined: 0,
  };
  expect(decideConnect({ ...request, ...change })).toMatchObject(decision);
});

const attempt = (at: number, outcome: PairingAttempt['outcome'], detail?: string) => ({
  at,
  outcome,
  detail,
  extensionId: null,
  browser: null,
});

test.each<[Partial<PairingFacts>, string | null]>([
  [{}, 'nothing-arrived'],
  [{ browser: 'brave' }, 'brave-blocked'],
  [{ now: 29_999 }, null],
  [{ armedAt: 0 }, null],
  [{ attempt: attempt(9500, 'token-rejected') }, 'wrong-code'],
  [{ attempt: attempt(5000, 'token-rejected') }, 'nothing-arrived'],
  [{ attempt: attempt(12_000, 'session-rejected', 'expired') }, 'session-ended'],
  [{ attempt: attempt(12_000, 'busy') }, null],
])('advice for %o is %s', (facts, advice) => {
  expect(
    adviseOnPairing({
      now: 35_000,
      armedAt: 10_000,
      connected: false,
      browser: 'chrome',
      attempt: null,
      ...facts,
    }),
  ).toBe(advice);
});
