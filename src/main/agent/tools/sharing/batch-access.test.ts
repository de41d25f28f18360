import { setImmediate as nextTurn } from 'node:timers/promises';
import * as fc from 'fast-check';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { needsMachine } from '../guards.ts';
import { BatchAccess } from './batch-access.ts';
import { routeToolCall } from './lanes.ts';
import { heldSurfaces } from './leases.ts';
import { backgroundPageLock, fileLock, officeLock, outlookLock } from './resource-locks.ts';
import { deskForRun, type DeskRun } from './screen-desk.ts';
import { PersonActivity, setScreenProbe } from './screen-gate.ts';

useFakeHost();

beforeEach(() =>
  withTools(
    testTool('files.write', { lock: fileLock('path') }),
    testTool('office.excel', { lock: officeLock('excel') }),
    testTool('outlook.mail', { lock: outlookLock }),
    testTool('clipboard.write', { lane: 'no-screen-in-background', lock: 'clipboard' }),
    testTool('background.click', { lane: 'background-browser', lock: backgroundPageLock }),
    testTool('screen.capture', { lane: 'screen-read' }),
    testTool('files.open', { lane: 'present' }),
    testTool('cursor.click', { lane: 'foreground' }),
    testTool('page.click', { lane: 'browser', tabScoped: true }),
    testTool('page.read', { lane: 'quiet-browser', tabScoped: true }),
  ),
);
afterEach(() => expect(heldSurfaces()).toEqual([]));

const step = (tool: string, args = {}): ToolCall => ({ tool, args });
const click = step('cursor.click');

function newDesk(run: Partial<DeskRun> = {}) {
  const work = { background: true, awayOnly: false };
  return deskForRun({ id: 'run', label: 'a task', signal: new AbortController().signal, work, ...run });
}

test.each([
  [step('files.write', { path: 'C:\\Temp\\\\A.txt' }), 'resource file:c:/temp/a.txt'],
  [step('office.excel', { action: 'Read' }), 'quiet null'],
  [step('office.excel', { action: 'write' }), 'resource office:excel:active'],
  [step('outlook.mail', { action: 'Reply-All' }), 'resource outlook:compose'],
  [step('clipboard.write'), 'resource clipboard'],
  [step('screen.capture'), 'screen-read null'],
  [step('files.open'), 'present foreground'],
  [step('page.read'), 'browser chrome:tab:3'],
  [step('page.click', { tabId: 7 }), 'foreground foreground'],
  [step('background.click', { page: 2 }), 'browser background-browser:page:2'],
  [step('mcp.of.nobody'), 'foreground foreground'],
])('in background work %j goes to %s', ({ tool, args }, route) => {
  const context = {
    background: true,
    extensionBackground: false,
    needsMachine: needsMachine(tool),
    boundTab: 3,
  };
  const { lane, lock } = routeToolCall(tool, args, context);
  expect(`${lane} ${lock}`).toBe(route);
});

test('runs that want the same file, page or pointer never overlap and never deadlock', async () => {
  const uses = fc.constantFrom<[ToolCall, string]>(
    [step('files.write', { path: 'C:\\a.txt' }), 'a'],
    [step('files.write', { path: 'c:/A.TXT' }), 'a'],
    [step('files.write', { path: 'C:\\b.txt' }), 'b'],
    [step('clipboard.write'), 'clipboard'],
    [step('background.click', { page: 1 }), 'page'],
    [step('files.open'), 'pointer'],
    [click, 'pointer'],
  );
  const batches = fc.array(fc.array(uses, { minLength: 1, maxLength: 5 }), { minLength: 2, maxLength: 4 });

  const property = fc.asyncProperty(batches, async (runs) => {
    const inUse = new Set<string>();
    const runBatch = async (batch: [ToolCall, string][], at: number) => {
      const steps = batch.map(([call]) => call);
      const access = new BatchAccess(newDesk({ id: `run ${at}`, foreground: 'approved' }), () => {}, steps);
      for (const [call, thing] of batch) {
        expect(await access.take(call)).toBe('ok');
        expect(inUse).not.toContain(thing);
        inUse.add(thing);
        await access.during(nextTurn);
        inUse.delete(thing);
      }
      access.release();
    };
    await Promise.all(runs.map(runBatch));
  });
  await fc.assert(property, { numRuns: 300 });
});

