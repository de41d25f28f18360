import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../store/data-folder.ts';
import { askInTurn, type Candidate, type Outcome } from './ask-in-turn.ts';
import type { AskPolicy } from './ask-policies.ts';

useFakeHost();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const QUICK: Candidate[] = [
  { via: 'cleanup', model: 'a' },
  { via: 'cleanup', model: 'b' },
  { via: 'agent', model: 'c' },
];
const POLICY: AskPolicy = { tries: { usual: 2 }, deadlineMs: 5000, backOff: { firstMs: 0, longestMs: 0 } };
const busy = (status: number, seconds: number): Outcome<string> => ({
  kind: 'failed',
  status,
  retryAfterMs: seconds * 1000,
});
const DONE: Outcome<string> = { kind: 'answer', answer: 'done' };
const FAILED: Outcome<string> = { kind: 'failed' };
const STALLED = 'stalled';

/** Who was asked, and after how many milliseconds. The last outcome is given for ever. */
async function asked(
  script: (Outcome<string> | typeof STALLED)[],
  policy: Partial<AskPolicy> = {},
): Promise<string> {
  const startedAt = Date.now();
  const calls: string[] = [];
  const walk = askInTurn(QUICK, { ...POLICY, ...policy }, undefined, async ({ model }, { signal }) => {
    calls.push(`${model}${Date.now() - startedAt}`);
    const outcome = (script.length > 1 ? script.shift() : script[0]) ?? FAILED;
    if (outcome !== STALLED) return outcome;
    return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  });
  await vi.runAllTimersAsync();
  return `${calls.join(' ')} ${await walk}`;
}

it.each<[string, Parameters<typeof asked>, string]>([
  ['waits as long as it is told', [[busy(429, 2), DONE]], 'a0 a2000 done'],
  ['goes on where the wait is longer than the time left', [[busy(429, 6), DONE]], 'a0 b0 done'],
  [
    'never asks before the time that it was given',
    [[busy(429, 60)], { deadlineMs: undefined }],
    'a0 b0 c0 null',
  ],
  ['tries as often as the policy says', [[busy(503, 0), FAILED]], 'a0 a0 b0 b0 c0 c0 null'],
  [
    'tries once more after a status that the policy names',
    [[busy(503, 1), busy(503, 1), DONE], { tries: { usual: 2, 503: 3 } }],
    'a0 a1000 a2000 done',
  ],
  [
    'fits its own waits into the time of the caller',
    [[FAILED, FAILED, DONE], { tries: { usual: 3 }, patienceMs: 1000, backOff: undefined }],
    'a0 a250 a437 done',
  ],
  ['goes on where the caller has less time', [[busy(503, 2), DONE], { patienceMs: 1000 }], 'a0 b0 done'],
  ['does not count a request that was changed', [[{ kind: 'changed' }, FAILED, DONE]], 'a0 a0 a0 done'],
  ['leaves a route with all its models', [[{ kind: 'next route' }, DONE]], 'a0 c0 done'],
  ['ends', [[{ kind: 'end' }]], 'a0 null'],
  ['leaves a silent route in time for the next', [[STALLED, DONE], { routeMs: 2000 }], 'a0 c2000 done'],
  ['gives each model its share', [[STALLED], { routeMs: 2000, modelShare: 0.5 }], 'a0 b1000 c2000 null'],
])('%s', async (_, given, expected) => expect(await asked(...given)).toBe(expected));

it('asks a model once that the user has set for all of them', async () => {
  setServerVariables(dataPath(), { DORVANE_LLM_URL: 'http://127.0.0.1:9/v1', DORVANE_LLM_MODEL: 'mine' });
  expect(await asked([FAILED])).toBe('a0 a0 null');
  setServerVariables(dataPath(), { DORVANE_LLM_AGENT_MODEL: 'deep' });
  expect(await asked([FAILED])).toBe('a0 a0 c0 c0 null');
});

it('rejects when the caller cancels, also while it waits', async () => {
  const cancel = new AbortController();
  const walk = askInTurn(QUICK, POLICY, cancel.signal, () => Promise.resolve(busy(503, 4)));
  setTimeout(() => cancel.abort(new Error('why')), 1000);
  const settled = expect(walk).rejects.toMatchObject({ name: 'AbortError' });
  await vi.runAllTimersAsync();
  await settled;
});
