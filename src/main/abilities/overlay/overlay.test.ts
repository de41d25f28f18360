import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FakeWindow } from '../../../../test/support/fake-host/fake-window.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { deskEntries, dismissAgent, openCard, updateCard } from '../../agent/runs/desk/desk.ts';
import { agentClicked, penMovedTo, startOverlayBridge, stopOverlayBridge } from './bridge.ts';

const host = useFakeHost();
const covers = () =>
  host()
    .windows.all()
    .filter((window) => window instanceof FakeWindow);
const RIGHT = { x: 1920, y: 0, width: 1920, height: 1080 };

beforeEach(() => {
  vi.useFakeTimers();
  startOverlayBridge();
});
afterEach(() => {
  stopOverlayBridge();
  for (const entry of deskEntries()) updateCard(entry, { phase: 'done' });
  dismissAgent();
  vi.useRealTimers();
});

it('covers every display while a run works, and tells each only what changed', async () => {
  agentClicked(5, 5);
  expect(covers()).toEqual([]);
  const run = openCard({ phase: 'acting', status: 'Clicking' });
  host().screen.attached.push({ id: 2, bounds: RIGHT, workArea: RIGHT, scaleFactor: 1 });
  host().screen.changes.emit();
  await vi.advanceTimersByTimeAsync(500);
  const [left, right] = covers();
  expect([right?.bounds(), right?.isVisible(), right?.clickThrough, right?.focusable]).toEqual([
    RIGHT,
    true,
    true,
    false,
  ]);

  agentClicked(2500, 10);
  penMovedTo(2500, 10);
  updateCard(run, { task: 'nothing that shows' });
  await vi.advanceTimersByTimeAsync(500);
  expect(right?.payloads('overlay:state').slice(1)).toEqual([
    { phase: 'working', label: 'Clicking', pen: { x: 580, y: 10 } },
  ]);
  expect([left?.payloads('overlay:ripple'), right?.payloads('overlay:ripple')]).toEqual([
    [],
    [{ x: 580, y: 10 }],
  ]);

  host().screen.attached.pop();
  host().screen.changes.emit();
  expect(covers()).toEqual([left]);
});

it('goes after its fade, unless work starts again first', () => {
  const run = openCard({ phase: 'done' });
  vi.advanceTimersByTime(900);
  updateCard(run, { phase: 'thinking' });
  vi.advanceTimersByTime(5000);
  expect(covers()).toHaveLength(1);
  updateCard(run, { phase: 'done' });
  vi.advanceTimersByTime(920);
  expect(covers()).toEqual([]);
});