describe('sharing the screen', () => {
  let clock = Date.now();
  let lastInputAt: () => number;

  beforeEach(() => {
    // The person's activity is remembered between tests, so each one begins a good while after the last.
    vi.useFakeTimers({ now: (clock += 600 * MINUTE_MS) });
    lastInputAt = Date.now;
    const idleSeconds = () => (Date.now() - lastInputAt()) / 1000;
    onTestFinished(setScreenProbe({ idleSeconds, locked: () => false, dictating: () => false }));
  });
  afterEach(() => vi.useRealTimers());

  const stopsTypingIn = (ms: number) => {
    const stopsAt = Date.now() + ms;
    lastInputAt = () => Math.min(Date.now(), stopsAt);
  };

  /** One batch of clicks: what came of it, after how many seconds, and what the person was shown. */
  async function clicking(desk: ReturnType<typeof newDesk>, count = 1) {
    const startedAt = Date.now();
    const shown: string[] = [];
    const publish = ({ status }: Partial<AgentRun>) => status && shown.push(fillPlaceholders(status));
    const access = new BatchAccess(desk, publish, Array<ToolCall>(count).fill(click));
    const [answer] = await Promise.all([access.take(click), vi.runAllTimersAsync()]);
    access.release();
    expect(desk.screen).toBe('background');
    return [answer, (Date.now() - startedAt) / 1000, ...shown];
  }

  test('asks once, then waits for a pause in the typing each time', async () => {
    const desk = newDesk({ requestConfirm: async () => true });
    const waiting = 'Waiting for a pause in your typing';
    stopsTypingIn(5000);
    expect(await clicking(desk, 3)).toEqual(['ok', 7, 'Can I use the screen for about 20 seconds?', waiting]);
    lastInputAt = Date.now;
    expect(await clicking(desk)).toEqual(['busy', 90, waiting]);
  });

  test('a no, or a stop while waiting, means later', async () => {
    expect((await clicking(newDesk({ requestConfirm: async () => false })))[0]).toBe('later');
    const stop = new AbortController();
    setTimeout(() => stop.abort(), 1200);
    expect((await clicking(newDesk({ foreground: 'approved', signal: stop.signal }))).slice(0, 2)).toEqual([
      'later',
      1.2,
    ]);
  });

  test('with nobody to ask it waits until the person is away, and that leave lapses', async () => {
    const desk = newDesk({ unattended: true });
    const waiting = 'Waiting until you step away to use the screen';
    expect(await clicking(desk)).toEqual(['busy', 1800, waiting]);
    stopsTypingIn(0);
    expect(await clicking(desk)).toEqual(['ok', 60, waiting]);
    expect(desk.foregroundCleared).toBe(true);
    new BatchAccess(desk, () => {}, []).release();
    expect(desk.foregroundCleared).toBe(false);
  });

  test('in foreground work only the attended run of a saved task asks', async () => {
    const run = { work: { background: false, awayOnly: false }, requestConfirm: async () => true };
    expect(await clicking(newDesk(run))).toEqual(['ok', 0]);
    expect(await clicking(newDesk({ ...run, taskId: 't', unattended: true }))).toEqual(['ok', 0]);
    expect(await clicking(newDesk({ ...run, taskId: 't' }))).toEqual([
      'ok',
      0,
      'I need your screen for one step — now or later?',
    ]);
  });
});

test('nobody is asked for the screen for a step that cannot run on this system', async () => {
  withTools(testTool('keys.press', { lane: 'foreground', needs: 'keyboard-injection' }));
  const access = new BatchAccess(newDesk({ requestConfirm: async () => false }), () => {}, []);
  expect(await access.take(step('keys.press'))).toBe('ok');
  access.release();
});

test("the agent's own input does not count as the person's", () => {
  const activity = new PersonActivity();
  expect(activity.idleFor(100_000, 10)).toBe(10);
  activity.agentStart(100_000);
  activity.agentEnd(101_000);
  expect(activity.idleFor(102_000, 0.3)).toBe(12);
  expect(activity.idleFor(103_000, 0.5)).toBe(0.5);
});
