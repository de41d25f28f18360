import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sleep } from '../../../shared/basics/time.ts';
import { hedged, withStandby } from './races.ts';

const DELAY_MS = 100;

/** After how long a run ends, and with what: a name that ends in "!" is thrown. */
type Script = [ms: number, outcome: string];

async function play([ms, outcome]: Script, signal: AbortSignal): Promise<string> {
  await sleep(ms, signal);
  if (outcome.endsWith('!')) throw new Error(outcome);
  return outcome;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each<['hedge' | 'standby', Script, Script, string, number]>([
  ['hedge', [50, 'first!'], [1, 'second'], 'first!', 50],
  ['hedge', [150, 'first!'], [100, 'second'], 'second', 200],
  ['hedge', [300, 'first'], [1, 'second!'], 'first', 300],
  ['hedge', [300, 'first!'], [1, 'second!'], 'second!', 300],
  ['standby', [50, 'first'], [1, 'second'], 'first', 50],
  ['standby', [50, 'first!'], [10, 'second'], 'second', 60],
  ['standby', [900, 'first'], [10, 'second'], 'second', 110],
  ['standby', [300, 'first!'], [1, 'second!'], 'first!', 300],
])(
  '%s of %j and %j ends with %s after %ims, leaving nothing running',
  async (kind, first, second, outcome, ms) => {
    const scripts = [first, second];
    const run = (signal: AbortSignal) => play(scripts.shift()!, signal);
    const race =
      kind === 'hedge'
        ? hedged(run, { enabled: true, afterMs: DELAY_MS })
        : withStandby(run, run, { afterMs: DELAY_MS });
    const ended = vi.fn();
    race.then(ended, (error: Error) => ended(error.message));
    await vi.advanceTimersByTimeAsync(ms - 1);
    expect(ended).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect([ended.mock.calls, vi.getTimerCount()]).toEqual([[[outcome]], 0]);
  },
);
